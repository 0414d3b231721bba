/*
 * Keeps the place and scale of each movable control in the preferences, and checks them before
 * they are applied again. Loading, remembering defaults and putting them back all find their
 * controls by the same walk over the move handles, and all use LayoutKey as the name. Positions
 * are those of UiRect::Pos, relative to the parent, while the tests for being on screen go through
 * the canvas root. FanAnchored and KeepInsideCanvas only work out or correct positions and save
 * nothing.
 */
#include "ui/screens/hotkeys/controls_layout.h"

#include "engine/base/text.h"
#include "engine/platform/prefs.h"
#include "engine/ui/canvas.h"

namespace {

constexpr float kScreenMargin = 42;
constexpr float kSmallestSaneScale = 0.1f, kLargestSaneScale = 10;

std::string PrefsKey(std::string_view layoutKey, std::string_view value) {
  return fmt::format("QelCtrl_{}_{}", layoutKey, value);
}

// The walk doesn't go below a handle, so one nested in another isn't found.
void CollectMoveHandles(Node& element, std::vector<Node*>& into) {
  if (ControlsLayout::IsMoveHandle(element)) return into.push_back(&element);
  for (Node* child : element.Children()) CollectMoveHandles(*child, into);
}

std::vector<UiRect*> Controls(Node& root) {
  std::vector<UiRect*> controls;
  for (Node* handle : ControlsLayout::MoveHandles(root))
    if (handle->Parent() && handle->Parent()->rect) controls.push_back(handle->Parent()->rect);
  return controls;
}

// Earlier versions began with the skills in a bunch, and saved that as if the player had chosen it.
bool IsLegacySkillBunch(std::string_view layoutKey, Vec2 pos) {
  static constexpr Vec2 kLegacySkillPos[] = {{-141.2f, 12.2f}, {-145.2f, 73.3f}, {-103.3f, 123.4f}, {-39.1f, 126.7f}};
  constexpr std::string_view kSkill = "_Skill";
  constexpr float kNear = 3;
  const size_t last = layoutKey.rfind('_');
  if (last == layoutKey.npos || !layoutKey.substr(last).starts_with(kSkill)) return false;
  // "Slot2_Skill1" gives slot 1, whose old place is (-145.2, 73.3). A saved (-144, 74) lies about
  // 1.4 away, within the 3 allowed, and is ignored.
  const auto slot = Parse<int>(layoutKey.substr(last + kSkill.size()));
  return slot && *slot >= 0 && *slot < std::ssize(kLegacySkillPos) &&
         glm::distance(pos, kLegacySkillPos[*slot]) < kNear;
}

// Negative scales pass, so a mirrored control stays mirrored. Zero and NaN fail the comparisons.
bool IsSaneScale(float scale) { return std::abs(scale) >= kSmallestSaneScale && std::abs(scale) <= kLargestSaneScale; }

Vec2 CentreOnScreen(const UiRect& rect) { return rect.ToScreen(rect.Local().Center()); }

const UiRect* ScreenOf(const UiRect& control) {
  auto canvas = control.node().Above<Canvas>();
  return canvas ? canvas->Root()->node().rect : nullptr;
}

}  // namespace

bool ControlsLayout::IsMoveHandle(const Node& element) {
  constexpr std::string_view kName = "MOVEANDSCALE";
  // Only the beginning has to match, in any case, so a name with something appended, like
  // "MoveAndScale2", counts too.
  return EqualFold(std::string_view(element.Name()).substr(0, kName.size()), kName);
}

std::vector<Node*> ControlsLayout::MoveHandles(Node& root) {
  std::vector<Node*> handles;
  CollectMoveHandles(root, handles);
  return handles;
}

// "Skill1" under "Slot2" becomes "Slot2_Skill1", since pages repeat the names of their slots and
// would otherwise share one place. Renaming a node or such a parent loses what the player has
// saved.
std::string ControlsLayout::LayoutKey(const Node& control) {
  const Node* parent = control.Parent();
  if (!parent || !(parent->Name().starts_with("Slot") || parent->Named("SkillBarsEk"))) return control.Name();
  return parent->Name() + "_" + control.Name();
}

void ControlsLayout::SavePlace(const UiRect& control) {
  const std::string key = LayoutKey(control.node());
  Prefs::SetFloat(PrefsKey(key, "x"), control.Pos().x);
  Prefs::SetFloat(PrefsKey(key, "y"), control.Pos().y);
  Prefs::Save();
}

// What has no room on this screen stands in its default place, and keeps its own for the screen that has.
void ControlsLayout::SaveScale(const UiRect& control) {
  const std::string key = LayoutKey(control.node());
  Prefs::SetFloat(PrefsKey(key, "sx"), control.Scale().x);
  Prefs::SetFloat(PrefsKey(key, "sy"), control.Scale().y);
  // Load ignores everything saved for a control without an "x", so a scale alone would never come
  // back. Where a place exists it isn't overwritten.
  Prefs::Has(PrefsKey(key, "x")) ? Prefs::Save() : SavePlace(control);
}

void ControlsLayout::Load(UiRect& control) {
  const std::string key = LayoutKey(control.node());
  if (!Prefs::Has(PrefsKey(key, "x"))) return;
  const Vec2 before = control.Pos();
  const Vec2 pos(Prefs::Float(PrefsKey(key, "x"), before.x), Prefs::Float(PrefsKey(key, "y"), before.y));
  if (IsLegacySkillBunch(key, pos) || !std::isfinite(pos.x) || !std::isfinite(pos.y)) return;
  const float scaleX = Prefs::Float(PrefsKey(key, "sx"), control.Scale().x);
  const float scaleY = Prefs::Float(PrefsKey(key, "sy"), scaleX);
  // The scale is set before the place is tested, because it can shift the centre that the test
  // looks at. It stays even if the place is refused.
  if (IsSaneScale(scaleX) && IsSaneScale(scaleY)) control.SetScale({scaleX, scaleY});
  control.SetPos(pos);
  if (const UiRect* screen = ScreenOf(control); screen && !screen->Contains(CentreOnScreen(control)))
    control.SetPos(before);
}

void ControlsLayout::LoadAll(Node& root) {
  for (UiRect* control : Controls(root)) Load(*control);
}

void ControlsLayout::PutBack(Node& root) const {
  for (UiRect* control : Controls(root))
    if (auto found = _defaults.find(LayoutKey(control->node())); found != _defaults.end())
      control->SetPos(found->second.pos).SetScale(found->second.scale);
}

void ControlsLayout::RememberDefault(const UiRect& control) {
  _defaults.try_emplace(LayoutKey(control.node()), Placement{.pos = control.Pos(), .scale = control.Scale()});
}

void ControlsLayout::RememberDefaults(Node& root) {
  for (const UiRect* control : Controls(root)) RememberDefault(*control);
}

// Goes by the remembered defaults, not by the tree, so controls that have since been removed are
// covered as well.
void ControlsLayout::Forget() const {
  for (const auto& [key, placement] : _defaults)
    for (std::string_view value : {"x", "y", "sx", "sy"}) Prefs::Delete(PrefsKey(key, value));
}

// The circle is wide enough for a gap to the attack button, and for one between neighbours 32 degrees apart.
Vec2 ControlsLayout::FanAnchored(const UiRect& space, const UiRect* attack, float degrees, Vec2 anchor,
                                 float radiusFactor) {
  constexpr float kSlotSize = 79.2f, kAttackGap = 30, kSlotGap = 20, kNoAttackRadius = 120;
  constexpr float kChordOfNeighbours = 0.5512747f, kLeastRadiusFactor = 0.4f;
  // The lower limit of 0.5 also keeps the division below away from zero while a panel is scaled to
  // nothing.
  const auto pixelsPerUnit = [](const UiRect& rect) { return std::max(std::abs(rect.WorldScale().x), 0.5f); };
  const Vec2 centre = attack ? space.ToLocal(CentreOnScreen(*attack)) : Vec2(0);
  const float attackRadius = attack ? attack->Local().size.x / 2 * pixelsPerUnit(*attack) : kNoAttackRadius;
  const float slot = kSlotSize * pixelsPerUnit(space);
  // At one pixel per unit and with an attack button 160 wide, the first term is 39.6 + 80 + 30 =
  // 149.6 and the second 99.2 / 0.551, about 180, so the neighbours decide. Without an attack
  // button the first is 189.6 and wins.
  const float pixels = std::max(slot / 2 + attackRadius + kAttackGap, (slot + kSlotGap) / kChordOfNeighbours);
  const float radius = pixels / pixelsPerUnit(space) * std::max(radiusFactor, kLeastRadiusFactor);
  const float angle = glm::radians(degrees);
  const Rect room = space.Local();
  // The point on the circle is in the local space of the parent; subtracting the anchor's point
  // there makes it a position relative to that anchor.
  return centre + Vec2(std::cos(angle), std::sin(angle)) * radius - (room.pos + room.size * anchor);
}

bool ControlsLayout::KeepInsideCanvas(UiRect& control) {
  const UiRect* screen = ScreenOf(control);
  if (!screen) return false;
  const Vec2 min = screen->Local().pos + kScreenMargin, max = screen->Local().Max() - kScreenMargin;
  if (max.x <= min.x || max.y <= min.y) return false;
  // Only the centre is held inside, so a large control may still stick out. On a canvas from -500
  // to 500, a centre at -480 moves to -458.
  const Vec2 centre = screen->ToLocal(CentreOnScreen(control)), inside = glm::clamp(centre, min, max);
  if (glm::distance(centre, inside) < 0.5f) return false;
  control.SetWorldPos(control.WorldPos() + screen->ToScreen(inside) - screen->ToScreen(centre));
  return true;
}
