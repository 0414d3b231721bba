/*
 * Shows premium, server name and channel as three rows in the top right corner, and lets the
 * player change channel. Bind builds the badge once from its template, moves the rows into a stack
 * of its own and fills them. Update compares the current facts with those last shown and refreshes
 * on a difference; the server's name is not among them, so a new name needs a call of Refresh. A
 * tap on the channel row opens the list, whose rows lead to OnPickChannel. The notice bars start
 * below this badge, so Refresh has them laid out again.
 */
#include "ui/screens/status/sag_ust_yeni_hud.h"

#include "boot/pack.h"
#include "engine/assets/template.h"
#include "engine/base/log.h"
#include "model/chat/channel_state.h"
#include "model/chat/msg_bus.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/optional_element.h"
#include "ui/core/kit/panel.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/safe_area.h"
#include "ui/mobile/export_overlay.h"
#include "ui/screens/status/premium_names.h"
#include "ui/screens/status/server_channel_hud.h"

namespace {

constexpr std::string_view kResourcePath = "UI/QelmExport/SagUstYeni/SagUstYeni", kRootName = "SagUstYeni";
constexpr std::string_view kRowPath = "UI/QelmExport/SagUstYeni/art/SelectReamlButton";
constexpr std::string_view kOptionalParts[] = {"Kummand",  "ChannelList", "PremiumList",
                                               "Açıklama", "Aciklama",    "Buffs"};
constexpr float kHudScale = 0.49f;
constexpr Vec2 kTopRight{1, 1}, kHome{-6, -44}, kRowSize{345.59f, 50};
constexpr double kSecondsBetweenChanges = 10;

// Channels count from 0 but read from 1, so index 0 is "Channel 1". The sum is made in 64 bits so
// that the largest index cannot wrap to 0.
std::string ChannelName(uint32_t index) { return fmt::format("Channel {}", uint64_t{index} + 1); }

std::string ServerName() {
  const auto& server = QelNetSession::Ensure().Account.SelectedServer;
  return server && !server->Name.empty() ? server->Name : "Server";
}

void BumpName(Text* name) {
  if (!name) return;
  name->size = 20;
  name->wrap = name->cut = false;
}

// Readies a template row for the stack: it must no longer be ignored by the layout, nor keep its
// old scale or turn. A row narrower than 100 gets the standard size.
void AdoptRow(Node* row, Node& stack) {
  if (!row || !row->rect) return;
  row->SetParent(&stack);
  if (auto item = row->Get<LayoutItem>()) item->ignore = false;
  row->rect->SetScale(Vec2(1)).SetTurn(0);
  if (row->rect->Size().x < 100) row->rect->SetSize(kRowSize);
}

}  // namespace

void QelSagUstYeniHud::Bind(Node& canvas) {
  // A second Bind keeps the badge that exists and only renews its texts.
  if (!_root) Build(canvas);
  Refresh();
  QelQelmExportCameraControls::SnapUnderRealm();
}

// The player's model changes with every blow, and no event tells of the count of channels that comes with a zone.
void QelSagUstYeniHud::Update() {
  if (CurrentFacts() != _shown) Refresh();
}

void QelSagUstYeniHud::Build(Node& canvas) {
  const auto source = QelPack::Load<Template>(kResourcePath);
  if (!source) return LogWarning("[SagUstYeni] Prefab missing: {}", kResourcePath);
  if (auto stale = QelSafeArea::Find(canvas, kRootName)) Destroy(*stale);
  _root = source->Make(&canvas);
  _root->SetName(kRootName);
  _root->SetActive(true);
  while (auto group = _root->Get<Stack>()) Destroy(*group);
  if (auto fitter = _root->Get<Fitter>()) Destroy(*fitter);

  // The rows and the list must be found before BuildStack, which moves them to other parents.
  _premium = FindRow("Premium");
  _server = FindRow("serverName");
  _realm = FindRow("RealmName");
  _realmList = _root->Find("RealmList", Case::Ignore);
  if (_realmList) _realmList->SetActive(false);
  if (_realm.node) OnClick(*_realm.node, *this, &QelSagUstYeniHud::ToggleRealmList, Tap::Make);
  // The template's further parts are hidden where present. One name stands in two spellings, so
  // either is found.
  for (std::string_view name : kOptionalParts)
    if (auto part = _root->Find(name, Case::Ignore)) part->SetActive(false);
  BuildStack();
}

// A missing row gives empty references, which Row::Show and AdoptRow accept.
QelSagUstYeniHud::Row QelSagUstYeniHud::FindRow(std::string_view name) const {
  const auto row = _root->Find(name, Case::Ignore);
  return {.node = row, .text = row ? row->Below<Text>() : nullptr};
}

void QelSagUstYeniHud::BuildStack() {
  // The group starts with no size at the corner and the fitter makes it as large as its rows.
  // OccupiedRect hands out this rectangle.
  Node& stack = Panel(*_root, *this).AddGroup("Stack", Pinned(kTopRight, {0, 0}, 0, 0)).node();
  _stack = *stack.rect;
  stack.Need<HudPart>();
  auto& column = stack.Add<Stack>();
  column.spacing = 2;
  column.align = kTopRight;
  auto& fitter = stack.Add<Fitter>();
  fitter.width = fitter.height = true;
  // The order here is the order of the rows in the column.
  for (const Row* row : {&_premium, &_server, &_realm}) AdoptRow(row->node.get(), stack);

  // The scale sits on the root and shrinks all that is in it: a row of 345.59 by 50 covers about
  // 169 by 24.5 on the canvas.
  Pinned(kTopRight, kHome, 180, 0).Put(_root->Need<UiRect>().SetScale(Vec2(kHudScale)));
  BumpName(_premium.text.get());
  BumpName(_server.text.get());
  if (!_realmList || !_realmList->rect) return;
  // The list belongs to the root and not to the stack, so opening it does not move the rows. Its
  // offset of 160 is scaled too, to about 78.
  _realmList->SetParent(_root.get());
  _realmList->rect->PinTo(kTopRight).SetPos({0, -160});
}

void QelSagUstYeniHud::Row::Show(std::string_view words) const {
  if (node) node->SetActive(!words.empty());
  if (text) text->Set(words);
}

QelSagUstYeniHud::Facts QelSagUstYeniHud::CurrentFacts() {
  const auto& player = QelPlayerState::Current();
  // The premium in use wins over the plain type. With 0 in use and type 5 the badge reads "Gold
  // Premium"; with 7 in use it reads "Platinum Premium".
  return {.premium = player.PremiumInUse != 0 ? player.PremiumInUse : player.PremiumType,
          .channels = QelChannelState::Count,
          .channel = player.Channel};
}

void QelSagUstYeniHud::Refresh() {
  if (!_root) return;
  // Stored first, as Update would otherwise see a difference and refresh in every frame.
  _shown = CurrentFacts();
  _premium.Show(QelPremiumNames::ForType(_shown.premium));
  _server.Show(ServerName());
  // With fewer than two channels there is nothing to choose, so the row goes and an open list is
  // closed.
  const bool hasChoice = _shown.channels >= 2;
  _realm.Show(hasChoice ? ChannelName(_shown.channel) : "");
  if (!hasChoice && _realmList) _realmList->SetActive(false);
  if (auto* bars = QelServerChannelHud::Instance()) bars->Relayout();
}

void QelSagUstYeniHud::ToggleRealmList() {
  if (!_realmList) return;
  _realmList->SetActive(!_realmList->ActiveSelf());
  // Rows are made anew at each opening, so that the count and the marked channel are current.
  if (_realmList->ActiveSelf()) RebuildCampList();
}

void QelSagUstYeniHud::RebuildCampList() {
  DestroyAll(_campRows);
  const auto scroll = _realmList->Below<ScrollView>();
  // Rows go into the scrolled content if the list has one, else straight into the list.
  Node& host = scroll && scroll->content ? scroll->content->node() : *_realmList;
  for (uint32_t index = 0; index < QelChannelState::Count; ++index) {
    Node& row = MakeChannelRow(host, index);
    if (auto text = row.Below<Text>()) {
      text->Set(ChannelName(index));
      text->color = index == QelPlayerState::Current().Channel ? Rgb(0xFFEB04) : kWhite;
    }
    // The index is copied, since the loop's variable is gone by the time of the tap.
    const auto pick = [this, index] { OnPickChannel(index); };
    OnClick(row, *this, pick, Tap::Make);
    _campRows.emplace_back(row);
  }
}

Node& QelSagUstYeniHud::MakeChannelRow(Node& host, uint32_t index) {
  const std::string name = fmt::format("Channel{}", index);
  if (const auto source = QelPack::Load<Template>(kRowPath)) {
    Node& copy = source->Make(&host);
    copy.SetName(name);
    return copy;
  }
  const Panel row = Panel(host, *this).AddBox(name, Centred(300, 36), look::Framed({0.08f, 0.07f, 0.05f, 0.92f}));
  // The label is needed even though empty: RebuildCampList writes the channel's name into the
  // first text it finds.
  row.AddLabel("T", Stretched(), "", {.size = 18});
  return row.node();
}

void QelSagUstYeniHud::OnPickChannel(uint32_t index) {
  if (_realmList) _realmList->SetActive(false);
  auto* game = GameClient(Gate::Gameplay);
  // Checked before the pause, so that picking the present channel, or having no client, neither
  // starts the wait nor brings the message.
  if (!game || index == QelPlayerState::Current().Channel) return;
  if (_channelPause.Running()) return QelMsgBus::System("Please wait before changing channel again.");
  _channelPause.Start(kSecondsBetweenChanges);
  game->SendChannelChange(index);
}
