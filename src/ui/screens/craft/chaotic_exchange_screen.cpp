/*
 * Exchanges one gem from the bag on a layout group that Bind looks up and Open wires again each
 * time. A tap on a bag cell makes a BagRef, which SetPiece stores and Repaint shows. TryExchange
 * sends its id and slot, and _exchange stays busy until OnExchangeResult takes it or the screen is
 * hidden. Each change of the player state also runs Repaint, which lets go of a piece that has
 * left its slot. Bind has to come before Open, since it stores the build result that Open may bind
 * from again.
 */
#include "ui/screens/craft/chaotic_exchange_screen.h"

#include "engine/base/log.h"
#include "kit/amount_text.h"
#include "kit/pick.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/records/item_upgrade_packet.h"
#include "net/session/net_session.h"
#include "ui/core/ui_gold_labels.h"
#include "ui/core/ui_groups.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/craft/piece_rules.h"
#include "ui/screens/inventory/inv_slot_view.h"

namespace {

enum SlotKind : uint8_t { kBagCell, kPieceSlot };

constexpr float kEmptyAlpha = 0.08f;
constexpr std::string_view kStatusTexts[] = {"piece_change_text", "piece_change_text_sub", "string_piece_change_text",
                                             "string_piece_change_text_sub", "RuntimeStatus"};

Ref<Node> FindCloseButton(Node& root) {
  for (std::string_view id : {"btn_close", "btn_exit"})
    if (auto button = FindElement(root, id)) return button;
  // Node names are the fallback, tried only when neither id is found.
  for (std::string_view name : {"Close", "btn_close"})
    if (auto button = root.Find(name, Case::Ignore)) return button;
  return nullptr;
}

// The first pass goes by element id, the second by part of the node's name, so a node called
// piece_change_text_2 would be hidden too.
void HideStatusTexts(Node& root) {
  for (std::string_view id : kStatusTexts) EachElement(root, id, [](Node& text) { text.SetActive(false); });
  root.Each<UiRect>([](UiRect& element) {
    if (ContainsAny(element.node().Name(), kStatusTexts)) element.node().SetActive(false);
  });
}

}  // namespace

void QelChaoticExchangeScreen::Bind(const QelUifBuilder::BuildResult& build) {
  // Only the address is kept, so the build result has to live as long as Open may be called.
  _build = &build;
  _window.Bind(build, QelUiGroups::PieceChange);
  Hide();
}

void QelChaoticExchangeScreen::Open(int16_t npcSid) {
  if (!_window.Root() && !(_build && _window.Bind(*_build, QelUiGroups::PieceChange)))
    return LogError("[Chaotic] Group_Co_PieceChange missing — bake HudCanvas with co_piecechange.");
  Node& root = *_window.Root();
  _npcSid = npcSid;
  // An answer still due from an earlier opening must not clear the piece picked in this one.
  _exchange.Drop();
  WireButtons(root);
  WireSlots(root);
  HideStatusTexts(root);
  _gold = FindElement<Text>(root, "text_gold");
  QelUiGoldLabels::Apply(root);
  SetPiece({});
  QelPlayerState::Current().Changed.Set(*this, &QelChaoticExchangeScreen::Repaint);
  root.SetActive(true);
  QelMobilePanelLayout::PinRight(*root.rect);
  QelMobilePanelLayout::RaisePanel(*root.rect);
  LogInfo("[Chaotic] Open npc={} (co_piecechange)", npcSid);
}

void QelChaoticExchangeScreen::Hide() {
  _exchange.Drop();
  _piece = {};
  QelPlayerState::Current().Changed.Drop(*this);
  _window.Hide();
}

void QelChaoticExchangeScreen::WireButtons(Node& root) {
  WireButton(FindElement(root, "btn_start"), *this, [this] { TryExchange(); });
  WireButton(FindElement(root, "btn_stop"), *this, [] {});
  const auto close = FindCloseButton(root);
  WireButton(close, *this, [this] { Hide(); });
  if (close) close->Each<Graphic>([](Graphic& part) { part.hit = true; });
}

void QelChaoticExchangeScreen::WireSlots(Node& root) {
  _pieceView = LayoutSlot(FindElement(root, "a_piece"), nullptr, kEmptyAlpha);
  if (_pieceView) MakeSlot(_pieceView.node(), *this, kPieceSlot, 0);
  // These views aren't kept: they are painted once with item id 0, and Repaint never touches them.
  for (int i = 0; i < MatSlots; ++i)
    LayoutSlot(FindElement(root, fmt::format("a_m_{}", i)), nullptr, kEmptyAlpha).Paint(0);
  for (int i = 0; i < kBagSlots; ++i) {
    const auto area = FindElement(root, fmt::format("a_slot_{}", i));
    _bag[size_t(i)] = LayoutSlot(area, FindElement<Text>(root, fmt::format("s_count_{}", i)), kEmptyAlpha);
    if (area) MakeSlot(*area, *this, kBagCell, i);
  }
}

void QelChaoticExchangeScreen::Repaint() {
  // This comes before the painting, so that a piece that is gone shows as an empty slot.
  _piece.DropIfChanged();
  _pieceView.Paint(_piece.ItemId());
  for (int i = 0; i < kBagSlots; ++i) _bag[size_t(i)].PaintStack(ItemAtBag(i), _piece.Is(i));
  if (_gold) _gold->Set(Grouped(QelPlayerState::Current().Gold));
}

void QelChaoticExchangeScreen::OnTap(SlotCell& cell, PointerEvent& event) {
  const bool clears = event.button == PointerButton::Right;
  if (cell.kind == kPieceSlot && clears) SetPiece({});
  if (cell.kind == kBagCell && !clears) OnBagClick(cell.index);
}

void QelChaoticExchangeScreen::OnBagClick(int bag) {
  const BagRef item(bag);
  if (!item || _piece.Is(bag)) return;
  QelInvSlotView::ShowTip(item.Item(), _window.Root()->rect);
  // An item that isn't a gem gets its tip only, and the piece chosen before stays.
  if (!PieceRules::IsGem(item.ItemId())) return;
  SetPiece(item);
  if (auto* game = GameClient(Gate::Gameplay)) game->SendPieceChangeItemList(item.ItemId());
}

void QelChaoticExchangeScreen::SetPiece(BagRef piece) {
  _piece = piece;
  Repaint();
}

void QelChaoticExchangeScreen::TryExchange() {
  auto* game = GameClient(Gate::Gameplay);
  // Testing _piece looks into the bag again, so an item that has left its slot isn't sent.
  if (!IsVisible() || _exchange.Busy() || !game || !_piece) return;
  _exchange.Begin();
  game->SendRadozozExchange(_npcSid, _piece.ItemId(), _piece.Slot());
}

void QelChaoticExchangeScreen::OnExchangeResult(uint8_t op, uint32_t reqCoins) {
  PieceRules::TellResult(op, reqCoins);
  // Any answer to a pending request clears the piece, refusals included. When nothing is pending,
  // as after Hide, the result is only told.
  if (_exchange.Take()) SetPiece({});
}

void QelChaoticExchangeScreen::OnPieceList(uint8_t result, const std::vector<QelPieceChangeItem>& list) {
  LogInfo("[Chaotic] piece list result={} n={}", result, list.size());
}
