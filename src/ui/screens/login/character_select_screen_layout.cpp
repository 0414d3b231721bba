// The select screen's elements: those of its layout, and the buttons that it lacks.
#include "boot/pack.h"
#include "engine/base/log.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/panel.h"
#include "ui/core/login_groups.h"
#include "ui/core/mobile_touch.h"
#include "ui/core/safe_area.h"
#include "ui/core/uif/ui_button_visual.h"
#include "ui/core/uif/ui_element.h"
#include "ui/screens/login/character_select_screen.h"

namespace {

constexpr std::string_view kGroup = "Group_El_CharacterSelect", kLayout = "UI/ElCharacterSelect/el_characterselect";
constexpr std::string_view kSheet = "PatcherUI/Vorneth/GUI/buttonset";
constexpr float kArrowGap = 72, kStartGap = 12;

using Ids = std::initializer_list<std::string_view>;

// Some layouts arrive folded.
void Unfold(UiRect& group) {
  // One folded side is enough: a group of 1024 x 0 has a smaller side of 0 and is set to 1024 x
  // 768 in the middle of its parent.
  if (std::min(group.Local().size.x, group.Local().size.y) < 200)
    group.SetAnchors(Vec2(0.5f), Vec2(0.5f))
        .SetPivot(Vec2(0.5f))
        .SetPos(Vec2(0))
        .SetSize({1024, 768})
        .SetScale(Vec2(1));
  // A group can have a proper size and still be invisible because its scale is near zero.
  if (glm::length(group.Scale()) < 0.01f) group.SetScale(Vec2(1));
}

// The order of the ids is their rank: the first that belongs to a button wins. Null when none
// does.
Ref<UiRect> FirstOf(Node& group, Ids ids) {
  for (const auto id : ids)
    if (auto found = FindElement<Button>(group, id)) return found->node().rect;
  return nullptr;
}

template <class F>
void OnTap(QelCharacterSelectScreen& screen, Node& group, Ids ids, F action) {
  // Layouts name the same button in different ways, so the action goes to the elements of all the
  // given ids.
  for (const auto id : ids)
    EachElement(group, id, [&](Node& element) {
      const auto button = element.Get<Button>();
      if (!button) return;
      OnClick(element, screen, action);
      // This shows "delete" as well, even for an empty slot; Show must call Refresh after Bind to
      // hide it again.
      element.SetActive(true);
      button->interactable = true;
    });
}

// Measured from the anchor, with y upwards: position (100, 50), size (200, 40) and a pivot in the
// middle give (100 - 100, 50 + 20) = (0, 70).
Vec2 UpperLeft(const UiRect& rect) { return rect.Pos() + rect.Size() * Vec2(-rect.Pivot().x, 1 - rect.Pivot().y); }

// Below or beside another element, by its upper left corner.
void PutBeside(UiRect& rect, const UiRect& host, Vec2 upperLeft) {
  // With the host's anchors both positions count from the same point, and with the pivot at the
  // upper left the position is the corner itself.
  rect.SetAnchors(host.AnchorMin(), host.AnchorMax()).SetPivot({0, 1}).SetPos(upperLeft);
}

// What lies in the lower half of the layout keeps its distance from the lower edge, however high the screen is.
void HangFromEdges(UiRect& group) {
  const float height = group.Size().y;
  for (const Node* child : group.node().Children()) {
    // Positions below are compared with the group's upper edge, which holds only for children
    // anchored there.
    const bool hangsFromTop = child->rect && child->rect->AnchorMin() == Vec2(0, 1) && child->rect->AnchorMax().y == 1;
    if (!hangsFromTop || UpperLeft(*child->rect).y > -height / 2) continue;
    // The added height makes up for the move of the anchor, so nothing shifts at first: in a group
    // 768 high, y = -700 from the top becomes 68 from the bottom.
    child->rect->SetAnchors(Vec2(0), Vec2(0)).SetPos(child->rect->Pos() + Vec2(0, height));
  }
}

// Faces for a button at rest, under the pointer and held down. Each shows its own words.
void SetFaces(Button& button, const std::array<std::string_view, 3>& names) {
  const auto sheet = QelPack::LoadAll<Sprite>(kSheet);
  QelUiButtonVisual::Frames frames{};
  std::shared_ptr<Texture> texture;
  constexpr QelUiButtonVisual::Frame kOrder[] = {QelUiButtonVisual::Normal, QelUiButtonVisual::On,
                                                 QelUiButtonVisual::Down};
  for (size_t i = 0; i < names.size(); ++i) {
    const auto sprite = std::ranges::find(sheet, names[i], [](const auto& s) { return s->name; });
    if (sprite == sheet.end()) {
      // A missing face repeats the one before it, so "held down" may look like "under the
      // pointer". A missing first face has nothing to repeat and stays blank.
      if (i > 0) frames[kOrder[i]] = frames[kOrder[i - 1]];
      continue;
    }
    texture = (*sprite)->texture;
    const Vec2 size(texture->Width(), texture->Height());
    // Shares of the texture instead of pixels: a sprite at (0, 128) of size 256 x 64 in a 512 x
    // 512 sheet gives (0, 0.25) and (0.5, 0.125). All faces are drawn from one texture, so the
    // names must belong to the same one.
    frames[kOrder[i]] = {(*sprite)->rect.pos / size, (*sprite)->rect.size / size};
  }
  if (!texture) return;  // its caption stays
  Node& node = button.node();
  if (auto plain = node.Get<Image>()) Destroy(*plain);
  auto& image = node.Need<TexImage>();
  image.color = kWhite;
  image.hit = true;
  button.target = image;
  // The button's own look is switched off, since QelUiButtonVisual now changes the face.
  button.look.kind = ButtonLook::Kind::None;
  node.Need<QelUiButtonVisual>().Setup(image, texture, frames, false);
  node.Each<Text>([&](Text& label) {
    if (label.node().Above<Button>() == &button) label.node().SetActive(false);
  });
}

}  // namespace

bool QelCharacterSelectScreen::Bind() {
  const auto canvas = QelUiPanels::FindGameCanvas();
  if (!canvas) return false;
  // Taken before _group is assigned below; afterwards a group just found could not be told from
  // one already in use.
  const bool isNew = !_group;
  QelUiPanels::EnsureCanvasActive(*canvas);
  const auto splash = QelSafeArea::Find(*canvas, "root_login");
  if (auto login = splash ? splash : canvas->Find("root_login")) login->SetActive(false);
  QelUiPanels::HideAuthPanels(*canvas);

  _group = QelUiPanels::FindOrBuildGroup(
      *canvas, kGroup, kLayout,
      fmt::format("[QelUI] Missing Resources/{}.json — import classic character select.", kLayout),
      "[QelUI] Character select parse failed: ");
  if (!_group) return false;
  // Other groups of the same name would lie over or under this one and answer to the same ids.
  for (auto& other : FindElements(*canvas, kGroup))
    if (other && other != _group) Destroy(*other);
  Unfold(*_group->rect);
  Wire();
  // Enlarging comes before placing: "create" and "start" take the size of "delete", and the arrows
  // are placed by the size of "exit".
  QelMobileTouch::EnlargeButtons(*_group);
  QelMobileTouch::CenterButtonTexts(*_group);
  PlaceActionButtons();
  PlaceArrows();
  // A group whose anchors coincide has a size of its own. It is stored just once, since
  // FitToScreen overwrites the group's size. "Create" and "start" are already placed here with the
  // anchors of "delete", so they move to the lower edge along with it.
  if (isNew && _group->rect->AnchorMin() == _group->rect->AnchorMax()) {
    _layoutSize = _group->rect->Size();
    HangFromEdges(*_group->rect);
  }
  FitToScreen();
  return true;
}

// On a screen that is higher than the layout the names stay at the upper edge, clear of the heads, and the buttons at
// the lower one. On a smaller screen all is smaller.
void QelCharacterSelectScreen::FitToScreen() {
  if (!_group || _layoutSize.x < 1) return;
  constexpr float kMargin = 10;  // above and below
  const Vec2 room = _group->Parent()->rect->Local().size - Vec2(0, 2 * kMargin);
  const Vec2 shares = room / _layoutSize;
  // The layout shrinks but never grows, and the lower bound keeps the division below away from
  // zero.
  const float share = std::clamp(std::min(shares.x, shares.y), 0.1f, 1.f);
  // Dividing by the share undoes the scale in height. For a layout of 1024 x 768, a room of 512 x
  // 600 gives a share of 0.5 and a height of 1200, drawn as 600. A room of 1024 x 1000 keeps the
  // share 1 and makes the group 1000 high, which pulls the upper and lower elements apart.
  _group->rect->PinTo(Vec2(0.5f)).SetPos(Vec2(0)).SetSize({_layoutSize.x, room.y / share}).SetScale(Vec2(share));
}

// Runs with each Bind, so what it adds must be looked for first, as with "Tap" below. The
// callbacks are tested at the tap and may be set later.
void QelCharacterSelectScreen::Wire() {
  OnTap(*this, *_group, {"bt_left", "btn_left"}, [this] { StepTo(-1); });
  OnTap(*this, *_group, {"bt_right", "btn_right"}, [this] { StepTo(1); });
  OnTap(*this, *_group, {"bt_back", "btn_back"}, [this] {
    if (OnBack) OnBack();
  });
  OnTap(*this, *_group, {"bt_exit", "btn_exit"}, [this] {
    LogInfo("[QelUI] Character select exit");
    if (OnExit) OnExit();
  });
  OnTap(*this, *_group, {"bt_delete", "btn_delete"}, [this] {
    LogInfo("[QelUI] Character delete (stub)");
    if (OnDelete) OnDelete();
  });
  if (auto hair = FindElement<Button>(*_group, "btn_hair"))  // shown or not, as the layout has it
    OnClick(hair->node(), *this, &QelCharacterSelectScreen::OpenSelectedHair);

  // Tell writes here. When the layout has neither text, the screen still works, but without
  // messages.
  _info = FindElement<Text>(*_group, "text00");
  if (!_info) _info = FindElement<Text>(*_group, "str_id");
  if (!_info) return;
  _info->node().SetActive(true);
  _info->SetEnabled(true);
  _info->color = kWhite;
  _info->rich = _info->cut = false;
  _info->wrap = true;
  _info->align = Align::UpperLeft;
  if (_info->size <= 11) _info->size = 14;
  // A tap on it starts too. The button lies in it, for the texts of buttons are centred.
  if (!_info->node().Child("Tap"))
    Panel(_info->node(), *this).AddButton("Tap", Stretched(), "", {.color = kClear}, [this] { StartOrCreate(); });
}

// "Create" covers "delete", which is for characters that exist; "start" lies below.
void QelCharacterSelectScreen::PlaceActionButtons() {
  const auto host = FirstOf(*_group, {"bt_delete", "btn_delete"});
  Button& create = ActionButton("btn_create", "Create", [this] {
    if (OnCreate) OnCreate();
  });
  Button& start = ActionButton("btn_start", "Start", [this] { StartOrCreate(); });
  SetFaces(create, {"buttonset_0", "buttonset_2", "buttonset_3"});
  SetFaces(start, {"buttonset_1", "buttonset_6", "buttonset_10"});
  // Without a "delete" button to go by, both get fixed places in the layout.
  if (!host) {
    At(419, 26, 245, 82).Put(*create.node().rect);
    At(419, 69, 245, 65).Put(*start.node().rect);
    return;
  }
  for (Button* button : {&create, &start}) {
    // With the host's corner at y = -600 and a height of 65, "create" starts at -600 and "start"
    // at -600 - (65 + 12) = -677.
    const Vec2 below(0, button == &start ? host->Size().y + kStartGap : 0);
    button->node().rect->SetSize(host->Size());
    PutBeside(*button->node().rect, *host, UpperLeft(*host) - below);
  }
}

Button& QelCharacterSelectScreen::ActionButton(std::string_view id, std::string_view caption,
                                               std::function<void()> action) {
  // An added button gets its id as an element, so the next Bind finds it instead of adding
  // another, and Refresh can show or hide it. Its action is set below, for found and added buttons
  // alike.
  auto there = FindElement<Button>(*_group, id);
  if (!there) {
    there = Panel(*_group, *this).AddButton(id, At(0, 0, 200, 35), caption, look::kMainButton, {});
    there->node().Add<QelUiElement>().Set(id, "button");
  }
  there->node().Need<QelMobileTouchMark>();
  OnClick(there->node(), *this, std::move(action));
  return *there;
}

void QelCharacterSelectScreen::PlaceArrows() {
  const auto host = FirstOf(*_group, {"bt_exit", "btn_exit"});
  if (!host) return;
  const Vec2 corner = UpperLeft(*host), size = host->Size();
  // Puts an arrow at half height beside "exit". With "exit" at (400, -700), 200 x 60, and arrows
  // of 40 x 40, the left one gets x = 400 - 72 - 40 = 288, the right one 400 + 200 + 72 = 672, and
  // both y = -700 - (60 - 40) / 2 = -710.
  const auto put = [&](Ids ids, auto left) {
    if (const auto arrow = FirstOf(*_group, ids))
      PutBeside(*arrow, *host, {left(arrow->Size().x), corner.y - (size.y - arrow->Size().y) / 2});
  };
  put({"bt_left", "btn_left"}, [&](float width) { return corner.x - kArrowGap - width; });
  put({"bt_right", "btn_right"}, [&](float) { return corner.x + size.x + kArrowGap; });
}
