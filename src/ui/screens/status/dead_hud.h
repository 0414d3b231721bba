// QelDeadHud: the box that a dead character's player sees. Its one button asks the server for a new life.
//
//   QelDeadHud::Instance()->Show();     // the server's answer hides it again
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "kit/singleton.h"
#include "ui/core/uif/uif_builder.h"

class QelDeadHud : public Component, public Singleton<QelDeadHud> {
 public:
  static constexpr std::string_view RegenMessage = "Press OK to teleport back to the re-spawn point.";

  void Bind(Node& canvas, QelUifBuilder::BuildResult& index, int nation);  // nation 0: the player's
  void Bind(Node& canvas);
  void Show();
  void Hide();
  bool IsVisible() const { return _root && _root->ActiveSelf(); }
  void SendRegene(uint8_t type);  // unless an answer is awaited

 private:
  void OnOk();
  void BuildFallback(Node& canvas);
  void WireMessageBox();
  void SetMessage(std::string_view text);
  void PlaceFront();

  Ref<Node> _root;
  int _nation = 0;
};
