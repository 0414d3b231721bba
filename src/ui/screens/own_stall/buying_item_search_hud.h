// QelBuyingItemSearchHud: the player picks what one slot of a buying stall is to buy, how many and at what price.
//
//   QelBuyingItemSearchHud::Ensure().Present(slot);      // "Register" hands the choice to QelBuyingCreateHud
#pragma once
#include "kit/singleton.h"
#include "model/trade/buying_catalog.h"
#include "ui/core/kit/tab_strip.h"
#include "ui/screens/own_stall/own_stall_window.h"

class QelBuyingItemSearchHud : public OwnStallWindow, public SlotHost, public Singleton<QelBuyingItemSearchHud> {
 public:
  using Base = OwnStallWindow;
  QelBuyingItemSearchHud();
  static void ApplyVisualScale();

  void Present(int slot);  // quantity, price and currency stay as they were
  void Hide() { Close(); }

  void OnTap(SlotCell&, PointerEvent&) override;

 private:
  enum class Listed : uint8_t { Nothing, Names, Levels };

  void Build(Panel window) override;
  void BuildSearch(const Panel& window);
  void BuildOffer(const Panel& window);
  void Opened() override;
  void Closed() override;

  void ForgetChoice();
  void OnQueryEdited();
  void ShowNames();
  void PickName(const BuyingCatalog::OrgEntry&);
  void ShowGrades();
  void PickGrade(int32_t level);
  void SetGrade();
  void OpenDrop(Listed, const std::vector<std::string>& rows, const std::function<void(size_t)>& onPicked);
  void HideDrop();
  void PaintGrid();
  void PaintWallet();
  void OnRegister();

  int _target = -1;  // the slot of the stall
  std::optional<BuyingCatalog::OrgEntry> _org;
  std::optional<int32_t> _upgrade;
  uint32_t _itemId = 0;
  std::vector<uint32_t> _shown;
  Listed _listed = Listed::Nothing;

  Ref<InputField> _query, _name, _level, _count, _wish;
  Ref<Text> _weight, _money;
  TabStrip _tabs;
  CurrencyToggles _currencies;
  std::vector<Ref<Node>> _cells;
  Ref<Node> _chosenMark;
  Ref<Node> _drop;
  Panel _dropRows;
};
