/*
 * Plays two covers closing and opening again, with frames of success or failure between, on one of
 * two kinds of layout. BindAnvil and BindGroup each find their own parts, empty those of the other
 * kind and set _anvilSkin, by which CoUpgradeAnim picks its coroutine. The moves turn a progress
 * from 0 to 1 into offsets from each cover's home, timed by the real clock. HideAllFx gives the
 * state of rest and runs before and after each animation.
 */
#include "ui/screens/craft/anvil_animation.h"

#include "boot/pack.h"
#include "engine/base/clock.h"
#include "engine/ui/canvas.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/optional_element.h"

namespace {

constexpr float kGroupCoverTravel = 40, kAnvilCoverTravel = 78;
constexpr float kAnvilCoverSeconds = 0.38f;
constexpr double kBarStepSeconds = 0.055, kPlainEffectSeconds = 1.15;
constexpr int kLoadFrames = 32, kVerdictFrames = 20, kBarFrames = 10;

std::vector<Ref<Node>> FindFrames(Node& root, std::string_view prefix, int count) {
  std::vector<Ref<Node>> frames;
  // Missing numbers are skipped, so the list may be shorter than count, or empty.
  for (int i = 0; i < count; ++i)
    if (auto frame = FindElement(root, fmt::format("{}{}", prefix, i))) frames.push_back(frame);
  return frames;
}

// A frame with the preferred ending is taken before the plain one.
std::vector<std::shared_ptr<Sprite>> LoadAnvilBarFrames(std::string_view prefix, const char* preferred = nullptr) {
  std::vector<std::shared_ptr<Sprite>> frames;
  for (int i = 0; i < kBarFrames; ++i) {
    // Frame 3 of "item_failbar" ends in item_failbar0003, and with the ending "_us"
    // item_failbar0003_us is tried first. The choice is made frame by frame, so one bar may mix
    // both kinds.
    const std::string path = fmt::format("UI/QelmExport/MagicAnvilNpc/art/{}{:04}", prefix, i);
    auto frame = preferred ? QelPack::Load<Sprite>(path + preferred) : nullptr;
    if (!frame) frame = QelPack::Load<Sprite>(path);
    if (frame) frames.push_back(frame);
  }
  return frames;
}

// The first letter of its name doesn't survive every export.
Ref<Node> FindUpperCover(const Node& root, const Ref<Node>& lower) {
  for (std::string_view name : {"Üst", "Ust"})
    if (const auto cover = root.Find(name); cover && cover->rect) return cover;
  // When neither name is found, the lower cover's siblings are searched by the last two letters,
  // which don't depend on how the first one came out.
  if (!lower || !lower->Parent()) return nullptr;
  for (Node* sibling : lower->Parent()->Children())
    if (sibling != lower.get() && std::string_view(sibling->Name()).ends_with("st")) return sibling;
  return nullptr;
}

// The cap at exactly 1 makes the loops draw the final position before they end. With 0.55 seconds
// for the move, a frame of 0.055 adds 0.1, and a frame longer than the whole move goes straight to
// the end.
float Advanced(float progress, float seconds) { return std::min(progress + float(Clock::RealDelta()) / seconds, 1.f); }
float Squared(float value) { return value * value; }

}  // namespace

AnvilAnimation::Cover::Cover(Ref<Node> element) : rect(element ? element->rect : nullptr) {
  // Lift counts from this place and not from the present one, so repeated lifts don't add up.
  // Binding therefore has to happen while the cover is at rest.
  if (rect) home = rect->Pos();
}

void AnvilAnimation::Cover::Lift(float units) const {
  if (rect) rect->SetPos(home + Vec2(0, units));
}

void AnvilAnimation::BindAnvil(Node& root) {
  _anvilSkin = true;
  _group = {};
  const auto lower = root.Find("alt");
  _anvil = {.effect = root.Find("Effect"),
            .success = root.Find("Gecti"),
            .fail = root.Find("Yandi"),
            .upper = Cover(FindUpperCover(root, lower)),
            .lower = Cover(lower)};
  // The sprites don't depend on the root, so a later binding reuses them; only an empty list is
  // loaded again.
  if (_successBar.empty()) _successBar = LoadAnvilBarFrames("item_loadbar");
  if (_failBar.empty()) _failBar = LoadAnvilBarFrames("item_failbar", "_us");
  HideAllFx();
}

void AnvilAnimation::BindGroup(Node& root) {
  _anvilSkin = false;
  _anvil = {};
  _group = {.single = Cover(FindElement(root, "img_cover")),
            .upper = Cover(FindElement(root, "img_cover_01")),
            .lower = Cover(FindElement(root, "img_cover_02")),
            .load = FindFrames(root, "group_img_load_", kLoadFrames),
            .success = FindFrames(root, "img_s_load_", kVerdictFrames),
            .fail = FindFrames(root, "img_f_load_", kVerdictFrames)};
  HideAllFx();
}

void AnvilAnimation::SetCoverVisible(bool visible) {
  for (const Cover* cover : {&_group.single, &_group.upper, &_group.lower}) {
    cover->Lift(0);
    if (cover->rect) cover->rect->node().SetActive(visible);
  }
}

void AnvilAnimation::HideAllFx() {
  for (const auto& effect : {_anvil.success, _anvil.fail, _anvil.effect}) SetActive(effect, false);
  // The two kinds count in opposite ways: anvil covers are shut at home, with share 0, while group
  // covers are open at home and are hidden at rest.
  OpenAnvilCovers(0);
  SetCoverVisible(false);
  for (const Frames* frames : {&_group.load, &_group.success, &_group.fail})
    for (const auto& frame : *frames) SetActive(frame, false);
}

Step AnvilAnimation::CoUpgradeAnim(bool success) {
  HideAllFx();
  if (_anvilSkin)
    co_await CoAnvilFx(success);
  else
    co_await CoGroupFx(success);
  HideAllFx();
}

// ---- On a group

void AnvilAnimation::ShutGroupCovers(float share, float opacity) {
  // At share 1 the upper cover is 40 units below its home and the lower one 40 above. A layout
  // with a single cover and no upper one fades that cover instead.
  _group.upper.Lift(-share * kGroupCoverTravel);
  _group.lower.Lift(share * kGroupCoverTravel);
  if (_group.single.rect && !_group.upper.rect) _group.single.rect->node().Need<CanvasGroup>().alpha = opacity;
}

Step AnvilAnimation::CoMoveGroupCovers(bool close) {
  constexpr float kFaintest = 0.2f;
  for (float progress = 0; progress < 1;) {
    progress = Advanced(progress, CoverDuration);
    // Closing starts slowly and speeds up: halfway the share is 0.25, and a single cover's opacity
    // is 0.2 + 0.8 * 0.25 = 0.4. Opening runs from share 1 down to 0, quickly at first, and fades
    // the single cover out wholly.
    const float share = Squared(close ? progress : 1 - progress);
    ShutGroupCovers(share, close ? std::lerp(kFaintest, 1.f, share) : share);
    co_await NextFrame();
  }
}

Step AnvilAnimation::CoGroupFx(bool success) {
  SetCoverVisible(true);
  co_await CoMoveGroupCovers(true);
  // A copy, so that binding another root during one of the waits doesn't pull the list from under
  // the loop.
  Frames frames = success ? _group.success : _group.fail;
  // Without frames for the verdict the loading frames play; without those too, the covers only
  // close and open.
  if (frames.empty()) frames = _group.load;
  for (const auto& frame : frames) {
    SetActive(frame, true);
    co_await RealSeconds(FlipFlopDelay);
    SetActive(frame, false);
  }
  co_await CoMoveGroupCovers(false);
}

// ---- On an exported layout

void AnvilAnimation::OpenAnvilCovers(float share) {
  _anvil.upper.Lift(share * kAnvilCoverTravel);
  _anvil.lower.Lift(-share * kAnvilCoverTravel);
}

Step AnvilAnimation::CoMoveAnvilCovers(bool close) {
  for (float progress = 0; progress < 1;) {
    progress = Advanced(progress, kAnvilCoverSeconds);
    // The share is how far the covers stand open. Closing takes it from 1 to 0 and opening from 0
    // to 1, and both pass 0.75 at half time.
    OpenAnvilCovers(1 - Squared(close ? progress : 1 - progress));
    co_await NextFrame();
  }
}

// The frames run to the last one and back.
Step AnvilAnimation::CoPlayAnvilBar(bool success) {
  const Ref<Node> effect = success ? _anvil.success : _anvil.fail;
  if (!effect) co_return;
  effect->SetActive(true);
  const auto frames = success ? _successBar : _failBar;
  const auto image = effect->Get<Image>();
  // With no image or no frames the effect just stands for this time, and the loop below doesn't
  // run: without frames last is -1, so step 0 is already past the end.
  if (!image || frames.empty()) co_await RealSeconds(kPlainEffectSeconds);
  const int last = int(frames.size()) - 1;
  for (int step = 0; image && step <= 2 * last; ++step) {
    // With 10 frames last is 9 and step goes from 0 to 18: step 9 shows frame 9, step 12 shows 9 -
    // 3 = 6, and step 18 shows frame 0 again.
    image->sprite = frames[size_t(last - std::abs(last - step))];
    co_await RealSeconds(kBarStepSeconds);
  }
}

Step AnvilAnimation::CoAnvilFx(bool success) {
  SetActive(_anvil.effect, true);
  co_await CoMoveAnvilCovers(true);
  // The verdict's node stays active after its bar, so it is still there while the covers open;
  // HideAllFx switches it off at the end.
  co_await CoPlayAnvilBar(success);
  co_await CoMoveAnvilCovers(false);
}
