/*
 * Lets the player pick one of the characters that the server offers, and sends the pick. A list
 * arrives in OnList, which either sends the saved id at once or opens the window; there
 * SelectFamily fills the jobs, SelectJob picks one and Confirm sends it. The window stays open
 * until OnResult hears that the server accepted, and only then are the id saved and the player's
 * class changed. The offers live in the shared ingress state, while _choice tracks the request
 * under way and _unanswered tells CatchUp whether a list still waits.
 */
#include "ui/screens/events/mad_event_screen.h"

#include "engine/base/text.h"
#include "engine/platform/prefs.h"
#include "model/chat/msg_bus.h"
#include "model/skills/skill_class_gate.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/records/mad_class_tables.h"
#include "net/session/net_session.h"
#include "ui/screens/inventory/inventory_portrait.h"

namespace {

using JobFamily = QelSkillClassGate::JobFamily;

constexpr int SortOrder = 860;
constexpr std::string_view AutoKey = "qel.madclass.auto", IdKey = "qel.madclass.id";
constexpr std::string_view kFailed = "Mad Class selection failed.";
constexpr uint8_t kAccepted = 1, kNotFound = 2;
constexpr Vec3 kStage{4200, 0, 3600};

constexpr int kFamilies = 4;
constexpr JobFamily Families[kFamilies] = {JobFamily::Warrior, JobFamily::Rogue, JobFamily::Mage, JobFamily::Priest};
constexpr std::string_view FamilyNames[kFamilies] = {"Warrior", "Rogue", "Mage", "Priest"};

constexpr Color kChosenColor{0.45f, 0.36f, 0.16f}, kButtonColor{0.20f, 0.18f, 0.15f}, kJobColor{0.18f, 0.16f, 0.14f};
constexpr Look kHeading{.text = kWhite, .size = 15, .style = FontStyle::Bold};
constexpr Look kChoice = look::Framed(kButtonColor, kHeading);

JobFamily FamilyOf(const QelMadClassChoice& choice) { return QelSkillClassGate::GetJobFamily(choice.ClassId); }

// The pointer leads into the shared list, so use it at once and don't keep it. Null means that the
// id is not on offer now, as a saved one may well be.
const QelMadClassChoice* Offered(uint32_t id) {
  const auto& choices = QelIngressState::Current().MadClass;
  const auto found = std::ranges::find(choices, id, &QelMadClassChoice::Id);
  return found == choices.end() ? nullptr : &*found;
}

// Characters of an unknown family don't count here. If there are no others, the result is 0, and
// SelectFamily lists them there anyway.
int FirstFamilyWithChoices() {
  for (int family = 0; family < kFamilies; ++family)
    if (std::ranges::count(QelIngressState::Current().MadClass, Families[family], FamilyOf) > 0) return family;
  return 0;
}

// An index that fits no face, such as 0 with an empty list, leaves none marked.
void PaintChosen(const std::vector<Ref<Image>>& faces, int chosen, Color other) {
  for (size_t i = 0; i < faces.size(); ++i) faces[i]->color = int(i) == chosen ? kChosenColor : other;
}

// A race of 0 means that the choice names none, so the player keeps the present one. Changed comes
// last, so that listeners see both new values.
void Become(const QelMadClassChoice& choice) {
  QelPlayerState& player = QelPlayerState::Current();
  player.ClassId = choice.ClassId;
  if (choice.Race != 0) player.Race = choice.Race;
  player.Changed();
}

}  // namespace

QelMadEventScreen::QelMadEventScreen()
    : CodeWindow({.name = "MadEventWindow",
                  .place = Centred(640, 560),
                  .layer = {.order = SortOrder, .reference = {1280, 720}},  // or its texts would be too small to read
                  .behind = Behind::Dimmed}) {}

void QelMadEventScreen::Created() {
  QelIngressState& state = QelIngressState::Current();
  _auto = Prefs::Int(AutoKey) != 0;
  // A list may have come before this screen existed, and then OnList was not called for it. It is
  // only noted here; CatchUp acts on it.
  _unanswered = !state.MadClass.empty() && !state.MadClassGearLocked;
  state.MadClassListArrived.Set(*this, &QelMadEventScreen::OnList);
  state.MadClassSelectResult.Set(*this, &QelMadEventScreen::OnResult);
  state.MadClassCleared.Set(*this, &QelMadEventScreen::OnCleared);
}

void QelMadEventScreen::Destroyed() {
  // The portrait was created detached, so its node is destroyed here explicitly.
  if (_portrait) Destroy(_portrait->node());
}

// ---- The server

void QelMadEventScreen::CatchUp() {
  if (_unanswered) OnList();
}

void QelMadEventScreen::OnList() {
  _unanswered = true;
  const uint32_t saved = Parse<uint32_t>(Prefs::Text(IdKey)).value_or(0);
  // The saved choice is repeated only if four things hold: the player died, the option is on, an
  // id was saved and that id is in the present list.
  const bool again = QelIngressState::Current().MadClassDead && _auto && saved != 0 && Offered(saved);
  // Send also returns false when there is no game client, and then the window opens as if nothing
  // had been saved.
  if (!again || !Send(saved)) Show();
}

bool QelMadEventScreen::Send(uint32_t id) {
  QelGameClient* game = GameClient(Gate::Gameplay);
  if (!game) {
    QelMsgBus::System(std::string(kFailed));
    return false;
  }
  // Begin comes before the sending, so that Confirm already finds the request busy and OnResult
  // can tell that its answer is awaited.
  _choice.Begin();
  game->SendMadClassSelect(id);
  _unanswered = false;
  return true;
}

void QelMadEventScreen::OnResult(uint8_t result) {
  const QelIngressState& state = QelIngressState::Current();
  // Closed drops the request, so an answer that comes after the player closed the window is not
  // awaited. It must be taken before the result is examined, or a failure would leave Confirm
  // blocked.
  const bool awaited = _choice.TakeUnlessDropped();
  if (result != kAccepted) {
    QelMsgBus::System(std::string(result == kNotFound ? "Mad Class character was not found." : kFailed));
    // This is for a saved choice that was sent without the window: if it fails, the player gets to
    // choose by hand. A window that the player closed meanwhile stays closed.
    if (awaited && !IsOpen() && !state.MadClass.empty()) Show();
    return;
  }
  // The id is stored even when the automatic choice is off, so turning that on later can use it.
  if (state.MadClassPendingId != 0) Prefs::SetText(IdKey, std::to_string(state.MadClassPendingId));
  Prefs::Save();
  if (const QelMadClassChoice* choice = Offered(state.MadClassPendingId)) Become(*choice);
  Hide();
}

void QelMadEventScreen::OnCleared() {
  _unanswered = false;
  Hide();
}

// ---- The window

void QelMadEventScreen::Build(Panel window) {
  window.AddLabel("Title", At(40, 8, 560, 32), "Mad Event",
                  {.text = {0.93f, 0.90f, 0.82f}, .size = 20, .style = FontStyle::Bold});
  window.AddButton("Close", At(592, 8, 32, 32), "", look::kClose, [this] { Hide(); });
  window.AddLabel("ClassList", At(16, 46, 608, 24), "Class List", kHeading);
  for (int i = 0; i < kFamilies; ++i) {
    const Place place = At(24 + 150 * float(i), 76, 140, 36);
    Button& button = window.AddButton(FamilyNames[i], place, FamilyNames[i], kChoice, [this, i] { SelectFamily(i); });
    _classImages.push_back(button.node().Get<Image>());
  }
  window.AddLabel("JobList", At(16, 124, 250, 24), "Job List", kHeading);
  window.AddLabel("CharacterPreview", At(280, 124, 344, 24), "Character Preview", kHeading);
  _jobContent = window.AddList("Jobs", At(16, 152, 250, 280), 6, 8);
  _preview = window.AddBox("Preview", At(280, 152, 344, 280), look::kList).AddImage("Raw", Stretched(8, 8, 8, 8));
  BuildFooter(window);
}

void QelMadEventScreen::BuildFooter(const Panel& window) {
  window.AddParagraph("Hint", At(16, 438, 608, 44),
                      "Please Select the Character or Press OK to teleport back to the re-spawn",
                      {.text = {0.95f, 0.90f, 0.45f}, .size = 13, .align = Align::Left});
  _check = window.AddCheckbox("AutoSelect", At(16, 488, 28, 28), [this](bool) { ToggleAuto(); });
  // Set silently, because ToggleAuto flips the flag and would turn a stored "on" into "off".
  _check->SetSilently(_auto);
  window.AddLabel("AutoCaption", At(52, 488, 340, 28), "Always Auto Select When I Died",
                  {.text = {0.95f, 0.86f, 0.35f}, .align = Align::Left});
  window.AddButton("Confirm", At(430, 484, 190, 36), "Confirm", look::kMainButton, [this] { Confirm(); });
}

void QelMadEventScreen::Opened() {
  // The window can open by itself when a list arrives, while the player is tapping at something
  // else.
  IgnoreFirstTaps(Window().node());
  SelectFamily(FirstFamilyWithChoices());
}

void QelMadEventScreen::Closed() {
  _choice.Drop();
  if (_portrait) _portrait->Hide();
}

// Characters of no known family stand under each.
void QelMadEventScreen::SelectFamily(int index) {
  // There is no list to fill until Build has run.
  if (!_jobContent) return;
  const JobFamily family = Families[std::clamp(index, 0, kFamilies - 1)];
  PaintChosen(_classImages, index, kButtonColor);
  _jobs.clear();
  _jobImages.clear();
  // The choices are copied into _jobs, so the row numbers and the pointer from Chosen don't depend
  // on later changes to the shared list. That pointer lasts until the next SelectFamily.
  for (const QelMadClassChoice& choice : QelIngressState::Current().MadClass)
    if (FamilyOf(choice) == family || FamilyOf(choice) == JobFamily::Unknown) _jobs.push_back(choice);
  _jobContent.Fill(_jobs, "", [this](const Panel& list, const QelMadClassChoice& choice, int i) {
    const std::string caption = choice.Name.empty() ? "Job" : choice.Name;
    Button& button = list.AddButton(caption, Tall(36), caption, kChoice, [this, i] { SelectJob(i); });
    _jobImages.push_back(button.node().Get<Image>());
  });
  // If the family is empty, index 0 fits no job, and RefreshPreview then clears the picture left
  // by the family before.
  SelectJob(0);
}

void QelMadEventScreen::SelectJob(int index) {
  _job = index;
  PaintChosen(_jobImages, _job, kJobColor);
  RefreshPreview();
}

const QelMadClassChoice* QelMadEventScreen::Chosen() const {
  return _job >= 0 && _job < std::ssize(_jobs) ? &_jobs[size_t(_job)] : nullptr;
}

void QelMadEventScreen::RefreshPreview() {
  if (!_preview) return;
  const QelMadClassChoice* choice = Chosen();
  _preview->SetEnabled(choice != nullptr);
  if (!choice) {
    if (_portrait) _portrait->Hide();
    return;
  }
  const uint8_t race = choice->Race != 0 ? choice->Race : QelPlayerState::Current().Race;
  const auto worn = QelMadClassTables::FillPreview(choice->Id, choice->Items);
  // Made at the first preview and then reused; closing the window only hides it.
  if (!_portrait) _portrait = QelInventoryPortrait::CreateDetached("MadClassPreview", kStage);
  _portrait->ShowLook(*_preview, race, choice->ClassId, worn.Equipped, worn.Cospre);
}

void QelMadEventScreen::Confirm() {
  // A second press while the answer is awaited would send the choice twice.
  if (_choice.Busy()) return;
  if (const QelMadClassChoice* choice = Chosen())
    Send(choice->Id);
  else
    QelMsgBus::System("Select a character.");
}

void QelMadEventScreen::ToggleAuto() {
  _auto = !_auto;
  // The flag leads and the box follows, so a call from elsewhere keeps both in step.
  if (_check) _check->SetSilently(_auto);
  Prefs::SetInt(AutoKey, _auto);
  Prefs::Save();
}
