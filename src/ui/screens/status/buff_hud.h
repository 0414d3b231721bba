// QelBuffHud: the strip of the player's buffs and curses with the time that they have left, and behind them a tile for
// each flash bonus. A tap on a buff shows the button that ends it.
//
//   QelBuffHud::Ensure(&gameUi).Bind(hudCanvas);
#pragma once
#include "kit/singleton.h"
#include "ui/core/kit/panel.h"

struct QelBuffEntry;

class QelBuffHud : public Component, public Singleton<QelBuffHud> {
 public:
  static constexpr size_t MaxSlots = 11;
  static std::string FormatRemain(float seconds);

  void Bind(Node& canvas);
  void ReloadForCharacter();  // the strip outlives a change of character, whose layout is another
  void Refresh();
  void Update();

 private:
  struct Slot {
    Ref<Image> ground;
    Ref<TexImage> art;
    Ref<Text> time;
    Ref<Node> cancel;
    int shownSeconds = -1;
  };

  bool StripIsSound() const;
  void Build(Node& canvas);
  void BuildHandle(const Panel& strip);
  Slot BuildSlot(const Panel& strip, size_t index);
  void TickTimes();
  void OnSlotClick(size_t index);
  void OnCancel(size_t index);
  static void ShowBuff(Slot&, const QelBuffEntry&);
  static void ShowFlash(Slot&, uint8_t type);

  Ref<UiRect> _root;
  std::array<Slot, MaxSlots> _slots;
  std::optional<uint32_t> _selected;  // by its skill, since buffs move up when an older one ends
};
