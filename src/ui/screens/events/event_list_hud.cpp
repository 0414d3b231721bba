/*
 * Lists the scheduled events of one weekday on the left and tells of the tapped one on the right.
 * Opening starts at today; the arrows move _day, and each change runs Fill, which copies the
 * matching rows of the catalog into _visible and builds a button for each. Rows, captions and taps
 * share the index into _visible, so these must be rebuilt together. A change in the catalog
 * refills the list while the window is open.
 */
#include "ui/screens/events/event_list_hud.h"

#include "boot/pack.h"
#include "engine/gpu/texture.h"
#include "engine/scene/step.h"
#include "ui/core/kit/text_look.h"
#include "ui/screens/events/schedule_texts.h"

using namespace ScheduleTexts;
using Catalog = QelEventScheduleCatalog;

namespace {

constexpr Color kInk{0.93f, 0.9f, 0.82f};
constexpr Color kRowColor{0.12f, 0.09f, 0.07f}, kSoonColor{0.72f, 0.16f, 0.14f};

constexpr Look kRow = look::Framed(kRowColor, look::Bold(16, kInk, Align::Left));

// Colours the button of a row for as long as the row counts as soon by today's weekday, and gives
// it the plain colour afterwards. AddRow sets row only after Add has returned, so Created must not
// read it.
class SoonRowPulse : public Component {
 public:
  Row row;

  void Created() { _face = node().Get<Image>(); }
  void Update() {
    const bool soon = Catalog::IsRowSoon(row, Clock::Local().weekday, kSoonMinutes);
    _face->color = soon ? Pulsed(kRowColor, kSoonColor) : kRowColor;
  }

 private:
  Ref<Image> _face;
};

}  // namespace

QelEventListHud::QelEventListHud()
    : CodeWindow({.name = "Events",
                  .place = Centred(860, 520),
                  .layer = {.order = 8420, .reference = {1280, 800}, .match = 0.5f},
                  .frame = look::kWindow,
                  .behind = Behind::Dimmed,
                  .closesOnTapBeside = true}) {}

void QelEventListHud::Preload() {
  QelEventListHud& hud = Ensure();
  // Opening once makes the window get built, and closing puts it away again. If it already exists
  // by the next frame it is left alone, so a window the player has opened isn't shut.
  After(hud, 0, [&hud] {
    if (!hud.Window() && hud.Open()) hud.Close();
  });
}

void QelEventListHud::Hide() {
  if (auto* hud = Instance()) hud->Close();
}

void QelEventListHud::Build(Panel window) {
  window.AddLabel("Title", At(35, 14, 790, 32), "EVENTS", look::Bold(22, look::kGold));
  window.AddButton("Close", At(814, 10, 36, 36), "", look::kClose, [this] { Close(); });
  window.AddButton("Previous", At(320, 50, 42, 42), "", kDayBefore, [this] { ShiftDay(-1); });
  _dayLabel = window.AddLabel("Day", At(374, 54, 112, 32), "", look::Bold(18, look::kGold));
  window.AddButton("Next", At(498, 50, 42, 42), "", kDayAfter, [this] { ShiftDay(1); });
  _list = window.AddList("List", At(18, 100, 300, 402));
  _empty = window.AddParagraph("Empty", At(30, 112, 276, 48), "", look::Bold(15, kInk, Align::UpperLeft));
  const Panel detail = window.AddBox("Detail", At(330, 100, 512, 402), look::kList);
  _emblem = detail.AddImage("Emblem", Centred(114, 114), QelPack::Load<Texture>("UI/HudShortcuts/btn_event"));
  _emblem->color = kWhite.WithAlpha(0.4f);
  _detailName = detail.AddParagraph("Name", At(16, 18, 480, 56), "", look::Bold(22, look::kGold, Align::Upper));
  _detailTime = detail.AddLabel("Time", At(16, 78, 480, 28), "", look::Bold(18, kWhite, Align::Upper));
  _detailBody = detail.AddParagraph("Body", At(16, 118, 480, 260), "", look::Bold(17, kInk, Align::UpperLeft));
  Catalog::Changed.Set(*this, [this] {
    // A closed window can skip this, as Opened fills the list anyway.
    if (IsOpen()) Fill();
  });
}

void QelEventListHud::Opened() {
  _day = Clock::Local().weekday;
  Fill();
}

void QelEventListHud::ShiftDay(int delta) {
  // Adding kWeek keeps the sum from going negative: day 0 with -1 gives kWeek - 1.
  _day = (_day + delta + kWeek) % kWeek;
  Fill();
}

void QelEventListHud::Fill() {
  // ShiftDay is public and can be called before Build has made the list.
  if (!_list) return;
  _visible.clear();
  std::ranges::copy_if(Catalog::Live(), std::back_inserter(_visible),
                       [this](const Row& row) { return Catalog::OnDay(row, _day); });
  std::ranges::stable_sort(_visible, {}, [](const Row& row) { return std::pair(row.Hour, row.Minute); });
  // Being stable, this keeps the order of time within both groups: of 09:00, 14:00 and 20:00, with
  // 14:00 soon, the list becomes 14:00, 09:00, 20:00.
  std::ranges::stable_partition(_visible,
                                [this](const Row& row) { return Catalog::IsRowSoon(row, _day, kSoonMinutes); });
  _dayLabel->Set(DayName(_day));
  _empty->Set(_visible.empty() ? EmptyDay() : "");
  // The indexes have changed, so the details of the last choice are cleared and the emblem takes
  // their place.
  for (const auto& text : {_detailName, _detailTime, _detailBody}) text->Set("");
  _emblem->node().SetActive(true);
  _captions.clear();
  _list.Fill(_visible, "", [this](const Panel&, const Row&, int index) { AddRow(index); });
}

void QelEventListHud::AddRow(int index) {
  const Row& row = _visible[size_t(index)];
  const std::string caption = StartTime(row) + "   " + Catalog::TitleOf(row);
  Node& button = _list.AddButton("Row", Tall(42), caption, kRow, [this, index] { Show(index); }).node();
  button.Add<ClipRect>();
  // Pushed in the order of the rows, so that Show can find the chosen caption by its index.
  _captions.push_back(button.Below<Text>());
  if (Catalog::IsRowSoon(row, _day, kSoonMinutes)) button.Add<SoonRowPulse>().row = row;
}

void QelEventListHud::Show(int index) {
  if (index < 0 || index >= int(_visible.size())) return;
  for (size_t i = 0; i < _captions.size(); ++i) _captions[i]->color = int(i) == index ? look::kGold : kInk;
  _emblem->node().SetActive(false);
  const Row& row = _visible[size_t(index)];
  const std::string title = Catalog::TitleOf(row);
  _detailName->Set(title);
  // An event of every day is given the weekday on view, not the number it is stored with.
  _detailTime->Set(fmt::format("{}   {}", StartTime(row), DayName(row.EveryDay ? _day : row.Day)));
  _detailBody->Set(row.Desc.empty() ? title : row.Desc);
}
