// QelPartyHud: the party's members with their health, and the leader's commands. It comes and goes with the party.
//
//   if (auto* panel = QelPartyHud::Instance()) panel->Refresh();
#pragma once
#include "kit/singleton.h"
#include "ui/core/kit/layout_screen.h"
#include "ui/core/kit/pixel_box.h"

struct QelPartyMember;

class QelPartyHud : public Component, public Singleton<QelPartyHud> {
 public:
  static constexpr Vec2 kHome{8, -110};  // from the upper left, below the state bar

  void Bind(const QelUifBuilder::BuildResult&);
  void Show();
  void Hide() { _panel.Hide(); }
  bool IsVisible() const { return _panel.IsVisible(); }
  PixelBox Members() const;  // where they are shown; empty without a party
  void Refresh();

  void LateUpdate();

 private:
  using Elements = std::vector<Ref<Node>>;

  struct Bar {
    Ref<QelUiProgress> progress;
    Ref<Image> filled;  // of a layout without progress bars

    static Bar Find(Node& slot, std::string_view id);
    void Set(float share) const;
  };
  // Found once, since every wound of any member repaints the panel.
  struct Slot {
    Ref<Node> root;
    Ref<Image> highlight;
    Ref<Text> name;
    Ref<Text> health;
    Bar hp;
    Bar mp;
    Bar poison;
    Elements poisoned;

    void Show(const QelPartyMember&, bool selected) const;
  };
  struct Variant {  // of a nation
    std::vector<Slot> slots;
    Elements menu;
    Elements promote;
    Elements out;
  };

  Variant WireRoot(Node& root);
  Slot WireSlot(Node& root, size_t index);
  void EnsureDrag(Node& root);

  void SelectSlot(size_t index);
  void OnPartyButton();
  void OnOut();
  void OnPromote();
  void OnPlayerChanged();
  void ApplyScale();
  void SavePosition();
  void ApplySavedPosition();

  LayoutScreen _panel;
  std::map<const Node*, Variant> _variants;  // by root
  bool _menuOpen = false;
};
