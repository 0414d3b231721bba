// QelSagUstYeniHud: the badge at the top right, with the player's premium, the server's name and the channel. A tap on
// the channel lists the others.
//
//   badge.Bind(hudCanvas);
//   badge.Refresh();     // after the server has told about any of the three
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "kit/singleton.h"
#include "kit/timing.h"

namespace engine {
class Text;
}

class QelSagUstYeniHud : public Component, public Singleton<QelSagUstYeniHud> {
 public:
  void Bind(Node& canvas);
  void Refresh();
  void Update();
  void ToggleRealmList();
  void OnPickChannel(uint32_t index);

  Ref<UiRect> RealmRect() const { return _realm.node ? _realm.node->rect : nullptr; }
  Ref<UiRect> OccupiedRect() const { return _stack; }

 private:
  struct Row {
    Ref<Node> node;
    Ref<Text> text;
    void Show(std::string_view words) const;  // hidden without any
  };
  struct Facts {
    uint8_t premium = 0;
    uint8_t channels = 0;
    uint32_t channel = 0;
    bool operator==(const Facts&) const = default;
  };
  static Facts CurrentFacts();

  void Build(Node& canvas);
  Row FindRow(std::string_view name) const;
  void BuildStack();
  void RebuildCampList();
  Node& MakeChannelRow(Node& host, uint32_t index);

  Ref<Node> _root, _realmList;
  Ref<UiRect> _stack;
  Row _premium, _server, _realm;
  std::vector<Ref<Node>> _campRows;
  Facts _shown;
  Countdown _channelPause;
};
