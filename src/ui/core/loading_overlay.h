// QelLoadingOverlay: the screen that covers the world and all windows while the game loads. Each Show needs its Hide.
//
//   QelLoadingOverlay::Show("Reconnecting", 0.2f);     // stays up for 0.2 s at least
//   QelLoadingOverlay::SetProgress(0.4f, QelText::LoadingTerrain());
//   QelLoadingOverlay::Hide();
//
// Until the first progress comes, the bar creeps on by itself and the text goes through what is usually loaded.
#pragma once
#include "engine/base/random.h"
#include "kit/engine.h"
#include "kit/singleton.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

class QelLoadingOverlay : public Component, public Singleton<QelLoadingOverlay> {
 public:
  static void Show(std::string_view message, float minSeconds);  // without a message: "Loading data..."
  static void SetProgress(float share, std::string_view message = "");
  static void Hide();
  static void Fail(std::string_view message,
                   std::string_view detail);  // gone at once, for a notice; `detail` is for the log
  static bool IsVisible() { return Instance() && Instance()->_depth > 0; }

  void Created();
  void Update();

 private:
  void Begin(std::string_view message, float minSeconds);
  void End();
  void HideNow();
  bool LoadLayout();
  void PickBackground();
  void Creep(float seconds);
  void Say(std::string_view message);
  void MoveBar(float step);

  Ref<Node> _layer, _layout;
  Ref<Text> _message;
  Ref<Image> _bar;
  int _depth = 0, _hint = 0, _background = -1;
  bool _waiting = false;  // nobody has told of any progress
  float _target = 0, _shown = 0, _minSeconds = 0;
  double _shownAt = 0, _hintAt = 0, _closeAt = 0;
  Random _random;
};
