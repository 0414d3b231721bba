/*
 * Lets the player put together a new character and hands the finished request to OnCreate. Show
 * readies a draft, binds the layout's elements by id, spreads them over the canvas and then
 * displays the draft. A tap changes the draft first, and the widgets are filled again from it
 * afterwards; the name alone stays in its input field until it is submitted. The layout has to be
 * measured before it is first fitted, since fitting moves its parts. LateUpdate fits it again when
 * the canvas has another size.
 */
#include "ui/screens/login/character_create_screen.h"

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/ui/canvas.h"
#include "model/texts/ui_text.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/pixel_box.h"
#include "ui/core/login_groups.h"
#include "ui/core/safe_area.h"
#include "ui/core/uif/ui_button_visual.h"
#include "ui/screens/login/chr_create_preview.h"

namespace {

using Job = CharacterDraft::Job;

constexpr std::string_view kGroup = "Group_El_CharacterCreate";  // for both nations
constexpr std::string_view kLayout = "UI/ElCharacterCreate/el_charactercreate";
// Indexed by Job, so the order has to be that of the enum.
constexpr std::string_view kJobButtons[CharacterDraft::kJobs] = {"btn_class_warrior", "btn_class_rogue",
                                                                 "btn_class_mage", "btn_class_priest"};
// In the order of the draft's stats. The layout's id for the fifth one, charisma, is "map".
constexpr std::string_view kStatIds[CharacterDraft::kStats] = {"str", "sta", "dex", "int", "map"};
constexpr int kLastSlot = 3;

// Size and colour of the layout are kept if they can be read. A size of 12 or less becomes 15, and
// a colour that is nearly transparent or nearly black gives way to parchment: 0.1 in all three
// channels adds up to 0.3, which is below 0.45.
void MakeReadable(Text& text) {
  constexpr Color kParchment{0.93f, 0.88f, 0.72f, 1};
  text.node().SetActive(true);
  text.SetEnabled(true);
  text.align = Align::UpperLeft;
  text.wrap = text.cut = text.rich = true;
  text.hit = false;
  if (text.size <= 12) text.size = 15;
  if (text.color.a < 0.4f || text.color.r + text.color.g + text.color.b < 0.45f) text.color = kParchment;
}

void ShowOn(Node& button, bool on) {
  if (const auto visual = button.Get<QelUiButtonVisual>()) visual->SetOn(on);
}

bool IsPicture(const UiRect& element) {
  const auto graphic = element.node().Get<Graphic>();
  return graphic && graphic->color.a > 0.01f && !element.node().Get<Text>();
}

// True if the edges meet within the tolerance. Boxes that overlap by more than that don't count,
// so a picture lying on top of another isn't taken for a piece of it.
bool Touch(const PixelBox& one, const PixelBox& other) {
  constexpr float kNear = 0.1f;
  return one.Overlaps(other, kNear) && !one.Overlaps(other, -kNear);
}

// The panel of each element: pictures that touch are the pieces of one, anything else is its own.
std::vector<PixelBox> PanelsOf(std::span<UiRect* const> elements) {
  std::vector<PixelBox> panels, pictures;
  for (const UiRect* element : elements) {
    panels.push_back(PixelBox::Of(*element));
    // Anything but a picture gets an empty box, which keeps the indexes of both lists the same.
    pictures.push_back(IsPicture(*element) ? panels.back() : PixelBox());
  }
  // One pass isn't enough for a chain. If B touches A and C, the first pass makes A and B into AB,
  // then B and C into ABC, but leaves A at AB; the second brings A up to ABC, and the third finds
  // nothing to do. Boxes only grow, up to the union of all, so this ends.
  for (bool grown = true; std::exchange(grown, false);)
    for (size_t i = 0; i < panels.size(); ++i)
      for (size_t k = 0; k < i; ++k) {
        // Contact is tested on the original pictures, not on the grown panels, else a panel's
        // bounding box could catch pictures that none of its pieces touches.
        if (panels[i] == panels[k] || !Touch(pictures[i], pictures[k])) continue;
        panels[i].Include(panels[k]);
        panels[k] = panels[i];
        grown = true;
      }
  return panels;
}

}  // namespace

void QelCharacterCreateScreen::Show(int nation, int slot) {
  SetSlotIndex(slot);
  // The exchange clears the mark even if the nation differs, so an interrupted draft can be taken
  // up by the very next Show or not at all.
  const bool goesOn = std::exchange(_interrupted, false) && _draft.Nation() == nation;
  // Comes before Bind, which labels the race buttons for the draft's nation.
  if (!goesOn) _draft = CharacterDraft(nation);
  if (!Bind()) return LogError("[QelUI] Character create missing for nation={}", nation);
  _group->SetIndex(-1);
  _group->SetActive(true);
  FitToScreen();
  if (_editName && !goesOn) _editName->Set("");
  ShowChoices();
  Describe(_draft.SelectedRace().description);
}

// The draft and the name field are left as they are, which is what lets an interrupted visit go on
// later.
void QelCharacterCreateScreen::Hide() {
  QelChrCreatePreview::HideIfPresent();
  if (_group) _group->SetActive(false);
}

void QelCharacterCreateScreen::Interrupt() {
  // Has to be read before Hide closes the screen. With |= a second call, on a screen that is
  // already closed, doesn't lose the mark of the first.
  _interrupted |= IsOpen();
  Hide();
}

void QelCharacterCreateScreen::SetSlotIndex(int slot) { _slotIndex = std::clamp(slot, 0, kLastSlot); }

void QelCharacterCreateScreen::LateUpdate() {
  // Cheap on most frames, as FitToScreen returns at once while the canvas keeps its size. The
  // preview is centred after it, because fitting would move the image with its column.
  if (IsOpen()) FitToScreen();
  if (_previewImage && _previewImage->node().Active()) QelSafeArea::PlaceAtScreenCenter(*_previewImage->node().rect);
}

// ---- The layout

bool QelCharacterCreateScreen::Bind() {
  const auto canvas = QelUiPanels::FindGameCanvas();
  if (!canvas) return false;
  QelUiPanels::EnsureCanvasActive(*canvas);
  if (const auto splash = QelSafeArea::Find(*canvas, "root_login")) splash->SetActive(false);
  QelUiPanels::HideAuthPanels(*canvas);
  _group =
      QelUiPanels::FindOrBuildGroup(*canvas, kGroup, kLayout, fmt::format("[QelUI] Missing Resources/{}.json", kLayout),
                                    "[QelUI] Character create parse failed: ");
  if (!_group) return false;
  // Has to run before Show calls FitToScreen, as it takes the positions it finds for those of the
  // layout.
  RememberLayout();
  BindTexts();
  BindPreviewImage();
  WireButtons();
  BindRaceSlots();
  return true;
}

void QelCharacterCreateScreen::BindTexts() {
  _editName = FindElement<InputField>(*_group, "edit_name");
  if (_editName && _editName->placeholder) _editName->placeholder->Set("Name");
  _descText = FindElement<Text>(*_group, "text_desc");
  if (_descText) MakeReadable(*_descText);
}

void QelCharacterCreateScreen::BindPreviewImage() {
  _previewImage = nullptr;
  const auto area = FindElement(*_group, "area_character");
  if (!area) return;
  if (const auto plain = area->Get<Image>()) Destroy(*plain);  // an element draws one graphic only
  _previewImage = area->Need<TexImage>();
  _previewImage->color = kWhite.WithAlpha(0);
  _previewImage->hit = false;
  area->SetIndex(-1);
}

// A button that the layout lacks is passed over, and the rest of the screen still works.
void QelCharacterCreateScreen::OnTap(std::string_view id, std::function<void()> action) {
  if (const auto button = FindElement<Button>(*_group, id)) OnClick(button->node(), *this, std::move(action));
}

void QelCharacterCreateScreen::WireButtons() {
  OnTap("btn_create", [this] { SubmitCreate(); });
  OnTap("btn_cancel", [this] {
    if (OnCancel) OnCancel();
  });
  // The ids are put together from stat and side: "btn_str_left" lowers stat 0 by one,
  // "btn_map_right" raises stat 4.
  for (const int delta : {-1, 1}) {
    const std::string_view side = delta < 0 ? "left" : "right";
    for (size_t stat = 0; stat < CharacterDraft::kStats; ++stat)
      OnTap(fmt::format("btn_{}_{}", kStatIds[stat], side), [=, this] { AdjustStat(stat, delta); });
    OnTap(fmt::format("btn_face_{}", side), [=, this] {
      if (_draft.StepFace(delta)) ShowStyle();
    });
    OnTap(fmt::format("btn_hair_{}", side), [=, this] {
      if (_draft.StepHair(delta)) ShowStyle();
    });
  }
  // The reference may outlive the loop, since RacesOf gives a view of static tables.
  for (const int nation : {1, 2})
    for (const auto& race : CharacterDraft::RacesOf(nation)) OnTap(race.button, [this, &race] { SelectRace(race); });
  for (int job = 0; job < CharacterDraft::kJobs; ++job) OnTap(kJobButtons[job], [=, this] { SelectJob(Job(job)); });
}

// The same buttons carry the races of either nation, whatever their ids say.
void QelCharacterCreateScreen::BindRaceSlots() {
  // The slots are the buttons that share a parent with this one, found by their place and not by
  // their ids. Without it the list stays empty and no slot is labelled.
  _raceSlots.clear();
  const auto first = FindElement<Button>(*_group, "btn_race_el_ba");
  if (!first || !first->node().Parent()) return;
  for (Node* child : first->node().Parent()->Children())
    if (child->Get<Button>()) _raceSlots.emplace_back(child);
  // The highest y comes first, so the first race gets the topmost button. Buttons at equal height
  // keep their order among the children.
  std::ranges::stable_sort(_raceSlots, std::greater(), [](const Ref<Node>& slot) { return slot->rect->Pos().y; });

  const auto races = CharacterDraft::RacesOf(_draft.Nation());
  for (size_t i = 0; i < _raceSlots.size(); ++i) {
    // The nations have four and three races, so of four buttons the last is hidden for the second
    // nation, and shown again for the first.
    _raceSlots[i]->SetActive(i < races.size());
    if (i >= races.size()) continue;
    _raceSlots[i]->Each<Text>([&](Text& label) { label.Set(races[i].label); });
    OnClick(*_raceSlots[i], *this, [this, &race = races[i]] { SelectRace(race); });
  }
}

void QelCharacterCreateScreen::RememberLayout() {
  // Measured once for as long as the elements live. Measuring again after a fit would take the
  // shifted positions for home and add the shift twice. If the group was built anew the old refs
  // are empty, and everything is taken afresh, including the fit.
  if (!_parts.empty() && _parts.front().rect) return;
  _parts.clear();
  _fitted = Vec2(0);
  _layoutSize = glm::max(_group->rect->Local().size, 1.f);
  std::vector<UiRect*> elements;
  for (const Node* child : _group->Children())
    if (child->rect) elements.push_back(child->rect);
  const std::vector<PixelBox> panels = PanelsOf(elements);
  const PixelBox layout = PixelBox::Of(*_group->rect);
  const Vec2 size = glm::max(layout.max - layout.min, 1.f);
  for (size_t i = 0; i < elements.size(); ++i) {
    const Rect panel{.pos = (panels[i].min - layout.min) / size, .size = (panels[i].max - panels[i].min) / size};
    // ColumnOf sees the parts added so far, so an element can follow a panel that comes before it
    // among the children, but not one that comes after.
    _parts.push_back({*elements[i], elements[i]->Pos(), panel, ColumnOf(panel)});
  }
}

// What lies in a panel goes with the smallest one that it lies in. One that is nearly as wide as the layout is only the
// ground of all.
int QelCharacterCreateScreen::ColumnOf(const Rect& panel) const {
  constexpr float kWidestPanel = 0.8f;
  constexpr float kSide = 0.28f;
  const Vec2 centre = panel.Center();
  // The centre decides at first: below 0.28 is left, above 0.72 right. A panel around 0.75 is thus
  // in the right column, and a label in it at 0.65, which would be in the middle by itself, is
  // moved to the right by the loop below.
  int column = centre.x < kSide ? 0 : centre.x > 1 - kSide ? 2 : 1;
  for (float smallest = INFINITY; const Part& part : _parts) {
    const Vec2 size = part.panel.size;
    if (size.x > kWidestPanel || size.x * size.y >= smallest || !part.panel.Contains(centre)) continue;
    smallest = size.x * size.y;
    column = part.column;
  }
  return column;
}

// All parts keep their shape. What the screen is wider or higher than the layout lies between them: the left
// column stays at the left edge, the right one goes to the right.
void QelCharacterCreateScreen::FitToScreen() {
  const auto canvas = _group->Above<Canvas>();
  const Vec2 room = canvas ? canvas->node().rect->Local().size : Vec2(0);
  // Without a canvas the room is zero and nothing is moved; the same goes for a canvas that has no
  // real size yet.
  if (room == _fitted || std::min(room.x, room.y) < 2) return;
  _fitted = room;
  const float scale = std::min(room.x / _layoutSize.x, room.y / _layoutSize.y);
  // In layout units, and zero along the axis that set the scale. A layout of 1000x500 on a canvas
  // of 1500x500 has scale 1 and 500 to spare in width.
  const Vec2 spare = room / scale - _layoutSize;
  _group->rect->PinTo(Vec2(0.5f)).SetPos(Vec2(0)).SetSize(room / scale).SetScale(Vec2(scale));
  // The group itself has grown by the spare room, so a part's anchor has already carried it some
  // of the way, and that share is taken off. With 500 to spare, a right-hand part anchored at 0
  // moves by 500, one anchored at 0.5 by 250. Vertically all parts are centred.
  for (const Part& part : _parts)
    if (part.rect) part.rect->SetPos(part.home + spare * (Vec2(float(part.column) / 2, 0.5f) - part.rect->AnchorMin()));
}

// ---- The player's choices

void QelCharacterCreateScreen::SelectRace(const CharacterDraft::Race& race) {
  _draft.SelectRace(race);
  ShowChoices();
  Describe(race.description);
}

void QelCharacterCreateScreen::SelectJob(Job job) {
  // A refused class leaves the draft untouched. An accepted one resets the stats, even if it was
  // selected already, so the numbers are shown again too.
  if (!_draft.SelectJob(job))
    return LogWarning("[QelUI] Class {} invalid for race {}", kJobButtons[job], _draft.SelectedRace().id);
  ShowChoices();
  Describe(_draft.JobDescription());
}

void QelCharacterCreateScreen::AdjustStat(size_t stat, int delta) {
  _draft.AdjustStat(stat, delta);
  ShowStats();
}

void QelCharacterCreateScreen::SubmitCreate() {
  // Without a name field the name is empty, and the draft objects to it.
  const std::string name = _editName ? Trim(_editName->Value()) : "";
  if (const std::string objection = _draft.Objection(name); !objection.empty())
    return LogWarning("[QelUI] {}", objection);
  const QelNewCharRequest request = _draft.Request(_slotIndex, name);
  LogInfo("[QelUI] Create '{}' slot={} race={} class={} face={} hair={} stats={}/{}/{}/{}/{}", request.Name,
          request.SlotIndex, request.Race, request.ClassId, request.Face, request.Hair, request.Str, request.Sta,
          request.Dex, request.Int, request.Cha);
  // The screen doesn't close itself; that is left to whoever set OnCreate.
  if (OnCreate) OnCreate(request);
}

// ---- Showing them

void QelCharacterCreateScreen::ShowChoices() {
  const auto races = CharacterDraft::RacesOf(_draft.Nation());
  // Comparing addresses works because the draft points into the same table that RacesOf returns.
  for (size_t i = 0; i < _raceSlots.size(); ++i)
    if (_raceSlots[i]) ShowOn(*_raceSlots[i], i < races.size() && &races[i] == &_draft.SelectedRace());
  for (int job = 0; job < CharacterDraft::kJobs; ++job) {
    const auto button = FindElement<Button>(*_group, kJobButtons[job]);
    if (!button) continue;
    button->interactable = _draft.Allows(Job(job));
    ShowOn(button->node(), job == _draft.SelectedJob());
  }
  ShowStats();
  RefreshPreview();
}

void QelCharacterCreateScreen::ShowStats() {
  const auto show = [&](std::string_view id, int number) {
    if (const auto text = FindElement<Text>(*_group, fmt::format("text_{}", id))) text->Set(std::to_string(number));
  };
  for (size_t stat = 0; stat < CharacterDraft::kStats; ++stat) show(kStatIds[stat], _draft.Stat(stat));
  show("bonus", _draft.Bonus());
}

void QelCharacterCreateScreen::ShowStyle() {
  auto* preview = QelChrCreatePreview::Instance();
  // Changing face or hair needs no new avatar if the right one is already there. Otherwise the
  // whole preview is set up, which applies the style as well.
  if (!preview || !preview->HasAvatar(_draft.AvatarId())) return RefreshPreview();
  preview->ApplyStyle(_draft.Face(), _draft.Hair());
}

void QelCharacterCreateScreen::Describe(const CharacterDraft::Description& description) {
  if (!_descText) return;
  _descText->node().SetActive(true);
  _descText->Set(QelText::Line(description.textId, description.fallback));
}

void QelCharacterCreateScreen::RefreshPreview() {
  // Tries once more if the image is missing. A layout without "area_character" just has no
  // preview.
  if (!_previewImage) BindPreviewImage();
  if (!_previewImage) return;
  auto& preview = QelChrCreatePreview::Ensure();
  preview.Show(*_previewImage, _draft.AvatarId());
  preview.ApplyStyle(_draft.Face(), _draft.Hair());
}
