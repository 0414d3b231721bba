/*
 * Lists the wares of the stalls in one searchable window, each row leading to its seller. Open
 * shows the window and asks the server, HandleList replaces the rows with the answer, and
 * HandleFail reports a refusal. Searching and sorting ask nothing of the server: Refresh filters
 * and orders the rows already held and fills the lines from them. The rows only view their texts,
 * which live in two containers beside them, so all three are replaced together.
 */
#include "ui/screens/market/merchant_scroll_screen.h"

#include "boot/pack.h"
#include "engine/assets/template.h"
#include "model/chat/msg_bus.h"
#include "model/items/consumables.h"
#include "model/items/item_database.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/records/merchant_records.h"
#include "net/session/net_session.h"
#include "ui/core/kit/line_text.h"
#include "ui/core/kit/optional_element.h"
#include "ui/core/kit/panel.h"
#include "ui/core/kit/window_frame.h"
#include "ui/mobile/export_popup.h"
#include "ui/screens/market/pazar_util.h"

namespace {

constexpr std::string_view kPanelPath = "UI/QelmExport/MerchantScroll/MerchantScroll";
constexpr std::string_view kSlotPath = "UI/QelmExport/MerchantScroll/art/MerchantScrollSlot";
constexpr Vec2 kDesign{1564, 927};  // the window, however large its root was made
constexpr const char* kNotAllowed = "You are not allowed to use it.";
constexpr int kMarketZone = 21;
constexpr size_t kMostRows = 120;
constexpr float kRowHeight = 60;
constexpr float kRowPitch = 62;
constexpr float kMargin = 4;

// Code 1 and those above 4 have no text of their own and get the general one.
const char* FailText(uint8_t code) {
  switch (code) {
    case 0: return kNotAllowed;
    case 2: return "No merchant is allowed in this zone.";
    case 3: return "Merchant list scroll item is not found.";
    case 4: return "You don't have enough coins.";
    default: return "Merchant list unavailable.";
  }
}

}  // namespace

void QelMerchantScrollScreen::Open() {
  auto* game = GameClient(Gate::Gameplay);
  if (!game) return QelMsgBus::System("Not connected.");
  // A failed Build leaves _root null, so the next Open tries again.
  if (!_root) Build();
  if (!_root) return QelMsgBus::System("Merchant list UI missing.");
  _root->SetActive(true);
  _root->SetIndex(-1);
  const uint32_t skillId = QelConsumables::ResolveConsumableSkillId(QelItemDatabase::Resolve(ScrollItemId));
  // The window is already up by now and stays so, with the rows of an earlier search if there are
  // any.
  if (skillId == 0) return QelMsgBus::System("Merchant list scroll skill is unknown (item table).");
  // While an answer is awaited a second Open only shows the window, and so doesn't send the
  // request twice.
  if (_listing.Busy()) return;
  _listing.Begin();
  game->SendMerchantSearchOpen(skillId, false);
}

void QelMerchantScrollScreen::Close() {
  if (_root) _root->SetActive(false);
}

void QelMerchantScrollScreen::Build() {
  _root = QelQelmUiUtil::Mount(kPanelPath, "MerchantScroll");
  if (!_root) return;
  _root->rect->PinTo(Vec2(0.5f)).SetPos(Vec2(0)).SetSize(kDesign).SetScale(Vec2(0.9f));
  auto& frame = _root->Need<WindowFrame>();
  frame.FitToScreen();
  frame.dismiss = [this] { Close(); };
  _rowTemplate = QelPack::Load<Template>(kSlotPath);
  _content = _root->Find("Content");
  // These lines hung under an earlier root. Refresh would otherwise count them as present and make
  // too few under the new one.
  _lines.clear();
  if (const auto field = _root->Find("Input Field (Username)")) _search = field->Get<InputField>();
  for (const char* unused :
       {"Input Field (Username) (1)", "Checkbox (Remember me)", "Text (1)", "SearchSonuc", "Item", "ItemName"})
    QelQelmUiUtil::SetActiveChild(*_root, unused, false);
  WireControls();
}

void QelMerchantScrollScreen::WireControls() {
  QelQelmUiUtil::WireButton(*_root, "Button (Login)", [this] { Refresh(); });
  QelQelmUiUtil::WireButton(*_root, "SortByName", [this] { SortBy(false); });
  QelQelmUiUtil::WireButton(*_root, "SortByPrice", [this] { SortBy(true); });
  Panel(*_root, *this).AddButton("CloseX", Pinned({1, 1}, {-16, -14}, 56, 56), "", look::kClose, [this] { Close(); });
  if (!_search) return;
  // Both sets of handlers are emptied first, which leaves Refresh as the one that runs. It filters
  // when editing ends, not at each letter.
  _search->storedEndEdit.clear();
  _search->onEndEdit.Clear();
  _search->onEndEdit.Add(*this, [this](const std::string&) { Refresh(); });
}

// ---- The server's answers

void QelMerchantScrollScreen::HandleList(const std::vector<QelMerchantOfficialEntry>& found) {
  _listing.Take();
  _data.clear();
  _itemNames.clear();
  _merchants.clear();
  // Growth would move the strings, and a short one keeps its letters inside itself, so the views
  // taken of it would dangle.
  _merchants.reserve(found.size());  // the rows point into it
  for (const QelMerchantOfficialEntry& stall : found) {
    const std::string& merchant = _merchants.emplace_back(stall.Name);
    for (size_t i = 0; i < stall.ItemIds.size(); ++i) {
      const uint32_t itemId = stall.ItemIds[i];
      if (itemId == 0) continue;
      // An item sold by ten stalls has its name looked up once. The views of these names outlast
      // further insertions, since an unordered_map doesn't move its elements when it grows.
      const auto [name, isNew] = _itemNames.try_emplace(itemId);
      if (isNew) name->second = QelmPazarUtil::ItemName(itemId);
      // Prices and PriceTypes are read at the index of the item, so both must be at least as long
      // as ItemIds.
      _data.push_back({stall.Sid, merchant, itemId, stall.Prices[i], stall.PriceTypes[i], name->second});
    }
  }
  // A closed window still takes in the new rows, but its lines are left alone and nothing is
  // announced.
  if (!_root || !_root->ActiveSelf()) return;
  Refresh();
  if (_data.empty()) QelMsgBus::System("No merchants are selling right now.");
}

void QelMerchantScrollScreen::HandleFail(uint8_t code) {
  _listing.Take();
  QelMsgBus::System(FailText(code));
}

// ---- The list

void QelMerchantScrollScreen::SortBy(bool price) {
  _sortByPrice = price;
  Refresh();
}

void QelMerchantScrollScreen::Refresh() {
  if (!_content || !_content->rect) return;
  const auto rows = _rowTemplate ? BestRows() : std::vector<const Row*>();
  // Brings the lines to the number of rows before they are filled: going from 5 to 3 destroys the
  // last two, going from 3 to 5 makes two more. Without a row template there are no rows, so
  // AddLine never meets a missing one.
  for (; _lines.size() > rows.size(); _lines.pop_back())
    if (_lines.back()) Destroy(*_lines.back());
  while (_lines.size() < rows.size()) AddLine();
  for (size_t i = 0; i < rows.size(); ++i) Show(*rows[i], *_lines[i]);
  // Three rows need 2 * 4 + 62 * 3 = 194. The third line starts 128 below the top and ends at 188,
  // which leaves its gap of 2 and the lower margin of 4.
  _content->rect->SetSize({_content->rect->Size().x, 2 * kMargin + kRowPitch * rows.size()});
}

// Of the same item the cheapest comes first.
std::vector<const QelMerchantScrollScreen::Row*> QelMerchantScrollScreen::BestRows() const {
  const std::string wanted = _search ? Trim(_search->Value()) : "";
  // The pointers lead into _data and hold only until the next HandleList, so they mustn't be kept
  // beyond a Refresh.
  std::vector<const Row*> rows;
  for (const Row& row : _data)
    if (wanted.empty() || ContainsFold(row.ItemName, wanted)) rows.push_back(&row);
  // Only the part to be shown is put in order. Of 3000 matches the best 120 are sorted and the
  // rest cut off.
  const size_t shown = std::min(rows.size(), kMostRows);
  std::ranges::partial_sort(rows, rows.begin() + shown, [this](const Row* one, const Row* other) {
    // With an Axe at 900 and a Bow at 500, sorting by name puts the Axe first and sorting by price
    // the Bow.
    const int byName = _sortByPrice ? 0 : CompareFold(one->ItemName, other->ItemName);
    return byName != 0 ? byName < 0 : one->Price < other->Price;
  });
  rows.resize(shown);
  return rows;
}

// Lines stay for the next search, since making one costs more than filling it.
void QelMerchantScrollScreen::AddLine() {
  Node& line = _rowTemplate->Make(_content.get());
  line.SetActive(true);
  if (const auto name = line.Find("itemName"); name && name->Get<Text>()) name->Get<Text>()->rich = true;
  const Place place{
      .max = {1, 1}, .pivot = {0.5f, 1}, .pos = {0, -kMargin - kRowPitch * _lines.size()}, .size = {0, kRowHeight}};
  place.Put(line.Need<UiRect>());
  _lines.push_back(line);
}

void QelMerchantScrollScreen::Show(const Row& row, Node& line) {
  std::string name(row.ItemName);
  // The line reads markup, so the merchant's name is escaped to keep it from changing the look of
  // the row.
  if (!row.Merchant.empty())  // only those in view have one
    name += fmt::format("  <color=#c8c8a0>({})</color>", Escaped(row.Merchant));
  QelmPazarUtil::SetTextUnder(line, "itemName", name);
  QelmPazarUtil::SetTextUnder(line, "itemPrice", QelmPazarUtil::PriceText(row.Price, row.PriceType));
  QelmPazarUtil::FillSlotVisual(line.Find("itemIcon"), row.ItemId, "");
  // The name is copied because the row only views it, and the next list would take that text away
  // from under the button.
  QelmPazarUtil::WireButton(line, "Button",
                            [this, sid = row.Sid, name = std::string(row.Merchant)] { MoveToMerchant(sid, name); });
}

void QelMerchantScrollScreen::MoveToMerchant(int16_t sid, const std::string& merchant) {
  auto* game = GameClient(Gate::Gameplay);
  if (!game) return;
  // Checked before anything is sent, so that a refusal leaves the window and its rows open.
  if (QelPlayerState::Current().Zone != kMarketZone) return QelMsgBus::System(kNotAllowed);
  game->SendMerchantSearchMove(sid);
  QelMsgBus::System(fmt::format("Moving to {}…", merchant));
  Close();
}
