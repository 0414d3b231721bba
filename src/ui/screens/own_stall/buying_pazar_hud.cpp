/*
 * Runs a buying stall from setup to close in one window. BeginOpen asks the server,
 * HandleOpenResult moves from Idle to Preparing, the player adds rows, OnInsert sends them, and
 * HandleInsertResult makes the stall Live; Abandon leads back to Idle from any phase. The phase
 * decides what the window shows and accepts, and _inserting locks the list while the request is on
 * its way. Once the stall is live, the server reports purchases by slot number, which is used as
 * the index into _rows.
 */
#include "ui/screens/own_stall/buying_pazar_hud.h"

#include "boot/ui_fonts.h"
#include "engine/base/text.h"
#include "engine/ui/input_field.h"
#include "kit/amount_text.h"
#include "model/chat/msg_bus.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/core/kit/text_look.h"
#include "ui/core/root/game_ui.h"
#include "ui/screens/market/pazar_util.h"
#include "ui/screens/market/slave_pazar_hud.h"
#include "ui/screens/own_stall/own_stall_window.h"
#include "ui/screens/own_stall/stall_keeper.h"

namespace {

// Both the open and the insert request count as granted only with this result.
constexpr int kDone = 1;
// Ten picks at a row pitch of 20 fill the 200 units of height of the Pick group exactly.
constexpr size_t kMaxRows = 12, kMaxPicks = 10;
constexpr float kRowPitch = 20;
constexpr Look kText = look::Sized(look::kLabel, 11), kButton = look::Sized(look::kButton, 11);

std::string ItemLabel(uint32_t itemId) { return itemId ? QelmPazarUtil::ItemName(itemId) : "?"; }

InputField& AddNumberField(const Panel& window, std::string_view name, const Place& place, std::string_view hint) {
  InputField& field = window.AddInput(name, place, hint, look::Sized(look::kField, 11));
  field.content = InputField::Content::Whole;
  return field;
}

}  // namespace

QelBuyingPazarHud::QelBuyingPazarHud()
    : CodeWindow({.name = "BuyingPazar",
                  .place = Centred(560, 400),
                  .layer = {.order = 4900},
                  .frame = look::kFrame,
                  .inHud = true}),
      _priceType(PriceType::Coins) {}

// ---- The window

void QelBuyingPazarHud::Build(Panel window) {
  SetScale(1.25f);
  QelUiFonts::EnsureScope(&window.node(), 11, 14);
  _title = window.AddLabel("Title", At(30, 8, 400, 22), "", look::Sized(look::kTitle, 14));
  window.AddButton("Close", At(480, 8, 70, 22), "Close", kButton, [this] { OnClose(); });
  window.AddLabel("PickLbl", At(10, 36, 200, 18), "Inventory items", kText);
  _pickRoot = window.AddGroup("Pick", At(10, 56, 200, 200));
  window.AddLabel("ListLbl", At(230, 36, 300, 18), "Buying list", kText);
  _rowsRoot = window.AddList("Rows", At(230, 56, 316, 200), 2);
  BuildControls(window);
  _log = window.AddParagraph("Log", At(10, 330, 540, 36), "", look::Sized(look::kLines, 11));
  // Lines in the log carry sellers' names; with rich text off, markup in a name appears as plain
  // characters.
  _log->rich = false;
}

void QelBuyingPazarHud::BuildControls(const Panel& window) {
  window.AddLabel("CountLbl", At(10, 266, 40, 20), "Qty", kText);
  _countInput = AddNumberField(window, "Count", At(50, 266, 60, 20), "1");
  window.AddLabel("PriceLbl", At(120, 266, 40, 20), "Price", kText);
  _priceInput = AddNumberField(window, "Price", At(160, 266, 110, 20), "vuvi / each");
  window.AddButton("Add", At(280, 266, 70, 20), "Add", kButton, [this] { OnAddRow(); });
  _priceTypeLabel = window.AddLabel("PriceType", At(360, 266, 70, 20), QelMerchantCurrency::Label(_priceType),
                                    look::Sized(look::kCaption, 11));
  window.AddButton("PriceTypeBtn", At(430, 266, 70, 20), "Birim", kButton, [this] { CycleBuyingPrice(); });
  _slaveToggle = AddCaptionedCheckbox(window, "SlaveToggle", {10, 292}, "Slave", 60);
  _insertButton = window.AddButton("Insert", At(430, 292, 110, 20), "Open stall", look::Sized(look::kMainButton, 11),
                                   [this] { OnInsert(); });
}

void QelBuyingPazarHud::Show() {
  if (!Open()) return;
  if (auto* ui = QelGameUi::Instance()) ui->HideExchange();
  RebuildPick();
  RebuildRows();
  RefreshButtons();
}

void QelBuyingPazarHud::RefreshButtons() {
  if (!Window()) return;
  _title->Set(IsLive() ? "Buying Stall (open)" : "Buying Stall — setup");
  _insertButton->node().SetActive(_phase == Phase::Preparing);
  _pickRoot.node().SetActive(_phase == Phase::Preparing);
}

void QelBuyingPazarHud::RebuildPick() {
  std::vector<uint32_t> ids;
  // Each item id is offered once, in bag order: a bag with ids 7, 7, 9 gives two buttons, and
  // after ten ids the rest is left out.
  for (const QelItemData& item : QelPlayerState::Current().Inventory)
    if (!item.IsEmpty() && ids.size() < kMaxPicks && !std::ranges::count(ids, item.ItemId)) ids.push_back(item.ItemId);
  _pickRoot.Fill(ids, "", [this](const Panel& area, uint32_t itemId, int i) {
    area.AddButton("Pick", At(0, kRowPitch * float(i), 200, 18), ItemLabel(itemId), look::Sized(look::kRow, 11),
                   [=, this] {
                     _pickedItem = itemId;
                     Log("Picked " + ItemLabel(itemId));
                   });
  });
  if (ids.empty()) _pickRoot.AddLabel("Empty", At(0, 0, 200, 18), "(inventory empty)", kText);
}

void QelBuyingPazarHud::RebuildRows() {
  if (!_rowsRoot) return;
  _rowsRoot.Fill(_rows, "", [this](const Panel& list, const QelBuyingMerchantEntry& entry, int i) {
    const Panel row = list.AddGroup("Row", Tall(18));
    const std::string text = fmt::format("{} ×{} @ {} {}", ItemLabel(entry.ItemId), Grouped(entry.Count),
                                         Grouped(entry.Price), QelMerchantCurrency::Label(_priceType));
    row.AddLabel("Text", At(0, 0, 260, 18), text, kText);
    // Each delete button keeps the index its row had when it was drawn, so an erased row must be
    // followed by a rebuild.
    if (_phase == Phase::Preparing) row.AddButton("Del", At(270, 0, 26, 18), "x", kButton, [=, this] { RemoveRow(i); });
  });
}

void QelBuyingPazarHud::Log(std::string_view line) {
  if (_log) _log->Set(line);
}

// ---- The list

void QelBuyingPazarHud::OnAddRow() {
  // An edit while the insert request is out would make _rows differ from what was sent, and the
  // slots in HandleBrought would point to the wrong rows.
  if (_phase != Phase::Preparing || _inserting.Busy()) return;
  if (_pickedItem == 0) return Log("Pick an item from your inventory first.");
  if (_rows.size() >= kMaxRows) return Log("Stall is full.");
  // A missing or unreadable quantity counts as 1, and so does 0. The price has no such default: it
  // falls to 0 and is refused.
  const int32_t count = std::max(Parse<int32_t>(_countInput->Value()).value_or(1), 1);
  const uint32_t price = Parse<uint32_t>(_priceInput->Value()).value_or(0);
  if (price == 0) return Log("Enter a price per item.");
  _rows.push_back({.ItemId = _pickedItem, .Count = count, .Price = price});
  _countInput->Set("");
  _priceInput->Set("");
  RebuildRows();
}

void QelBuyingPazarHud::RemoveRow(size_t row) {
  if (_phase != Phase::Preparing || _inserting.Busy() || row >= _rows.size()) return;
  _rows.erase(_rows.begin() + ptrdiff_t(row));
  RebuildRows();
}

// The rows follow at once: they must show the currency that will be sent.
void QelBuyingPazarHud::CycleBuyingPrice() {
  if (_phase != Phase::Preparing || _inserting.Busy()) return;
  // Counts down to Balance and then starts over at Coins; this relies on the currencies having
  // consecutive values with Balance the lowest.
  _priceType = _priceType > PriceType::Balance ? _priceType - 1 : PriceType::Coins;
  _priceTypeLabel->Set(QelMerchantCurrency::Label(_priceType));
  RebuildRows();
}

// ---- The stall

void QelBuyingPazarHud::BeginOpen() {
  auto* game = GameClient(Gate::Gameplay);
  if (!game) return QelMsgBus::System("Not connected.");
  if (_phase != Phase::Idle) return Show();
  if (_opening.Busy()) return;
  if (auto* selling = QelSlavePazarHud::Instance(); selling && (selling->IsPreparing() || selling->IsLive()))
    return QelMsgBus::System("Close your selling stall first.");
  GameEvents().OnBuyingMerchantOpenResult.Set(*this, &QelBuyingPazarHud::HandleOpenResult);
  GameEvents().OnBuyingMerchantInsertResult.Set(*this, &QelBuyingPazarHud::HandleInsertResult);
  GameEvents().OnBuyingMerchantBrought.Set(*this, &QelBuyingPazarHud::HandleBrought);
  GameEvents().OnMerchantClosed.Set(*this, &QelBuyingPazarHud::HandleClosed);
  _opening.Begin();
  game->SendBuyingMerchantOpen();
  QelMsgBus::System("Opening buying stall…");
}

void QelBuyingPazarHud::HandleOpenResult(int16_t result) {
  _opening.Take();
  if (result != kDone) return QelMsgBus::System(StallKeeper::BuyingRefusal(result));
  // Show draws by the phase and the rows, so both are set before it. Log comes last because on
  // first use its label exists only once Show has built the window.
  _phase = Phase::Preparing;
  _inserting.Drop();
  _rows.clear();
  Show();
  Log("Add items you want to buy, then press Open.");
}

void QelBuyingPazarHud::OnInsert() {
  auto* game = GameClient(Gate::Gameplay);
  if (_phase != Phase::Preparing || _inserting.Busy() || !game) return;
  if (_rows.empty()) return Log("Add at least one item.");
  // One currency holds for the whole stall, so whatever was chosen last is written into every row.
  for (QelBuyingMerchantEntry& row : _rows) row.PriceType = _priceType;
  StallKeeper::Halt();
  _inserting.Begin();
  game->SendBuyingMerchantInsert(_rows, _slaveToggle->IsOn());
  Log("Opening…");
}

void QelBuyingPazarHud::HandleInsertResult(int8_t result) {
  // An answer without a request in flight is ignored, for example one that arrives after Abandon
  // has dropped the request. After a refusal the phase stays Preparing and the rows are kept, so
  // the player can change them and try again.
  if (!_inserting.Take()) return;
  if (result != kDone) {
    Log(fmt::format("Stall setup rejected ({}).", int{result}));
    return QelMsgBus::System(fmt::format("Buying stall rejected ({}).", int{result}));
  }
  _phase = Phase::Live;
  StallKeeper::Sit();
  Log("Buying stall is open.");
  QelMsgBus::System("Buying stall opened.");
  RefreshButtons();
  RebuildRows();
}

// This window takes the server's number for how many were just sold.
void QelBuyingPazarHud::HandleBrought(uint8_t slot, int32_t sold, const std::string& seller) {
  QelBuyingMerchantEntry* row = slot < _rows.size() ? &_rows[slot] : nullptr;
  if (row) {
    // The subtraction is done in 64 bits and held between 0 and INT32_MAX: 5 wanted less 7 sold
    // gives 0. A row at 0 stays in the list, since removing it would shift the slots behind it.
    row->Count = int32_t(std::clamp<int64_t>(int64_t{row->Count} - sold, 0, INT32_MAX));
    RebuildRows();
  }
  Log(fmt::format("{} sold you {} × {}.", seller, Grouped(sold), ItemLabel(row ? row->ItemId : 0)));
}

void QelBuyingPazarHud::OnClose() {
  // The window does not wait for the server's answer: HandleClosed ends the stall at once, and a
  // later close event finds the phase Idle and says nothing.
  if (auto* game = GameClient(Gate::Gameplay); game && _phase != Phase::Idle) game->SendBuyingMerchantClose();
  HandleClosed();
}

void QelBuyingPazarHud::HandleClosed() {
  // Must come before Abandon, which resets the phase.
  if (_phase != Phase::Idle) QelMsgBus::System("Buying stall closed.");
  Abandon();
}

void QelBuyingPazarHud::Abandon() {
  _inserting.Drop();
  Close();
  // The phase is Idle before StandUp runs, and a repeated call finds it Idle, so StandUp is called
  // here once for each stall.
  if (std::exchange(_phase, Phase::Idle) != Phase::Idle) StallKeeper::StandUp();
}
