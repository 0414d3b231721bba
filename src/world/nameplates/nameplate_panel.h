// QelNameplatePanel: the interface elements of one nameplate, on the canvas that all plates share.
//
//   auto& panel = QelNameplatePanel::Create("NP_Brann");
//   panel.Show(content);
//   panel.MoveOver(camera.WorldToScreen(head), ownPanel);
#pragma once
#include "engine/ui/text.h"
#include "world/nameplates/nameplate_content.h"

class QelNameplatePanel : public Component {
 public:
  static QelNameplatePanel& Create(std::string_view name);
  bool Complete() const;  // nothing of it was destroyed

  void Show(const QelNameplateContent&);
  void SetSpeech(std::string_view message);
  void SetHealth(std::optional<float> ratio);
  void Animate();
  void MoveOver(Vec2 screenPoint, const QelNameplatePanel* neighbour);  // of two that meet the upper one rises

 private:
  // An image that runs through its frames.
  struct AnimatedIcon {
    Ref<Image> image;
    const std::vector<std::shared_ptr<Sprite>>* frames = nullptr;
    int frame = 0;
    double nextAt = 0;

    void Show(const std::vector<std::shared_ptr<Sprite>>& newFrames, std::optional<int> from = {});
    void Animate(double now);
  };

  void Build();
  void LayoutNameRow();
  void LayoutClanRow();
  void LayoutLines();
  float RiseOver(const QelNameplatePanel& neighbour) const;

  Ref<Text> _tag, _info, _message, _clan, _name;
  Ref<Node> _clanRow, _nameRow;
  Ref<Image> _clanSymbol, _userSymbol, _novice, _dragon, _king, _partyLeader, _leaderLine, _hpBar;
  AnimatedIcon _loyalty, _race, _castle;
  std::vector<Ref<Component>> _elements;
  Vec2 _size{0};  // of what is shown
  Vec2 _place{0};
  float _rise = 0;  // above its place
};
