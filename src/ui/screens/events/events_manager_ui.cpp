/*
 * Fits a ready-made events screen to the schedule catalog: it hides the unused parts, makes the
 * list scroll, adds a bar for the weekday and fills the list with copies of a template button.
 * Created reworks the layout; each enabling then starts at today and runs ShowPanel, which
 * rebuilds _visible and _slots. A button carries its index in _visible as text, and a click hands
 * that back to ShowEvent, which fills the info panel. The two lists must therefore change
 * together.
 */
#include "ui/screens/events/events_manager_ui.h"

#include "kit/code_text.h"
#include "ui/core/kit/optional_element.h"
#include "ui/core/uif/uif_builder.h"
#include "ui/mobile/export_npc_dialogue.h"
#include "ui/screens/events/schedule_texts.h"

using namespace ScheduleTexts;

namespace {

constexpr CodeText kTypeLabels[] = {
    {1, "Event War"},        {2, "Forgotten Temple"},   {3, "Radozoz"},
    {4, "Castle Siege"},     {5, "Border Defense War"}, {6, "Chaos"},
    {7, "Jorvald Mountain"}, {8, "Under the Castle"},   {9, "Death Match"},
    {10, "Radiva Dominion"}, {11, "Battle Arena"},      {12, "Tovrik Royale"},
    {13, "Tower Defense"},   {14, "Stronghold Siege"},
};

constexpr Look kDayText{.color = kClear, .text = {1, 0.87f, 0.35f}, .size = 24};

// Falls back on the label of the row's type, and on "Event" for a type without one: an empty text
// with Type 5 gives "Border Defense War". The view may point into the given string, so use it
// while the row lives.
std::string_view OrTypeLabel(const std::string& text, const Row& row) {
  return text.empty() ? TextFor(kTypeLabels, row.Type, "Event") : text;
}

// Turns off the picture alone; the node stays active, and so do the texts below it.
void HideImage(const Ref<Node>& element) {
  if (auto image = PartOf<Image>(element)) image->SetEnabled(false);
}

// Each text becomes a centred block 600 wide that wraps instead of being cut. The heights and
// positions that ClearInfoPanel passes keep the blocks apart: the time, 140 high at 120, spans 50
// to 190, and the description, 170 high at -40, spans -125 to 45.
void Restyle(const Ref<Text>& text, float size, Color color, float y, float height) {
  if (!text) return;
  text->node().SetActive(true);
  text->size = size;
  text->color = color;
  text->align = Align::Center;
  text->wrap = true;
  text->cut = false;
  Centred(600, height, {0, y}).Put(*text->node().rect);
  QelUifBuilder::EnsureTextOutline(*text);
}

}  // namespace

void EventsManagerUI::EventInformations::Fields(FieldList& f) {
  f("eventCode", &EventInformations::eventCode)("eventImage", &EventInformations::eventImage);
}

void EventsManagerUI::Fields(FieldList& f) {
  using Screen = EventsManagerUI;
  f("EventsListPanel", &Screen::EventsListPanel)("ListButtonOrginal", &Screen::ListButtonOrginal);
  f("ListParent", &Screen::ListParent)("loading", &Screen::loading);
  f("EventEnteringParent", &Screen::EventEnteringParent)("EventInfoPanel", &Screen::EventInfoPanel);
  f("GoToEventButton", &Screen::GoToEventButton)("AoGPanel", &Screen::AoGPanel);
  f("EventName", &Screen::EventName)("EventTime", &Screen::EventTime);
  f("EventDescrip", &Screen::EventDescrip)("EventChannel", &Screen::EventChannel);
  f("eventInformations", &Screen::eventInformations);
  f.Call<&Screen::ShowPanel>("ShowPanel");
  f.Call<&Screen::ShiftDay>("ShiftDay");
  f.Call<&Screen::ShowEvent>("ShowEvent");
  // These names are all bound to Ignore, unlike the three calls above, which have methods of their
  // own.
  for (const char* name :
       {"RefreshListStub", "EventList", "ShowEventResponse", "GoToEvent", "SelectClassForGloryArena"})
    f.Call<&Screen::Ignore>(name);
}

// ---- Putting the layout in order

void EventsManagerUI::Created() {
  // The info panel is hidden only for now: ShowEvent turns it on with the first event chosen.
  for (const auto& unused :
       {EventEnteringParent, AoGPanel, node().Find("MonsterStone", Case::Ignore), GoToEventButton, EventInfoPanel})
    SetActive(unused, false);
  if (EventsListPanel && EventsListPanel->rect) EventsListPanel->rect->SetPos({0, 0}).SetScale(Vec2(0.7f));
  SetActive(EventsListPanel, true);
  WrapListInViewport();
  ClearInfoPanel();
  BuildDayBar();
}

// Puts a clipping, scrolling box in the list's place and moves the list into it. The box copies
// the anchors, position and sibling index of the list, so all of these, and the width, have to be
// read before the list is moved and pinned anew.
void EventsManagerUI::WrapListInViewport() {
  if (!ListParent || !ListParent->rect || !ListParent->Parent()) return;
  UiRect& list = *ListParent->rect;
  const float width = list.Local().size.x;
  const Place place{.min = list.AnchorMin(),
                    .max = list.AnchorMax(),
                    .pivot = Vec2(0.5f),
                    .pos = list.Pos(),
                    .size = {width + 12, 640}};
  Node& viewport =
      Panel(*ListParent->Parent(), *this).AddBox("ListViewport", place, {.color = kBlack.WithAlpha(0.01f)}).node();
  viewport.SetIndex(ListParent->Index());
  viewport.Add<ClipRect>();
  auto& scroll = viewport.Add<ScrollView>();
  scroll.content = list;
  scroll.wheel = 30;
  ListParent->SetParent(&viewport);
  // Pinned to the top of the viewport. The height of 0 is just a start: the Fitter sets it from
  // the rows.
  Pinned({0.5f, 1}, {0, 0}, width, 0).Put(list);
  ListParent->Need<Fitter>().height = true;
}

void EventsManagerUI::ClearInfoPanel() {
  if (!EventInfoPanel) return;
  const std::array texts{EventName, EventTime, EventDescrip, EventChannel};
  // A child stays if it is, or holds, one of the four texts; switching off such a parent would
  // hide the text with it.
  for (Node* child : EventInfoPanel->Children())
    if (std::ranges::none_of(texts, [&](const auto& text) { return text && text->node().IsWithin(*child); }))
      child->SetActive(false);
  HideImage(EventInfoPanel);
  HideImage((EventsListPanel ? *EventsListPanel : node()).Find("BG", Case::Ignore));
  Restyle(EventName, 34, {1, 0.87f, 0.45f}, 240, 70);
  Restyle(EventTime, 26, kWhite, 120, 140);
  Restyle(EventDescrip, 22, {0.93f, 0.9f, 0.8f}, -40, 170);
  Restyle(EventChannel, 24, {0.45f, 1, 0.5f}, -190, 54);
}

void EventsManagerUI::BuildDayBar() {
  const Panel parent(EventsListPanel ? *EventsListPanel : node(), *this);
  const Panel bar = parent.AddGroup("DayBar", Pinned({0.5f, 1}, {0, 8}, 420, 44));
  // Measured from the top centre of the bar to the middle of the element: -22 is half of the bar's
  // height of 44. The empty label at -78 spans 60 to 96 below the top, so it lies beneath the bar.
  const auto at = [](float x, float y, float width) {
    return Place{.min = {0.5f, 1}, .max = {0.5f, 1}, .pivot = Vec2(0.5f), .pos = {x, y}, .size = {width, 36}};
  };
  bar.AddButton("Previous", at(-150, -22, 36), "", kDayBefore, [this] { ShiftDay(-1); });
  bar.AddButton("Next", at(150, -22, 36), "", kDayAfter, [this] { ShiftDay(1); });
  _dayLabel = bar.AddLabel("Day", at(0, -22, 200), "", kDayText);
  _emptyLabel = bar.AddLabel("Day", at(0, -78, 380), "", kDayText);
}

// ---- The list

void EventsManagerUI::Enabled() {
  // Subscribed only while enabled, and dropped in Disabled, so a hidden screen isn't rebuilt with
  // each change of the catalog.
  QelEventScheduleCatalog::Changed.Set(*this, &EventsManagerUI::ShowPanel);
  _day = Clock::Local().weekday;
  ShowPanel();
}

void EventsManagerUI::Disabled() { QelEventScheduleCatalog::Changed.Drop(*this); }

void EventsManagerUI::ShiftDay(int delta) {
  // The remainder keeps the sign of delta, hence the added kWeek: day 2 with -3 gives kWeek - 1.
  // Taking it first allows steps of more than a week.
  _day = (_day + delta % kWeek + kWeek) % kWeek;
  ShowPanel();
}

// The events of every day carry Sunday's number, and stand only there.
void EventsManagerUI::ShowPanel() {
  SetActive(loading, false);
  SetText(_dayLabel, DayName(_day));
  for (const auto& text : {EventName, EventTime, EventDescrip, EventChannel}) SetText(text, "");
  if (!ListParent || !ListButtonOrginal) return;
  // The old buttons go before _visible changes, as their codes are indexes into it.
  DestroyAll(_slots);
  _visible.clear();
  std::ranges::copy_if(QelEventScheduleCatalog::Live(), std::back_inserter(_visible),
                       [this](const Row& row) { return row.Day == _day; });
  // Events at the same time are ordered by their folded name.
  std::ranges::stable_sort(_visible, {},
                           [](const Row& row) { return std::tuple(row.Hour, row.Minute, FoldKey(row.Name)); });
  SetText(_emptyLabel, _visible.empty() ? EmptyDay() : "");
  for (size_t index = 0; index < _visible.size(); ++index) AddRow(index);
}

void EventsManagerUI::AddRow(size_t index) {
  Node& slot = Copy(*ListButtonOrginal, ListParent.get());
  // Remembered so that the next ShowPanel can destroy the copy; the template itself is never in
  // _slots.
  _slots.emplace_back(slot);
  slot.SetName(fmt::format("EventButton_{}", index));
  slot.SetActive(true);
  if (auto face = slot.Get<Image>()) {
    face->sprite = QelQelmExportNpcDialogue::Button();
    face->kind = Image::Kind::Simple;
    face->color = kWhite;
  }
  for (std::string_view ornament : {"Foreground", "Effect"}) SetActive(slot.Find(ornament, Case::Ignore), false);

  auto& button = slot.Need<EventsListButtonUI>();
  button.eventManager = *this;
  button.eventCode = std::to_string(index);
  // Looked up by name only if the copied button has no caption of its own yet. A slot left without
  // one stays in the list and can still be clicked.
  if (const auto label = slot.Find("Text", Case::Ignore); label && !button.eventName)
    button.eventName = label->Get<Text>();
  if (!button.eventName) return;
  const Row& row = _visible[index];
  Text& caption = *button.eventName;
  caption.Set(fmt::format("{}  {}", StartTime(row), OrTypeLabel(row.Name, row)));
  caption.size = 18;
  caption.align = Align::Left;
  caption.color = {0.93f, 0.45f, 0.62f};
  QelUifBuilder::EnsureTextOutline(caption);
}

// Text that isn't a number becomes -1 and is ignored like an index past the end: with three rows,
// "0" to "2" are accepted.
void EventsManagerUI::ShowEvent(const std::string& eventCode) {
  const int index = Parse<int>(eventCode).value_or(-1);
  if (index < 0 || index >= int(_visible.size())) return;
  const Row& row = _visible[size_t(index)];
  SetActive(EventInfoPanel, true);
  SetText(EventName, OrTypeLabel(row.Name, row));
  SetText(EventTime, fmt::format("{}   {}", StartTime(row), DayName(row.Day)));
  // An empty description falls back on the type's label, not on the event's name.
  SetText(EventDescrip, OrTypeLabel(row.Desc, row));
  SetText(EventChannel, "");
}

// A button not yet given its manager and code by AddRow does nothing.
void EventsListButtonUI::Click() {
  if (eventManager && !eventCode.empty()) eventManager->ShowEvent(eventCode);
}

void EventsListButtonUI::Fields(FieldList& f) {
  f("eventManager", &EventsListButtonUI::eventManager)("eventCode", &EventsListButtonUI::eventCode);
  f("eventName", &EventsListButtonUI::eventName);
  f.Call<&EventsListButtonUI::Click>("Click");
}
