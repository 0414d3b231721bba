/*
 * Lays an overlay over the HUD that dims everything but one control and explains that one.
 * TryBegin makes the coach unless one runs or the character has finished it; Build creates the
 * parts hidden, and Enter picks the text and the target of a step. LateUpdate measures the target
 * anew each frame and puts four dims, a ring or frame and a bubble round it. The Notify calls move
 * it on through Complete, which counts only what the current step asks for. Finish records the end
 * in the preferences and destroys the overlay.
 */
#include "ui/screens/hotkeys/skill_coach.h"

#include "engine/base/clock.h"
#include "engine/platform/prefs.h"
#include "ui/screens/hotkeys/hud_art.h"

namespace {

struct Lesson {
  std::string_view target, text;
};
// In the order of Step, whose value is the index; target is the name of a node looked up under the
// controls.
constexpr Lesson kLessons[] = {
    {"EditControls", "Skill barını düzenlemek için EDIT'e bas."},
    {"Add", "Add ile yeni bir skill slotu ekle."},
    {"Slider", "Bir yuvaya dokun. Kaydırıcıyla büyüt veya küçült."},
    {"Save", "Save ile bu yerleşimi kaydet."},
    {"close", "close ile düzenlemeyi kapat."},
};

// Until this has passed LateUpdate does nothing, and as the parts start hidden, nothing is dimmed
// or blocked yet.
constexpr double kDelaySec = 0.6;
constexpr int kAboveCanvas = 200, kLowestOrder = 900;
constexpr float kHolePad = 10, kSmallestTarget = 4, kRingPad = 18, kBubbleGap = 16, kScreenMargin = 8;
constexpr float kWidestRound = 1.2f;  // beyond this a control is no round button
constexpr Color kDimColor{0, 0, 0, 0.62f}, kRingColor{1, 0.86f, 0.4f};
constexpr Look kBubble = look::Framed({0.1f, 0.08f, 0.05f, 0.96f});
constexpr Look kBody{.text = {1, 0.94f, 0.78f}, .size = 16, .style = FontStyle::Bold, .align = Align::UpperLeft};
constexpr Look kSkip = look::Framed({0.45f, 0.34f, 0.14f}, {.text = {1, 0.92f, 0.6f}, .style = FontStyle::Bold});

Image& AddHidden(Node& overlay, std::string_view name, std::shared_ptr<Sprite> sprite, Color color) {
  auto& image = Node::Create(name, &overlay).Add<Image>();
  image.sprite = std::move(sprite);
  image.color = color;
  image.node().SetActive(false);
  return image;
}

void Cover(UiRect& panel, Vec2 min, Vec2 max) {
  // A hole that reaches past the edge of the screen would give a negative size here, which becomes
  // 0.
  panel.SetPos((min + max) / 2.f).SetSize(glm::max(max - min, Vec2(0)));
  panel.node().SetActive(true);
}

}  // namespace

std::string QelSkillCoach::PrefsKey(std::string_view character) {
  return fmt::format("QelSkillCoach_{}", character.empty() ? "default" : character);
}

void QelSkillCoach::TryBegin(Node& canvas, Node& controls, std::string_view character) {
  if (Instance() || Prefs::Int(PrefsKey(character)) == 1) return;
  auto& coach = Ensure(&Node::Create("SkillCoach", &canvas));
  coach._controls = controls;
  coach._prefsKey = PrefsKey(character);
  coach._readyAt = Clock::Real() + kDelaySec;
  const auto around = canvas.Above<Canvas>();
  coach.Build(std::max(around ? around->order + kAboveCanvas : 0, kLowestOrder));
  coach.Enter(Step::Edit);
}

void QelSkillCoach::Build(int order) {
  Stretched().Put(*node().rect);
  auto& canvas = node().Add<Canvas>();
  canvas.ownOrder = true;
  canvas.order = order;
  const auto dim = [this](std::string_view name) {
    return AddHidden(node(), name, QelHudArt::White(), kDimColor).node().rect;
  };
  _dimTop = dim("DimTop");
  _dimBottom = dim("DimBottom");
  _dimLeft = dim("DimLeft");
  _dimRight = dim("DimRight");
  Image& ring = AddHidden(node(), "Ring", QelHudArt::Frame(), kRingColor);
  ring.keepAspect = true;
  Image& corners = AddHidden(node(), "Corners", QelHudArt::Surround(), kDimColor);
  // Both lie over the target, so its touches must go through them; the dims are what stops touches
  // elsewhere.
  ring.hit = corners.hit = false;
  _ring = ring.node().rect;
  _corners = corners.node().rect;
  const Panel frame = Panel(node(), *this).AddBox("Frame", Centred(0, 0), look::kChosen);
  frame.node().Get<Image>()->hit = false;
  frame.node().SetActive(false);
  _frame = frame.node().rect;
  BuildBubble();
}

void QelSkillCoach::BuildBubble() {
  const Panel bubble = Panel(node(), *this).AddBox("Bubble", Centred(280, 108), kBubble);
  _body = bubble.AddParagraph("Text", Stretched(14, 10, 14, 36), "", kBody);
  _body->cut = false;
  bubble.AddButton("Skip", Pinned({1, 0}, {-8, 8}, 72, 26), "Geç", kSkip, [this] { Finish(); });
  bubble.node().SetActive(false);
  _bubble = bubble.node().rect;
}

// ---- Steps

void QelSkillCoach::Enter(Step step) {
  const Lesson& lesson = kLessons[size_t(step)];
  const auto target = _controls ? _controls->Find(lesson.target) : nullptr;
  _step = step;
  // Without a target the hole is empty: all is dimmed, and the bubble still offers the way out.
  _target = target ? target->rect : nullptr;
  _body->Set(lesson.text);
  for (const auto& dim : {_dimTop, _dimBottom, _dimLeft, _dimRight})
    dim->node().Get<Image>()->hit = step != Step::Scale;  // in which the player also touches a slot
}

void QelSkillCoach::Advance() { _step == Step::Close ? Finish() : Enter(Step(int(_step) + 1)); }

void QelSkillCoach::Complete(Step step) {
  if (auto* coach = Instance(); coach && coach->_step == step) coach->Advance();
}

// Closing the editor at the Close step finishes the coach; at an earlier one it goes back to the
// first lesson.
void QelSkillCoach::NotifyEdit(bool on) {
  if (on) return Complete(Step::Edit);
  Complete(Step::Close);
  if (auto* coach = Instance()) coach->Enter(Step::Edit);  // the editor was closed too early
}

void QelSkillCoach::Finish() {
  // Skip ends here too, so a character who skips isn't led again.
  Prefs::SetInt(_prefsKey, 1);
  Prefs::Save();
  Destroy(node());
}

// ---- The overlay

void QelSkillCoach::LateUpdate() {
  if (Clock::Real() < _readyAt) return;
  const Rect hole = Hole();
  PlaceDims(hole);
  PlaceRing(hole);
  PlaceBubble(hole);
}

// Empty, in the middle, when the control isn't shown.
Rect QelSkillCoach::Hole() const {
  const Rect none{Vec2(0), Vec2(0)};
  if (!_target || !_target->node().Active()) return none;
  // The box round all corners also holds for a turned or scaled control. One that measures 60 x 60
  // here gives a hole of 80 x 80.
  Vec2 min(INFINITY), max(-INFINITY);
  for (Vec2 corner : _target->Corners()) {
    min = glm::min(min, node().rect->ToLocal(corner));
    max = glm::max(max, node().rect->ToLocal(corner));
  }
  if (max.x - min.x < kSmallestTarget || max.y - min.y < kSmallestTarget) return none;
  return {min - kHolePad, max - min + 2 * kHolePad};
}

void QelSkillCoach::PlaceDims(const Rect& hole) {
  // Top and bottom take the full width, left and right only the height of the hole, so that no
  // dims overlap and darken twice. With an empty hole, top and bottom meet in the middle and the
  // sides have no height.
  const Rect full = node().rect->Local();
  Cover(*_dimTop, {full.pos.x, hole.Max().y}, full.Max());
  Cover(*_dimBottom, full.pos, {full.Max().x, hole.pos.y});
  Cover(*_dimLeft, {full.pos.x, hole.pos.y}, {hole.pos.x, hole.Max().y});
  Cover(*_dimRight, {hole.Max().x, hole.pos.y}, {full.Max().x, hole.Max().y});
}

// A ring would cut through the neighbours of a wide control, which gets a frame.
void QelSkillCoach::PlaceRing(const Rect& hole) {
  // 80 x 80 is round, as 80 < 96, and gets a ring of 98; 120 x 80 gets the frame. The corners dim
  // what a round button leaves of its square hole.
  const bool round = hole.size.x > 0 && hole.size.x < hole.size.y * kWidestRound;
  _ring->SetPos(hole.Center()).SetSize(Vec2(std::max(hole.size.x, hole.size.y) + kRingPad));
  _corners->SetPos(hole.Center()).SetSize(hole.size);
  _frame->SetPos(hole.Center()).SetSize(hole.size);
  for (const auto& part : {_ring, _corners}) part->node().SetActive(round);
  _frame->node().SetActive(hole.size.x > 0 && !round);
}

// Beside the hole, towards the middle of the screen.
void QelSkillCoach::PlaceBubble(const Rect& hole) {
  const Rect full = node().rect->Local();
  const Vec2 min = full.pos + kScreenMargin, max = full.Max() - kScreenMargin, size = _bubble->Size();
  const bool onLeft = hole.Center().x > 0;
  // This is the edge next to the hole, which the pivot below makes the bubble's right or left one.
  // For a hole that starts at 300, a bubble 280 wide covers 4 to 284.
  const float x =
      onLeft ? std::max(hole.pos.x - kBubbleGap, min.x + size.x) : std::min(hole.Max().x + kBubbleGap, max.x - size.x);
  const float y = std::max(std::min(hole.Center().y, max.y - size.y / 2), min.y + size.y / 2);
  _bubble->SetPivot({onLeft ? 1 : 0, 0.5f}).SetPos({x, y});
  _bubble->node().SetActive(true);
}
