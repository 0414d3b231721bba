/*
 * Exchanges a number of gems for items the server gives. A bag tap or a drop on the piece slot
 * asks for the count, Commit() places the piece and requests its possible drops, Start sets the
 * previews rolling, and Stop sends the exchange. _roll goes from Still through Rolling and Sent to
 * Revealing, and ResetRoll() brings it back from wherever it is. Items won arrive as count changes
 * after the request, gather in _won and are shown by FinishRoll().
 */
#include "ui/screens/craft/piece_exchange_hud.h"

#include "boot/pack.h"
#include "engine/base/log.h"
#include "fx/fx_mgr.h"
#include "fx/fx_table.h"
#include "kit/amount_text.h"
#include "model/chat/msg_bus.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/game_client/game_events.h"
#include "net/records/item_change_records.h"
#include "net/session/net_session.h"
#include "ui/core/ui_gold_labels.h"
#include "ui/core/ui_icons.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/craft/piece_rules.h"
#include "ui/screens/craft/stone_pattern.h"
#include "world/npc/npc_unit.h"
#include "world/npc/npc_world.h"

namespace {

enum SlotKind : uint8_t { kBagCell, kPieceSlot };
// Goes to the server as it stands. The bag has no check of its own: it is meant when none is
// ticked.
enum Destination : uint8_t { kToBag, kToBank, kToVipStorage, kToClanBank };

struct Check {
  const char* caption;
  float left;
  Destination dest;
};
// BuildChecks() adds the marks in this order, and ChooseDest() pairs them with the entries by
// index.
constexpr Check kChecks[] = {
    {.caption = "Warehouse", .left = -200, .dest = kToBank},
    {.caption = "Clan Banks", .left = -60, .dest = kToClanBank},
    {.caption = "Vip Storage", .left = 80, .dest = kToVipStorage},
};

constexpr int kSortOrder = 360;
constexpr double kRevealSeconds = 0.4;
constexpr float kCell = 48, kPitch = 56, kEmptyCellAlpha = 0.08f;
constexpr Color kPlainChest{0.62f, 0.42f, 0.16f};
constexpr Look kHint{.text = {1, 0.92f, 0.25f}, .size = 15, .style = FontStyle::Bold};
constexpr Look kGold{.text = {0.45f, 1, 0.4f}, .size = 15, .style = FontStyle::Bold, .align = Align::Right};
constexpr Look kCheckCaption{.text = kWhite, .size = 13, .align = Align::Left};

Panel AddFrame(const Panel& window, std::string_view name, Vec2 centre, float size) {
  const Panel frame = window.AddBox(name, Centred(size, size, centre), look::kSlot);
  frame.AddImage("Icon", Stretched(3, 3, 3, 3));
  return frame;
}

// Takes the first sprite of the set, else a single sprite at the same path, else a flat brown box,
// so the button can be seen without its art.
void DressChest(Image& chest) {
  constexpr std::string_view kPath = "UI/QelmExport/ChatNew/art/CHEST-UI";
  const auto sprites = QelPack::LoadAll<Sprite>(kPath);
  chest.sprite = sprites.empty() ? QelPack::Load<Sprite>(kPath) : sprites.front();
  chest.kind = Image::Kind::Simple;
  chest.keepAspect = true;
  chest.color = chest.sprite ? kWhite : kPlainChest;
}

Event<const QelItemCountChangeEntry&>& CountChanges() { return GameEvents().OnItemCountChange; }

}  // namespace

// ---- The window

QelPieceExchangeHud::QelPieceExchangeHud()
    : CodeWindow({.name = "PieceExchange",
                  .place = Centred(430, 520),
                  .layer = {.order = kSortOrder},
                  .frame = look::kWindow,
                  .inHud = true}) {}

void QelPieceExchangeHud::Build(Panel window) {
  const Panel title = window.AddGroup("Title", Centred(430, 36, {0, 238}));
  title.AddLabel("Text", Stretched(), "Piece Exchange", look::kCaption);
  title.AddButton("X", Centred(28, 28, {190, 0}), "", look::kClose, [this] { Close(); });
  window.AddLabel("Hint", Centred(400, 28, {0, 196}), PieceDropList::kHint, kHint);
  // Without a piece there is no list to show, so the chest stays shut.
  Button& chest = window.AddButton("Chest", Centred(46, 46, {-104, 140}), "", Look(), [this] {
    if (_piece) _drops.Open(Window());
  });
  DressChest(*chest.node().Get<Image>());
  BuildSlots(window);
  BuildChecks(window);
  window.AddButton("Start", Centred(100, 32, {-150, 42}), "Start", [this] { TryExchange(); });
  window.AddButton("Stop", Centred(100, 32, {-40, 42}), "Stop", [this] { StopExchange(); });
  _gold = window.AddLabel("Gold", Centred(176, 28, {110, 42}), "0", kGold);
  QelUiGoldLabels::ApplyGoldText(*_gold);
}

void QelPieceExchangeHud::BuildSlots(const Panel& window) {
  const Panel piece = AddFrame(window, "Piece", {-168, 140}, 58);
  _pieceView = LayoutSlot(piece.node());
  // Added after LayoutSlot has settled on its icon, because it looks for a picture below the area
  // and could take the pattern. Index 0 then puts it before the icon in the order.
  piece.AddImage("Pattern", Stretched(2, 2, 2, 2), StonePattern()).node().SetIndex(0);
  MakeSlot(piece.node(), *this, kPieceSlot, 0);
  for (int i = 0; i < PreviewSlots; ++i) {
    const Vec2 centre{-48 + kPitch * float(i), 140};
    _previews[size_t(i)] = LayoutSlot(AddFrame(window, fmt::format("Preview{}", i), centre, kCell).node());
  }
  for (int i = 0; i < kBagSlots; ++i) {
    const Vec2 centre = Vec2(-168, -28) + kPitch * Vec2(i % kBagColumns, -(i / kBagColumns));
    Node& cell = AddFrame(window, fmt::format("Bag{}", i), centre, kCell).node();
    _bag[size_t(i)] = LayoutSlot(cell, nullptr, kEmptyCellAlpha);
    MakeSlot(cell, *this, kBagCell, i);
  }
}

// A tap on the one that is chosen chooses the bag again.
void QelPieceExchangeHud::BuildChecks(const Panel& window) {
  constexpr Vec2 kSize{130, 28};
  constexpr float kBox = 20;
  for (const Check& check : kChecks) {
    // Centred() wants the middle: a left edge of -200 and a width of 130 give -135. The entire row
    // is the button, with a background that is barely visible.
    const Place place = Centred(kSize.x, kSize.y, {check.left + kSize.x / 2, 88});
    Button& button = window.AddButton(check.caption, place, "", {.color = kWhite.WithAlpha(0.01f)},
                                      [this, dest = check.dest] { ChooseDest(_dest == dest ? kToBag : dest); });
    const Panel row(button.node(), *this);
    const Panel box = row.AddBox("Box", Pinned({0, 0.5f}, {0, 0}, kBox, kBox), look::kCheck);
    _marks.push_back(box.AddBox("Mark", Stretched(), look::kTick).node());
    row.AddLabel("Text", Stretched(kBox + 4), check.caption, kCheckCaption);
  }
}

void QelPieceExchangeHud::Open(int16_t npcSid) {
  if (!CodeWindow::Open()) return;
  _npcSid = npcSid;
  ChooseDest(kToBag);
  // Clears what the last visit left and, through Repaint(), fills the window for the first time.
  ClearPiece();
  QelPlayerState::Current().Changed.Set(*this, &QelPieceExchangeHud::Repaint);
  LogInfo("[PieceExchange] Open npc={}", npcSid);
}

void QelPieceExchangeHud::Closed() {
  // Without a window there are no views to reset and nothing was subscribed.
  if (!Window()) return;
  ResetRoll();
  _dragged = {};
  _drops.Close();
  // The server may still carry the exchange out. Its answer is told to the player, but
  // OnExchangeResult() then goes no further.
  _exchange.Drop();
  QelPlayerState::Current().Changed.Drop(*this);
}

// A piece that the server has taken stays in its slot until the reveal.
void QelPieceExchangeHud::Repaint() {
  if (_roll != Roll::Sent && _roll != Roll::Revealing) {
    // ClearPiece() ends with a Repaint() of its own, so this one stops here. It also ends a roll
    // whose piece has changed in the bag.
    if (_piece.DropIfChanged()) return ClearPiece();
    _pieceView.Paint(_piece.ItemId());
    _pieceView.WriteCount(ExchangeCount());
  }
  for (int i = 0; i < kBagSlots; ++i) _bag[size_t(i)].PaintStack(ItemAtBag(i), _piece.Is(i));
  _gold->Set(Grouped(QelPlayerState::Current().Gold));
}

void QelPieceExchangeHud::ChooseDest(uint8_t dest) {
  _dest = dest;
  for (size_t i = 0; i < _marks.size(); ++i) _marks[i]->SetActive(kChecks[i].dest == dest);
}

// ---- The piece

void QelPieceExchangeHud::OnTap(SlotCell& cell, PointerEvent& event) {
  if (cell.kind == kBagCell)
    AskCount(BagRef(cell.index));
  else if (event.button == PointerButton::Right)
    ClearPiece();
}

std::shared_ptr<Texture> QelPieceExchangeHud::IconOf(const SlotCell& cell) {
  const uint32_t itemId = ItemAtBag(cell.index).ItemId;
  // The kind has to be tested: the piece slot has index 0 and would otherwise offer the gem in bag
  // slot 0.
  return cell.kind == kBagCell && PieceRules::IsGem(itemId) ? QelUiIcons::OfItem(itemId) : nullptr;
}

void QelPieceExchangeHud::OnPut(SlotCell&, SlotCell* to) {
  const BagRef piece = std::exchange(_dragged, {});
  if (to && to->kind == kPieceSlot) AskCount(piece);
}

void QelPieceExchangeHud::AskCount(BagRef piece) {
  if (!piece) return;
  if (!PieceRules::IsGem(piece.ItemId())) return QelMsgBus::System("That item cannot be placed here.");
  // The answer comes later, when the window may be closed, hence the IsOpen() test. The piece is
  // captured by value, as _dragged is already empty by then.
  AskQuantity(*this, "Please enter the count.", piece, piece.Item().Count, [=, this](int count) {
    if (IsOpen()) Commit(piece, count);
  });
}

void QelPieceExchangeHud::Commit(BagRef piece, int count) {
  ResetRoll();
  _piece = piece;
  _exchangeCount = count;
  // The old list belongs to another piece. It stays empty until OnPieceList() brings the new one,
  // and with no game client it remains so.
  _drops.Set({});
  Repaint();
  if (auto* game = GameClient(Gate::Gameplay)) game->SendPieceChangeItemList(piece.ItemId());
}

void QelPieceExchangeHud::ClearPiece() {
  ResetRoll();
  _piece = {};
  _exchangeCount = 1;
  _drops.Close();
  _drops.Set({});
  Repaint();
}

// What the window shows and what is sent.
int QelPieceExchangeHud::ExchangeCount() const {
  // Bounded by what is still in the bag and by the 16 bits of the packet. Asking for 500 with 120
  // left gives 120, 70000 of 80000 gives 65535, and a count of 0 gives 1.
  return std::clamp(std::min(_exchangeCount, _piece.Item().Count), 1, int(UINT16_MAX));
}

void QelPieceExchangeHud::OnPieceList(uint8_t result, std::span<const QelPieceChangeItem> list) {
  constexpr uint8_t kFound = 1;
  if (!IsOpen()) return;
  // Any other result counts as an empty list, whatever came with it.
  _drops.Set(result == kFound ? list : list.first(0));
  if (_roll != Roll::Still) PaintRoll();
}

// ---- The roll

void QelPieceExchangeHud::TryExchange() {
  if (_roll != Roll::Still || !_piece) return;
  ResetRoll();
  _roll = Roll::Rolling;
  // Matches no slot, so the first frame of a roll may use any of them.
  _rollSlot = -1;
  _rollFrame.Reset();
  PaintRoll();
}

void QelPieceExchangeHud::StopExchange() {
  // With nothing rolling, Stop takes the piece out. Once the request is sent it does nothing.
  if (_roll == Roll::Still) return ClearPiece();
  if (_roll == Roll::Rolling) SendExchange();
}

void QelPieceExchangeHud::SendExchange() {
  auto* game = GameClient(Gate::Gameplay);
  // With no game client the roll ends but the piece stays placed for another try.
  if (!game) return ResetRoll();
  if (!_piece) return ClearPiece();
  _roll = Roll::Sent;
  _exchange.Begin();
  // Kept apart from _piece so that OnCount() can leave out the gem being spent.
  _gemItemId = _piece.ItemId();
  // Subscribed before sending, so no count change that follows the request is missed.
  CountChanges().Set(*this, &QelPieceExchangeHud::OnCount);
  game->SendPieceChange(_npcSid, _gemItemId, uint8_t(_piece.Slot()), _dest, uint16_t(ExchangeCount()),
                        _drops.Selected());
}

void QelPieceExchangeHud::OnCount(const QelItemCountChangeEntry& change) {
  constexpr uint8_t kBagDistrict = 1;
  if (change.ItemId == 0 || change.ItemId == _gemItemId) return;
  // Counts what is on the list wherever it goes, and also an unlisted item when it is new in the
  // bag.
  if (!_drops.Contains(change.ItemId) && !(change.District == kBagDistrict && change.NewItem)) return;
  // The oldest makes room, so _won never outgrows the preview slots that FinishRoll() fills by
  // index. _wonUnique stays set even if the unique item is the one pushed out.
  if (_won.size() == PreviewSlots) _won.erase(_won.begin());
  _won.push_back(change.ItemId);
  _wonUnique |= PieceRules::IsUniqueItem(change.ItemId);
}

void QelPieceExchangeHud::OnExchangeResult(uint8_t op, uint32_t reqCoins) {
  PieceRules::TellResult(op, reqCoins);
  if (!_exchange.TakeUnlessDropped() || !IsOpen()) return;
  if (!PieceRules::Succeeded(op)) {
    ResetRoll();
  } else if (_roll != Roll::Still) {
    _roll = Roll::Revealing;
    _reveal.Start(kRevealSeconds);
  }
  Repaint();
}

void QelPieceExchangeHud::Update() {
  if (_roll == Roll::Still) return;
  // The request ended without an answer. A handled answer has already moved _roll on from Sent, so
  // it can't be mistaken for this.
  if (_roll == Roll::Sent && !_exchange.Busy()) return ClearPiece();
  // Also runs while sent and revealing, so the previews keep moving until FinishRoll().
  if (_rollFrame.Due(Clock::Real())) PaintRoll();
  if (_roll == Roll::Revealing && !_reveal.Running()) FinishRoll();
}

// One slot shows a drop, never the same slot twice in a row.
void QelPieceExchangeHud::PaintRoll() {
  for (const LayoutSlot& preview : _previews) preview.Paint(0);
  const auto& drops = _drops.Drops();
  if (drops.empty()) return;
  const int slot = _random.Below(PreviewSlots);
  // A repeated slot is moved on by 1 to PreviewSlots - 1, which can't wrap round to itself. If
  // there were 5 slots, a repeated 3 with a draw of 2 would give (3 + 2 + 1) % 5 = 1.
  _rollSlot = slot == _rollSlot ? (slot + _random.Below(PreviewSlots - 1) + 1) % PreviewSlots : slot;
  _previews[size_t(_rollSlot)].Paint(drops[size_t(_random.Below(int(drops.size())))].ItemId);
}

void QelPieceExchangeHud::FinishRoll() {
  // Copied because ResetRoll() empties _won. It blanks the previews as well, so the winnings are
  // painted last.
  const std::vector<uint32_t> won = _won;
  if (_wonUnique) PlayUniqueFx();
  ResetRoll();
  Repaint();
  // A single item goes in the middle, several fill up from the left.
  const size_t first = won.size() == 1 ? PreviewSlots / 2 : 0;
  for (size_t i = 0; i < won.size(); ++i) _previews[first + i].Paint(won[i]);
}

// Leaves the piece, its count and the request in flight alone; callers deal with those. Dropping
// the subscription keeps later bag changes from counting as winnings.
void QelPieceExchangeHud::ResetRoll() {
  _roll = Roll::Still;
  _won.clear();
  _wonUnique = false;
  CountChanges().Drop(*this);
  for (const LayoutSlot& preview : _previews) preview.Paint(0);
}

void QelPieceExchangeHud::PlayUniqueFx() const {
  // If the NPC is no longer there or the effect can't be loaded, the reveal goes on without it.
  if (QelNpcUnit* npc = QelNpcWorld::Ensure().TryGet(_npcSid); npc && QelFxTable::LoadPrefab(UniqueChangeFx))
    QelFxMgr::Ensure().Trigger(UniqueChangeFx, npc->node(), npc->node());
}
