/*
 * Shows the bag and the stall as two lists and leads an item from one to the other. The slots
 * belong to QelSlavePazarHud; refresh destroys the spawned entries and builds both lists anew from
 * those slots and the inventory. BeginPlace starts a placing, OnPriceOk and OnAmountOk complete
 * _pending step by step, and SendPendingAdd passes it to the stall. One question is up at a time,
 * and DropPlacing ends it in each case.
 */
#include "ui/screens/own_stall/pazar_kur_ui.h"

#include "engine/assets/fields.h"
#include "engine/base/text.h"
#include "kit/amount_text.h"
#include "model/chat/msg_bus.h"
#include "model/units/player_state.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/optional_element.h"
#include "ui/core/kit/window_frame.h"
#include "ui/screens/market/pazar_util.h"
#include "ui/screens/market/slave_pazar_hud.h"
#include "ui/screens/own_stall/own_stall_window.h"
#include "ui/screens/own_stall/pazar_item.h"

namespace {

// A bag place counts as used however little of it was offered: with 5 of a stack of 20 on the
// stall, the whole stack leaves the bag's list.
bool IsBagPosPlaced(const SellingStall& stall, size_t bagPos) {
  return std::ranges::any_of(stall.Slots(), [&](auto& slot) { return slot.Confirmed && slot.BagPos == bagPos; });
}

}  // namespace

void PazarKurUI::Fields(FieldList& f) {
  f("InventoryParent", &PazarKurUI::InventoryParent)("MarketParent", &PazarKurUI::MarketParent);
  f("pazardakiItemler", &PazarKurUI::pazardakiItemler)("pazariAc", &PazarKurUI::pazariAc);
  f("slotOrginal", &PazarKurUI::slotOrginal)("hata", &PazarKurUI::hata)("magicAnvil", &PazarKurUI::magicAnvil);
  f("OneSlaveMerchantOneMeter", &PazarKurUI::OneSlaveMerchantOneMeter);
  f("AlreadySlaveMerchant", &PazarKurUI::AlreadySlaveMerchant);
  f.Call<&PazarKurUI::refresh>("refresh");
  f.Call<&PazarKurUI::OnPriceOk>("ConfirmPlace");
  f.Call<&PazarKurUI::CloseMySlaveMerchant>("CloseMySlaveMerchant");
  f.Call<&PazarKurUI::TeleportToMySlaveMerchant>("TeleportToMySlaveMerchant");
  // The layout calls methods by these names, so they are bound although nothing is to happen.
  f.Call<&PazarKurUI::DoNothing>("IsThereAlreayASlaveMerchant");
  f.Call<&PazarKurUI::DoNothing>("AmountGir");
}

void PazarKurUI::Enabled() {
  if (pazariAc) OnClick(pazariAc->node(), *this, &PazarKurUI::PazariAcClicked);
  // These panels may be active in the layout, and no code here shows them again.
  for (const auto& panel : {hata, OneSlaveMerchantOneMeter, AlreadySlaveMerchant, magicAnvil})
    if (panel) panel->SetActive(false);
  refresh();
}

// ---- The lists

// The entry that a question was about goes with its list.
void PazarKurUI::refresh() {
  DropPlacing();
  // Only the copies made by earlier refreshes are listed here, so the template and whatever else
  // lies under the parents survive.
  DestroyAll(_invSpawned);
  DestroyAll(_marketSpawned);
  if (pazardakiItemler) pazardakiItemler->Clear();
  const auto* stall = QelSlavePazarHud::Instance();
  if (!stall) return;
  RebuildInventory(*stall);
  RebuildMarket(*stall);
}

void PazarKurUI::RebuildInventory(const SellingStall& stall) {
  if (!InventoryParent || !slotOrginal) return;
  const auto& bag = QelPlayerState::Current().Inventory;
  for (size_t i = 0; i < bag.size(); ++i) {
    if (bag[i].IsEmpty() || IsBagPosPlaced(stall, i)) continue;
    auto& entry =
        QelmPazarUtil::Spawn(*slotOrginal, *InventoryParent, fmt::format("Bag_{}", i), _invSpawned).Need<PazarItem>();
    // The copy may lack links to the question panels and fields, which the template has. They must
    // be there before a tap starts BeginPlace.
    if (auto original = slotOrginal->Get<PazarItem>()) entry.TakeMissingFrom(*original);
    entry.Init(*this, int(i), bag[i]);
  }
}

void PazarKurUI::RebuildMarket(const SellingStall& stall) {
  const auto bagEntry = slotOrginal ? slotOrginal->Get<PazarItem>() : nullptr;
  // The template of the stall's entries comes from the bag's template if that names one, else from
  // a node found by its name.
  Ref<Node> original = bagEntry ? bagEntry->pazardakiItemOrginal : nullptr;
  if (!original) original = QelmPazarUtil::FindNamed(node(), "PazardakiItem");
  if (!MarketParent || !original) return;
  for (int i = 0; i < SellingStall::MerchSlots; ++i) {
    if (!stall.Slots()[i].Offered()) continue;
    auto& entry = QelmPazarUtil::Spawn(*original, *MarketParent, fmt::format("Merch_{}", i), _marketSpawned)
                      .Need<PazardakiItem>();
    entry.Init(*this, i, stall.Slots()[i]);
    // Follows Init, which fills pazarItemi with the slot's price and count.
    if (pazardakiItemler) pazardakiItemler->Add(entry.pazarItemi);
  }
}

// ---- Placing an item

void PazarKurUI::BeginPlace(PazarItem& entry) {
  const auto* stall = QelSlavePazarHud::Instance();
  // One offer travels at a time, so a second is not even asked about until the first is answered.
  if (!stall || stall->IsAdding() || entry.item.IsEmpty()) return;
  const int slot = stall->FindFreeSlot();
  if (slot < 0) return QelMsgBus::System("Merchant slots full (12).");
  _placing = entry;
  // The offer starts as the whole stack, at most 65535, for 1 coin. The questions overwrite price
  // and amount, and a layout without a price panel sends it as it stands.
  _pending = {.item = entry.item,
              .offer = {.ItemId = entry.item.ItemId,
                        .Count = uint16_t(std::min<int32_t>(entry.item.Count, UINT16_MAX)),
                        .Price = 1,
                        .PriceType = PriceType::Coins,
                        .BagPos = uint8_t(entry.bagIndex)},
              .slot = uint8_t(slot)};
  if (!entry.pazaraKoyPanel) return SendPendingAdd();
  Ask(*entry.pazaraKoyPanel, entry.pazarFiyat.get(), "", &PazarKurUI::OnPriceOk);
}

void PazarKurUI::Ask(Node& panel, InputField* field, std::string_view preset, void (PazarKurUI::*onOk)()) {
  // The question for the amount replaces the one for the price here, while _placing stays set.
  if (_question) _question->SetActive(false);
  _question = panel;
  panel.SetActive(true);
  if (field) {
    field->Set(preset);
    field->Focus();
  }
  // The buttons are wired at each question, as both panels use the same button names but need
  // different handlers.
  QelmPazarUtil::WireButton(panel, "Kur", [this, onOk] { (this->*onOk)(); });
  QelmPazarUtil::WireButton(panel, "Cancel", [this] { DropPlacing(); });
  MarkQuestion(panel, [this] { DropPlacing(); });
}

void PazarKurUI::OnPriceOk() {
  // The layout can call this by name with no question up, in which case there is nothing to
  // confirm.
  if (!_placing) return;
  const auto field = _placing->pazarFiyat;
  // Only the digits count, so "1.500" reads as 1500. Text without digits gives 0, which is
  // refused, and the panel stays up for another try.
  const uint32_t price = field ? Parse<uint32_t>(DigitsOnly(field->Value())).value_or(0) : 0;
  if (price == 0) return QelMsgBus::System("Enter a price first.");
  _pending.offer.Price = price;
  const int count = _pending.offer.Count;
  // A single item needs no second question, nor can one be asked without a panel for it.
  if (count == 1 || !_placing->pazaraKoyAmontPanel) return SendPendingAdd();
  Ask(*_placing->pazaraKoyAmontPanel, _placing->amontText.get(), std::to_string(count), &PazarKurUI::OnAmountOk);
}

void PazarKurUI::OnAmountOk() {
  if (!_placing) return;
  const auto field = _placing->amontText;
  const int32_t most = _pending.offer.Count;
  // Without a field the whole stack is meant. With one, an empty text gives 0 and is refused, as
  // is 250 from a stack of 200.
  const int32_t amount = field ? Parse<int32_t>(DigitsOnly(field->Value())).value_or(0) : most;
  if (amount < 1 || amount > most) return QelMsgBus::System(fmt::format("Amount must be 1-{}.", Grouped(most)));
  _pending.offer.Count = uint16_t(amount);
  SendPendingAdd();
}

void PazarKurUI::DropPlacing() {
  _placing = nullptr;
  // The question is forgotten before its panel is hidden, so anything that hiding sets off finds
  // none open.
  if (auto panel = std::exchange(_question, nullptr)) panel->SetActive(false);
}

void PazarKurUI::SendPendingAdd() {
  // Clears the entry and the panel but not _pending, which is what gets sent.
  DropPlacing();
  if (auto* stall = QelSlavePazarHud::Instance()) stall->RequestAdd(_pending);
}

// ---- The layout's buttons

void PazarKurUI::PazariAcClicked() {
  // The stall may still refuse or first ask about prices of 1; this layout adds no checks of its
  // own.
  if (auto* stall = QelSlavePazarHud::Instance()) stall->RequestInsert("", false);
}

void PazarKurUI::CloseMySlaveMerchant() {
  if (auto* stall = QelSlavePazarHud::Instance()) stall->RequestClose();
}

void PazarKurUI::TeleportToMySlaveMerchant() { QelMsgBus::System("Teleport to merchant is not available."); }
