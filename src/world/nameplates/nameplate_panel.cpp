/*
 * Builds and lays out the elements of a nameplate as a stack of lines that grows upwards from its
 * bottom centre. Create makes the elements once, hidden except for the name row; after that Show,
 * SetSpeech and SetHealth switch them on or off and LayoutLines stacks whatever is active. The
 * stack's extent is kept in _size, which MoveOver compares with a neighbour's to lift the upper
 * plate. Rows must be laid out before the lines, since their widths go into that extent. Animate
 * and MoveOver move things in small steps and are meant to be called again and again.
 */
#include "world/nameplates/nameplate_panel.h"

#include <ranges>

#include "boot/ui_fonts.h"
#include "engine/base/clock.h"
#include "engine/scene/scenes.h"
#include "ui/core/kit/panel.h"
#include "world/nameplates/name_symbols.h"

namespace {

// In units of a canvas of 1280 x 720.
constexpr float kNameFont = 16;
constexpr float kLineFont = 14;
constexpr float kIcon = 16;
constexpr float kEmblem = 20;
constexpr float kClanMark = 32;
constexpr float kScreenPad = 2;
constexpr float kLineGap = 4;
constexpr float kBarWidth = 48;
constexpr float kBarHeight = 3;
constexpr float kNameRowHeight = 20;
constexpr float kClanRowHeight = 24;
constexpr int kBelowChat = -30;

// About eight frames a second.
constexpr double kFrameSeconds = 0.12;
constexpr Color kHealthy{0.15f, 0.85f, 0.2f};
constexpr Color kWounded{0.9f, 0.2f, 0.15f};

Node& SharedCanvas() {
  constexpr std::string_view kName = "NameplateCanvas";
  static Ref<Node> canvas;
  // The Ref turns false when the node is destroyed, so the next plate finds or makes a canvas
  // again.
  if (canvas) return *canvas;
  canvas = Node::FindActive(kName);
  if (!canvas) {
    canvas = Node::Create(kName);
    Scenes::Keep(*canvas);
  }
  // Also applied to a canvas that was found by name, so its settings don't depend on who made it.
  // It takes no hits, so a plate doesn't swallow clicks meant for the world.
  MakeLayer(*canvas, {.order = kBelowChat, .reference = {1280, 720}, .match = 0.5f}).takesHits = false;
  return *canvas;
}

// Placed from the bottom centre of its parent, and hidden until there is something to show.
Node& AddElement(Node& parent, std::string_view name, Vec2 size) {
  Node& element = Node::Create(name, &parent);
  // The layout functions skip inactive elements, so a hidden one takes no room.
  element.SetActive(false);
  element.Add<UiRect>().SetAnchors({0.5f, 0}, {0.5f, 0}).SetSize(size);
  return element;
}

Text& AddText(Node& parent, std::string_view name, float size) {
  // The width is only a start: the name, clan and speech are later fitted to their text, while the
  // tag and info lines keep 420.
  Node& element = AddElement(parent, name, {420, size + 6});
  auto& text = element.Add<Text>();
  text.font = QelUiFonts::Default();
  text.size = size;
  text.style = FontStyle::Bold;
  text.align = Align::Center;
  text.wrap = false;
  text.cut = false;
  text.rich = false;
  text.hit = false;
  auto& outline = element.Add<Outline>();
  outline.color = kBlack.WithAlpha(0.95f);
  outline.offset = {1.25f, -1.25f};
  return text;
}

Image& AddImage(Node& parent, std::string_view name, Vec2 size) {
  auto& image = AddElement(parent, name, size).Add<Image>();
  image.keepAspect = true;
  image.hit = false;
  return image;
}

void ShowLine(Text& text, const QelNameplateContent::Line& line) {
  text.Set(line.text);
  text.color = line.color;
  text.node().SetActive(!line.text.empty());
}

void ShowSprite(Image& image, std::shared_ptr<Sprite> sprite) {
  // Has to come before the move, which leaves the pointer empty.
  image.node().SetActive(bool(sprite));
  image.sprite = std::move(sprite);
}

// Side by side around the row's centre, with a gap before the text when something stands there.
void LayoutRow(Node& row, const Text& text, float gap) {
  std::vector<UiRect*> parts;
  float total = 0;
  for (Node* part : row.Children()) {
    if (!part->ActiveSelf()) continue;
    parts.push_back(part->rect);
    total += part->rect->Size().x;
  }
  // Without an icon before the text the gap would push it off centre. The check for an empty row
  // also guards front().
  if (parts.empty() || parts.front() == text.node().rect) gap = 0;
  // An icon of 16, a gap of 4 and a text of 60 make 80: the icon's centre lands at -32 and the
  // text's at 10, and the row reaches from -40 to 40.
  float left = -(total + gap) / 2;
  for (UiRect* part : parts) {
    if (part == text.node().rect) left += gap;
    part->SetPos({left + part->Size().x / 2, row.rect->Size().y / 2});
    left += part->Size().x;
  }
  row.rect->SetLength(Axis::X, std::max(total + gap, 40.f));
}

}  // namespace

QelNameplatePanel& QelNameplatePanel::Create(std::string_view name) {
  Node& root = Node::Create(name, &SharedCanvas());
  // With the pivot at the bottom centre the position given in MoveOver is the lower edge, and more
  // lines don't push the plate down over the head.
  root.Add<UiRect>().SetPivot({0.5f, 0}).SetSize({420, 140});
  auto& panel = root.Add<QelNameplatePanel>();
  panel.Build();
  return panel;
}

// Lines from top to bottom, and the parts of a row from left to right.
void QelNameplatePanel::Build() {
  // The order of creation is the layout: LayoutLines stacks the children from last to first and
  // LayoutRow goes from left to right. Moving a line here moves the element on the screen.
  _tag = AddText(node(), "Tag", kLineFont);
  _info = AddText(node(), "Info", kLineFont);
  _message = AddText(node(), "Message", kLineFont);

  _clanRow = AddElement(node(), "ClanRow", {0, kClanRowHeight});
  _clanSymbol = AddImage(*_clanRow, "ClanSymbol", Vec2(kClanMark));
  _clan = AddText(*_clanRow, "Clan", kLineFont);

  _nameRow = AddElement(node(), "NameRow", {0, kNameRowHeight});
  // Show doesn't switch this row, unlike the clan's, so it must be on from the start.
  _nameRow->SetActive(true);
  _novice = AddImage(*_nameRow, "Civciv", Vec2(kIcon));
  _partyLeader = AddImage(*_nameRow, "PartyLeader", Vec2(kIcon));
  _dragon = AddImage(*_nameRow, "NoobDragon", Vec2(kIcon));
  _race.image = AddImage(*_nameRow, "Race", Vec2(kEmblem));
  _loyalty.image = AddImage(*_nameRow, "SymbolLeft", Vec2(kIcon));
  _userSymbol = AddImage(*_nameRow, "UserSymbol", Vec2(kIcon));
  _name = AddText(*_nameRow, "Name", kNameFont);
  _king = AddImage(*_nameRow, "SymbolKing", Vec2(kIcon));
  _castle.image = AddImage(*_nameRow, "SymbolCsw", Vec2(kIcon));
  // A child of the name and not of the row, so LayoutRow doesn't count it as an icon and it stays
  // under the text.
  _leaderLine = AddImage(_name->node(), "ClanLeader", {0, kBarHeight});
  _leaderLine->node().rect->SetPivot({0.5f, 1}).SetPos({0, 1});

  _hpBar = AddImage(node(), "HealthBar", {kBarWidth, kBarHeight});
  // Runs last, so that the list holds all the graphics made above and Complete can notice when one
  // is gone.
  node().Each<Graphic>([&](Graphic& element) { _elements.push_back(Ref(element)); });
}

bool QelNameplatePanel::Complete() const {
  return std::ranges::all_of(_elements, [](const Ref<Component>& element) { return bool(element); });
}

// The layout comes at the end because it reads which elements are active and how wide their texts
// are. Speech and health aren't part of the content and stay as they were.
void QelNameplatePanel::Show(const QelNameplateContent& content) {
  using namespace QelNameSymbols;
  ShowLine(*_tag, content.tag);
  ShowLine(*_info, content.info);
  ShowLine(*_clan, content.clan);
  ShowLine(*_name, content.name);
  _clanRow->SetActive(!content.clan.text.empty());
  _leaderLine->node().SetActive(content.leaderLine.has_value());
  _leaderLine->color = content.leaderLine.value_or(kWhite);

  ShowSprite(*_clanSymbol, content.clanMark);
  ShowSprite(*_userSymbol, content.userMark);
  ShowSprite(*_novice, content.novice ? Chicken() : nullptr);
  ShowSprite(*_partyLeader, content.partyLeader ? PartyLeader() : nullptr);
  ShowSprite(*_dragon, Frame(content.dragonSymbol, 0));
  ShowSprite(*_king, Frame(content.kingSymbol, 0));
  _loyalty.Show(FramesOf(content.loyaltySymbol));
  _castle.Show(FramesOf(content.castleSymbol));
  _race.Show(content.emblemNation ? RaceFrames(content.emblemNation) : FramesOf(0), content.emblemFrame);

  LayoutNameRow();
  LayoutClanRow();
  LayoutLines();
}

void QelNameplatePanel::SetSpeech(std::string_view message) {
  constexpr float kWidest = 280;  // a long line would reach across the screen
  if (_message->Get() == message) return;
  ShowLine(*_message, {std::string(message), kWhite});
  // Measured without wrapping first, for the natural width, then wrapped at the final width for
  // the height: a text of 120 keeps 120, one of 500 becomes 280 wide and several lines high.
  _message->wrap = false;
  const float width = std::min(_message->Preferred().x, kWidest);
  _message->wrap = true;
  _message->node().rect->SetSize({width, _message->Preferred(width).y});
  LayoutLines();
}

void QelNameplatePanel::SetHealth(std::optional<float> ratio) {
  // The lines move only when the bar appears or goes; a change of its width leaves their heights
  // alone.
  if (_hpBar->node().ActiveSelf() != ratio.has_value()) {
    _hpBar->node().SetActive(ratio.has_value());
    LayoutLines();
  }
  if (!ratio) return;
  _hpBar->color = *ratio > 0.35f ? kHealthy : kWounded;
  // The ratio isn't limited here, so it must lie between 0 and 1: 0.5 gives a bar of 24. At
  // exactly 0.35 it already has the wounded colour.
  _hpBar->node().rect->SetLength(Axis::X, kBarWidth * *ratio);
}

void QelNameplatePanel::Animate() {
  const double now = Clock::Real();
  for (AnimatedIcon* icon : {&_loyalty, &_race, &_castle}) icon->Animate(now);
}

// Small movements are left out, so that the letters don't shimmer.
void QelNameplatePanel::MoveOver(Vec2 screenPoint, const QelNameplatePanel* neighbour) {
  constexpr float kGlide = 0.2f;
  // Kept without the rise, so that two plates compare their true places. With the rise included, a
  // lifted plate would no longer seem to meet the other and would sink back.
  _place = node().Parent()->rect->ToLocal(screenPoint) + Vec2(0, kScreenPad);
  // Each call covers a fifth of what remains: towards 20 the rise goes 0, 4, 7.2, 9.76. Without a
  // neighbour it glides back to 0.
  _rise = glm::mix(_rise, neighbour ? RiseOver(*neighbour) : 0, kGlide);
  const Vec2 place = _place + Vec2(0, _rise);
  // Compared with the position last set, so slow movement adds up until it passes the limit and
  // isn't lost.
  if (glm::distance(node().rect->Pos(), place) > 1.5f) node().rect->SetPos(place);
}

float QelNameplatePanel::RiseOver(const QelNameplatePanel& neighbour) const {
  const bool meets = std::abs(_place.x - neighbour._place.x) < (_size.x + neighbour._size.x) / 2;
  // At equal height neither plate rises, and of two different ones only the upper does, so they
  // don't push each other up.
  if (!neighbour.node().Active() || !meets || _place.y <= neighbour._place.y) return 0;
  // Lifts the lower edge to the neighbour's top: if that plate stands at 100 and is 50 high, one
  // at 120 rises by 30.
  return std::max(neighbour._place.y + neighbour._size.y - _place.y, 0.f);
}

void QelNameplatePanel::LayoutNameRow() {
  const float width = _name->Preferred().x;
  _name->node().rect->SetLength(Axis::X, std::max(width + 6, 12.f));
  _leaderLine->node().rect->SetLength(Axis::X, std::max(width, 24.f));
  LayoutRow(*_nameRow, *_name, 4);
}

void QelNameplatePanel::LayoutClanRow() {
  _clan->node().rect->SetLength(Axis::X, _clan->Preferred().x);
  LayoutRow(*_clanRow, *_clan, 3);
}

void QelNameplatePanel::LayoutLines() {
  // Built up from the bottom: a health bar of 3 has its centre at 1.5, the name row of 20 then
  // starts at 7 and has its centre at 17, and the height becomes 31 with the last gap.
  _size = Vec2(0);
  for (Node* line : node().Children() | std::views::reverse) {
    if (!line->ActiveSelf()) continue;
    const auto text = line->Get<Text>();
    const Vec2 size = line->rect->Size();
    line->rect->SetPos({0, _size.y + size.y / 2});
    // The tag and info elements are 420 wide whatever they say, so the measured text counts
    // instead; otherwise plates far apart would seem to meet.
    _size = {std::max(_size.x, text ? std::min(text->Preferred().x, size.x) : size.x), _size.y + size.y + kLineGap};
  }
}

void QelNameplatePanel::AnimatedIcon::Show(const QelNameSymbols::Frames& newFrames, std::optional<int> from) {
  // Lists are told apart by address, so showing the same one again doesn't restart the animation,
  // unless a start frame is given. The list must outlive the icon, which keeps only a pointer.
  if (std::exchange(frames, &newFrames) != &newFrames) {
    frame = 0;
    nextAt = 0;
  }
  frame = from.value_or(frame);
  ShowSprite(*image, QelNameSymbols::FrameOf(*frames, frame));
}

void QelNameplatePanel::AnimatedIcon::Animate(double now) {
  if (!frames || frames->size() < 2 || now < nextAt) return;
  // Counted from now and not from the missed time, so after a pause the icon goes on by one frame
  // instead of racing to catch up.
  nextAt = now + kFrameSeconds;
  frame = (frame + 1) % int(frames->size());
  image->sprite = (*frames)[frame];
}
