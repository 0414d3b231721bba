/*
 * Turns a parsed layout tree into nodes and records them by id in a BuildResult. Builder::Make
 * creates one node, places it, fills it according to its type and calls itself for the children.
 * Pictures are resolved on the way, so the result's textures must be loaded before the first Make.
 * CollectFromHierarchy gains the same index from nodes that already exist, but leaves its textures
 * empty.
 */
#include "ui/core/uif/uif_builder.h"

#include "engine/scene/node.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "ui/core/uif/ui_element.h"
#include "ui/core/uif/ui_progress.h"
#include "ui/core/uif/uif_elements.h"

namespace {

using namespace QelUifBuilder;
using Region = std::optional<QelUifRegion>;

// What lies in an element without a region is placed like a whole layout.
void Place(UiRect& rect, const Region& region, const Region& parent) {
  // Regions are absolute and count downwards, positions are relative to the parent and count
  // upwards. A region at left 120, top 50 in a parent at left 100, top 20 lands at (20, -30).
  rect.PinTo({0, 1}).SetPos({0, 0}).SetSize({DesignWidth, DesignHeight});
  if (!parent) return;
  // Without a region of its own the element is a point at the parent's upper left corner.
  if (!region) return void(rect.SetSize({0, 0}));
  rect.SetPos({float(region->left) - float(parent->left), float(parent->top) - float(region->top)})
      .SetSize(region->Size());
}

class Builder {
 public:
  explicit Builder(BuildResult& result) : _result(result) {}

  // The id is passed apart from the node because a screen group may replace the one in the layout.
  // Type "Button" with id "btn_ok" makes the node "button_btn_ok"; without an id it is called
  // "button" and enters no index.
  UiRect& Make(const QelUifNode& node, std::string_view id, Node& parent, const Region& parentRegion) {
    std::string type = Lower(node.type);
    Node& made = Node::Create(id.empty() ? type : fmt::format("{}_{}", type, id), &parent);
    auto& rect = made.Add<UiRect>();
    Place(rect, node.region, parentRegion);
    if (!id.empty()) {
      _result.ById.Put(id, rect);
      made.Add<QelUiElement>().Set(id, node.type);
    }
    Fill(made, node, type, id);
    ApplyInitialVisibility(made, id);
    return rect;
  }

 private:
  void Fill(Node& made, const QelUifNode& node, std::string_view type, std::string_view id) {
    // These three kinds return early because they use their children themselves, as ground,
    // filling, state images or labels. Other kinds, unknown ones included, go on to the loop that
    // builds each child as an element.
    if (type == "edit") return Index(_result.Inputs, id, AddEdit(made, node, _result.Textures));
    if (type == "progress") return Index(_result.Progresses, id, AddProgress(made, node, _result.Textures));
    if (type == "button") return FillButton(made, node, id);
    if (type == "image") AddImage(made, node, _result.Textures);
    if (type == "string") Index(_result.Texts, id, AddText(made, node));
    if (type == "area") made.Add<Image>().color = kWhite.WithAlpha(0.001f);  // unseen, but takes touches
    for (const QelUifNode& child : node.children) Make(child, child.id, made, node.region);
  }

  void FillButton(Node& made, const QelUifNode& node, std::string_view id) {
    // Layouts call both kinds "button", so the id decides.
    bool toggle = IsToggleId(id);
    // The Toggle or Button has to be there before states.Show, since QelUiButtonVisual::Setup
    // looks for it on this node.
    if (toggle)
      Index(_result.Toggles, id, made.Add<Toggle>());
    else
      Index(_result.Buttons, id, made.Add<Button>());
    // The frames show the state, so the control's own look is switched off.
    made.Get<Control>()->look.kind = ButtonLook::Kind::None;
    StateImages states(node, _result.Textures);
    states.Show(made, toggle);
    for (const QelUifNode& child : node.children) {
      // A child that supplied no frame is built as an element. One that did is not built, and just
      // the texts inside the image of state 0 become labels, so a caption repeated in each state
      // appears once.
      if (!states.Contains(child)) {
        MakeLabel(child, made, node.region);
      } else if (child.reserved == 0) {
        for (const QelUifNode& label : child.children)
          if (EqualFold(label.type, "string")) MakeLabel(label, made, node.region);
      }
    }
  }

  // A text on a button stands in its middle and leaves the touches to it.
  void MakeLabel(const QelUifNode& node, Node& button, const Region& region) {
    // The child may be of another kind; then there is no Text to adjust.
    auto text = Make(node, node.id, button, region).node().Get<Text>();
    if (text) {
      text->align = Align::Center;
      text->hit = false;
    }
  }

  template <class T>
  static void Index(ElementMap<T>& map, std::string_view id, T& element) {
    if (!id.empty()) map.Put(id, element);
  }

  BuildResult& _result;
};

}  // namespace

Ref<Node> BuildResult::Element(std::string_view id) const {
  const auto rect = ById[id];
  return rect ? &rect->node() : nullptr;
}

UiRect& QelUifBuilder::CreateNode(const QelUifNode& node, Node& parent, const std::optional<QelUifRegion>& parentRegion,
                                  BuildResult& result) {
  return Builder(result).Make(node, node.id, parent, parentRegion);
}

void QelUifBuilder::CenterDesignRoot(UiRect& rect, const std::optional<QelUifRegion>& region) {
  // A side below 1 takes the design's length. A 2048 x 768 layout is scaled by min(1, 0.5, 1) =
  // 0.5, while a 512 x 384 one keeps its size.
  Vec2 design(DesignWidth, DesignHeight), size = region ? region->Size() : design;
  for (int i : {0, 1})
    if (size[i] < 1) size[i] = design[i];
  float scale = std::min({1.f, design.x / size.x, design.y / size.y});
  rect.PinTo(Vec2(0.5f)).SetPos({0, 0}).SetScale(Vec2(scale)).SetSize(size);
}

BuildResult QelUifBuilder::Build(const QelUifFile& file, Node& parent, const std::string& textureFolder,
                                 std::string_view canvasName) {
  BuildResult result;
  if (!file.root) return result;
  LoadTextures(textureFolder, result.Textures);
  auto& canvas = Node::Create(canvasName, &parent).Add<Canvas>();
  canvas.order = 100;
  canvas.fitScreen = true;
  canvas.reference = {DesignWidth, DesignHeight};
  canvas.match = 0.5f;
  // The root gets no parent region and so the full design screen at first; CenterDesignRoot then
  // replaces that placement.
  result.Root = CreateNode(*file.root, canvas.node(), {}, result);
  CenterDesignRoot(*result.Root, file.root->region);
  return result;
}

Ref<UiRect> QelUifBuilder::AppendScreenGroup(const QelUifFile& file, Node& canvas, BuildResult& result,
                                             std::string_view groupId, bool startInactive) {
  if (!file.root) return nullptr;
  EnsureDefaultTextures(result.Textures);
  // The group id also goes through ApplyInitialVisibility, so a group listed there starts hidden
  // even when startInactive is false.
  auto& group = Builder(result).Make(*file.root, groupId.empty() ? file.root->id : groupId, canvas, {});
  CenterDesignRoot(group, file.root->region);
  if (startInactive) group.node().SetActive(false);
  return group;
}

Ref<UiRect> QelUifBuilder::ReplaceScreenGroup(const QelUifFile& file, Node& canvas, BuildResult& result,
                                              std::string_view groupId, bool startInactive) {
  if (groupId.empty()) return nullptr;
  // Each element with this id goes, whatever its case. The new group then puts its own elements
  // over the old entries of the same ids.
  canvas.Each<QelUiElement>([&](QelUiElement& element) {
    if (!EqualFold(element.id, groupId)) return;
    result.ById.Remove(groupId);
    Destroy(element.node());
  });
  return AppendScreenGroup(file, canvas, result, groupId, startInactive);
}

BuildResult QelUifBuilder::CollectFromHierarchy(Node& root) {
  BuildResult result;
  result.Root = root.rect;
  auto add = [](auto& map, const std::string& id, auto found) {
    if (found) map.Put(id, *found);
  };
  root.Each<QelUiElement>([&](QelUiElement& element) {
    if (element.id.empty()) return;
    Node& node = element.node();
    if (node.rect) result.ById.Put(element.id, *node.rect);
    add(result.Buttons, element.id, node.Get<Button>());
    add(result.Toggles, element.id, node.Get<Toggle>());
    add(result.Inputs, element.id, node.Get<InputField>());
    add(result.Texts, element.id, node.Get<Text>());
    if (EqualFold(element.uiType, "progress")) add(result.Progresses, element.id, node.Below<QelUiProgress>());
  });
  return result;
}

// The first list holds beginnings, so "Group_Notice2" is hidden too; the second holds whole ids.
// Showing these elements is left to others.
void QelUifBuilder::ApplyInitialVisibility(Node& node, std::string_view id) {
  static constexpr std::string_view kHiddenStarts[] = {"Group_Notice", "Group_ServerList", "Group_introduction"};
  static const FoldSet kHidden = {
      "Group_NationSelect",       "Group_Ka_CharacterSelect", "Group_El_CharacterSelect", "Group_Ka_CharacterCreate",
      "Group_El_CharacterCreate", "Group_Ka_Inventory",       "Group_El_Inventory",       "Group_Ka_VariousFrame",
      "Group_El_VariousFrame",    "Group_Ka_PageState",       "Group_El_PageState",       "Group_MiniMap",
      "Progress_HP_slow",         "Progress_HP_drop",         "Progress_HP_lasting",      "img_Destroy",
      "string_Destroy",           "btn_Destroy_ok",           "btn_Destroy_cancel"};
  if (id.empty()) return;
  if (kHidden.contains(id) || std::ranges::any_of(kHiddenStarts, [&](auto start) { return BeginsFold(id, start); }))
    node.SetActive(false);
}

bool QelUifBuilder::IsToggleId(std::string_view id) {
  // "btn_chk" needs its own test, as "btn_chk_save" contains none of the three words.
  return ContainsFold(id, "remember") || ContainsFold(id, "check") || ContainsFold(id, "toggle") ||
         BeginsFold(id, "btn_chk");
}

void QelUifBuilder::EnsureTextOutline(Text& text) {
  auto& outline = text.node().Need<Outline>();
  outline.color = kBlack.WithAlpha(0.85f);
  outline.offset = {1, -1};
  outline.followAlpha = true;
}

Color QelUifBuilder::MakeReadableTextColor(Color color) {
  // A colour that is nearly transparent becomes opaque. Then the weighted brightness decides: pure
  // blue weighs 0.0722 and turns into (0.92, 0.9, 1), pure green weighs 0.7152 and stays. A second
  // pass changes nothing, because the raised colour is far above the limit.
  if (color.a < 0.35f) color.a = 1;
  if (0.2126f * color.r + 0.7152f * color.g + 0.0722f * color.b >= 0.35f) return color;
  return {std::max(color.r, 0.92f), std::max(color.g, 0.9f), std::max(color.b, 0.78f), color.a};
}

void QelUifBuilder::PolishReadableTexts(Node& root) {
  root.Each<Text>([](Text& text) {
    text.color = MakeReadableTextColor(text.color);
    EnsureTextOutline(text);
  });
}
