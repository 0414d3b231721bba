/*
 * Puts the ornate art on the move stick and the combat controls and rearranges their elements to
 * fit it. ApplyMove hangs the run button and the knob into the ring; ApplyControls paints the
 * frames and buttons, then squares the skill slots, whose icons are clipped by a round well.
 * Elements and sprites are looked up by name, and where one is missing its step is left out.
 */
#include "ui/mobile/ornate_hud.h"

#include "boot/pack.h"
#include "engine/base/text.h"
#include "ui/core/kit/panel.h"
#include "ui/core/safe_area.h"
#include "ui/core/ui_icons.h"

namespace {

constexpr float kRunSize = 72, kRunGap = 28, kSmallestSlot = 72;

enum class OldIcon { Keep, Hide };

Ref<Node> Find(Node& root, std::string_view name) { return root.Find(name, Case::Ignore); }

Ref<Node> FindRunByPrefix(Node& root) {
  // Two letters suffice, in upper or lower case. The first match wins, depth first, and the root
  // itself counts.
  if (EqualFold(std::string_view(root.Name()).substr(0, 2), "Ko")) return root;
  for (Node* child : root.Children())
    if (auto found = FindRunByPrefix(*child)) return found;
  return nullptr;
}

void Paint(Ref<Node> element, std::string_view spriteName, OldIcon oldIcon) {
  auto image = element ? element->Get<Image>() : nullptr;
  auto sprite = image ? QelOrnateHud::Load(spriteName) : nullptr;
  // Nothing has been touched yet, so without a sprite the old picture and its icon stay.
  if (!sprite) return;
  image->sprite = sprite;
  image->color = kWhite;
  image->kind = Image::Kind::Simple;
  image->keepAspect = true;
  if (oldIcon == OldIcon::Keep) return;
  for (Node* child : element->Children())
    if (child->Name().ends_with("Image") && child->Get<Image>()) child->SetActive(false);
}

void PutInto(Node& parent, Node& element, const Place& place) {
  // The parent comes first, since a Place is relative to it. The scale is reset so that one left
  // from the old parent doesn't distort the size.
  if (element.Parent() != &parent) element.SetParent(&parent);
  place.Put(*element.rect);
  element.rect->SetScale(Vec2(1));
}

void PlaceRun(Node& run, Node& ring) {
  PutInto(ring, run,
          {.min = {0.5f, 1}, .max = {0.5f, 1}, .pivot = {0.5f, 0}, .pos = {0, kRunGap}, .size = Vec2(kRunSize)});
  if (auto icon = QelSafeArea::Find(run, "Image")) icon->SetActive(false);
}

void CenterKnob(Node& knob, Node& ring) {
  PutInto(ring, knob, Centred(QelOrnateHud::kKnobSize, QelOrnateHud::kKnobSize));
  // Second among the children, so it lies over the first and under the rest; alone in the ring it
  // gets index 0.
  knob.SetIndex(std::min(int(ring.Children().size()) - 1, 1));
}

// Skill3 passes; SkillBar, SkillIc and SkillIcon2 don't.
bool IsSkillName(std::string_view name) {
  return name.starts_with("Skill") && name.find("Bar") == name.npos && name != "SkillIc" &&
         !name.starts_with("SkillIcon");
}

bool IsSkillFrame(const Node& frame) { return frame.Parent() && IsSkillName(frame.Parent()->Name()); }

bool IsSkillSlot(const Node& element) {
  if (element.Name().starts_with("ExtraSkill")) return true;
  return IsSkillName(element.Name()) &&
         (QelSafeArea::Find(element, "Cerceve") || QelSafeArea::Find(element, "SkillIc"));
}

void SquareSlot(Node& slot) {
  UiRect& rect = *slot.rect;
  // 60 by 80 becomes 80 by 80, and 50 by 40 becomes 72 by 72. Of the two scales the larger
  // magnitude counts, so a mirrored slot is turned back, and one below 0.01 becomes 1.
  const float side = std::max({rect.Size().x, rect.Size().y, kSmallestSlot});
  const float scale = std::max(std::abs(rect.Scale().x), std::abs(rect.Scale().y));
  rect.SetSize(Vec2(side)).SetScale(Vec2(scale < 0.01f ? 1 : scale));
  if (auto frame = QelSafeArea::Find(slot, "Cerceve"); frame && frame->rect) {
    PutInto(*frame->Parent(), *frame, Centred(side, side));
    if (auto image = frame->Get<Image>()) {
      image->keepAspect = true;
      image->kind = Image::Kind::Simple;
    }
  }
  if (auto holder = QelSafeArea::Find(slot, "SkillIc"); holder && holder->rect) holder->rect->SetScale(Vec2(1));
  QelOrnateHud::FitSkillIcon(slot);
}

// The layout's own holder of the icon neither shows, nor clips, nor takes touches any more.
void RetireHolder(Node& holder) {
  if (auto clip = holder.Get<ClipRect>()) clip->SetEnabled(false);
  if (auto image = holder.Get<Image>()) {
    image->color = kWhite.WithAlpha(0);
    image->hit = false;
  }
}

Node& EnsureWell(Node& slot) {
  // A well made earlier is used again, so fitting a slot twice doesn't pile them up.
  auto well = QelSafeArea::Find(slot, "IconWell");
  if (!well || !well->rect) well = Node::Create("IconWell", &slot);
  auto& clip = well->Need<ClipRect>();
  clip.round = true;
  clip.SetEnabled(true);
  if (auto image = well->Get<Image>()) image->SetEnabled(false);
  PutInto(*well->Parent(), *well, Stretched());
  return *well;
}

}  // namespace

std::shared_ptr<Sprite> QelOrnateHud::Load(std::string_view name) {
  static std::map<std::string, std::shared_ptr<Sprite>, std::less<>> sprites;
  if (auto cached = sprites.find(name); cached != sprites.end()) return cached->second;
  auto texture = QelPack::Load<Texture>(fmt::format("UI/Hud/{}", name));
  // A failure isn't cached, so a sprite that can be loaded later is still found.
  if (!texture) return nullptr;
  texture->wrap = Wrap::Clamp;
  texture->filter = Filter::Bilinear;
  return sprites[std::string(name)] = Sprite::Make(texture);
}

Ref<Node> QelOrnateHud::FindRun(Node& root) {
  for (std::string_view name : {"Koş", "Kos"})
    if (auto run = Find(root, name)) return run;
  return FindRunByPrefix(root);
}

void QelOrnateHud::ApplyMove(Node& root) {
  auto ring = Find(root, "JoystickBack"), knob = Find(root, "MobileJoystick"), run = FindRun(root);
  Paint(ring, "orn_joy_ring", OldIcon::Keep);
  Paint(knob, "orn_joy_knob", OldIcon::Keep);
  Paint(run, "orn_run", OldIcon::Hide);
  if (!ring || !ring->rect) return;
  // The run button goes in before the knob, whose index depends on how many children the ring has
  // by then.
  if (run && run->rect) PlaceRun(*run, *ring);
  if (knob && knob->rect) CenterKnob(*knob, *ring);
}

void QelOrnateHud::ApplyControls(Node& root) {
  static constexpr std::pair<std::string_view, std::string_view> kButtons[] = {
      {"R", "orn_attack"},          {"Z", "orn_target"},          {"ZMonster", "orn_monster"},
      {"ClearTarget", "orn_clear"}, {"ChangeParty", "orn_party"}, {"AreaSkillIptal", "orn_cancel"}};
  root.Each<Image>([](Image& image) {
    if (image.node().Named("Cerceve") && IsSkillFrame(image.node())) Paint(image.node(), "orn_slot", OldIcon::Keep);
  });
  for (auto [name, sprite] : kButtons) Paint(Find(root, name), sprite, OldIcon::Hide);
  SquareSkillSlots(root);
}

void QelOrnateHud::SquareSkillSlots(Node& root) {
  // Gathered first, since SquareSlot adds and moves elements, which mustn't happen in the middle
  // of the walk.
  std::vector<Node*> slots;
  root.Each<UiRect>([&](UiRect& rect) {
    if (IsSkillSlot(rect.node())) slots.push_back(&rect.node());
  });
  for (Node* slot : slots) SquareSlot(*slot);
}

void QelOrnateHud::FitSkillIcon(Node& skill) {
  if (!skill.rect) return;
  if (auto holder = QelSafeArea::Find(skill, "SkillIc")) RetireHolder(*holder);
  Node& well = EnsureWell(skill);
  TexImage* icon = nullptr;
  skill.Each<TexImage>([&](TexImage& image) {
    // The first one in the walk wins; with none, the well is still made.
    if (!icon && image.node().Named("Icon")) icon = &image;
  });
  if (icon) {
    PutInto(well, icon->node(), Stretched());
    icon->uv = QelUiIcons::CenterUv(icon->texture);
    QelCircleClip::Apply(*icon);
  }
  // Each that is there goes to the end of its siblings in turn, so among those with one parent the
  // counts lie above the frame, and the frame above the cooldown and the well.
  for (std::string_view name : {"CooldownOverlay", "Cerceve", "AmountOverlay", "Count", "StackCount"})
    if (auto above = QelSafeArea::Find(skill, name)) above->SetIndex(-1);
}
