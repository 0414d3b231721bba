/*
 * Works out how long UI elements want to be and places the children of rows, columns and grids.
 * UpdateNow collects the running groups and fitters, Rebuild those of one subtree, and UiLayout
 * runs them for the widths and then for the heights. Wishes come up from the inside through
 * PreferredSizeOf, which asks a nested group for its Natural size; lengths go down from the
 * outside through Place. Each group remembers the State it was last placed for, so that UpdateNow
 * passes over those where nothing has changed.
 */
#include "engine/ui/layout.h"

#include "engine/scene/node.h"
#include "engine/ui/text.h"

namespace engine {

// Widths first, then heights: a text's height depends on its width. Along each axis elements that fit their content
// come first, the inmost of them first; then groups from the outside in.
class UiLayout {
 public:
  // Keeps plain pointers, so a UiLayout is good for one pass, while the parts exist.
  void Add(UiRect& rect, int depth) {
    if (auto* fitter = rect.Part<Fitter>(); fitter && fitter->IsEnabled()) _fitters.push_back({depth, fitter});
    if (auto* group = rect.Part<LayoutGroup>(); group && group->IsEnabled()) _groups.push_back({depth, group});
  }
  // Asks whether each child is switched on itself, not whether its parents are; so it also works
  // under an inactive parent. A child that is off is left out with all below it, while a node
  // without a rect is still searched.
  void AddBelow(Node& node, int depth) {
    if (node.rect) Add(*node.rect, depth);
    for (Node* child : node.Children())
      if (child->ActiveSelf()) AddBelow(*child, depth + 1);
  }

  void Run(bool always) {
    // The inmost first, since an outer group that doesn't control its children takes their present
    // lengths as their wishes, and these must be right by then.
    std::ranges::stable_sort(_fitters, std::greater(), &std::pair<int, Fitter*>::first);
    // The outermost first, since placing a group may change the length of a child, which is the
    // room that the child's own group has to share out.
    std::ranges::stable_sort(_groups, {}, &std::pair<int, LayoutGroup*>::first);
    for (int axis : {0, 1}) {
      for (auto& [depth, fitter] : _fitters)
        if (axis ? fitter->height : fitter->width) {
          UiRect& rect = *fitter->node().rect;
          rect.SetLength(Axis(axis), ui::PreferredSizeOf(rect, Axis(axis)).preferred);
        }
      // The state is taken here and not before the loop, so a change that an outer group has just
      // made is noticed in the same pass.
      for (auto& [depth, group] : _groups)
        if (always || group->State(axis) != group->_placedFor[size_t(axis)]) {
          group->Place(axis);
          // Taken again after placing, which may have changed the children's lengths. With the
          // earlier state the group would look changed in the next frame and be placed once more.
          group->_placedFor[size_t(axis)] = group->State(axis);
        }
    }
  }

  // Lets PreferredSizeOf reach the private Natural: this class is the friend, the free function is
  // not.
  static PreferredSize Natural(const LayoutGroup& group, int axis) { return group.Natural(axis); }

 private:
  std::vector<std::pair<int, Fitter*>> _fitters;
  std::vector<std::pair<int, LayoutGroup*>> _groups;
};

// A group that is switched on goes before a text. A text's height is measured for the present
// width, which is why the widths must be settled first. An element with neither wants 0.
PreferredSize ui::PreferredSizeOf(UiRect& rect, Axis along) {
  int axis = along == Axis::Y;
  PreferredSize preferred;
  auto* group = rect.Part<LayoutGroup>();
  if (group && group->IsEnabled())
    preferred = UiLayout::Natural(*group, axis);
  else if (auto* text = dynamic_cast<Text*>(rect.Part<Graphic>()); text && text->IsEnabled())
    preferred.preferred = axis ? text->Preferred(rect.Local().size.x).y : text->Preferred().x;
  // Replaces value by value; what is below 0 leaves the natural one.
  if (auto* item = rect.Part<LayoutItem>(); item && item->IsEnabled()) {
    if (item->minimum[axis] >= 0) preferred.min = item->minimum[axis];
    if (item->preferred[axis] >= 0) preferred.preferred = item->preferred[axis];
    if (item->flexible[axis] >= 0) preferred.flexible = item->flexible[axis];
  }
  // A text of 80 with a minimum of 100 prefers 100. Stack::Place relies on the preferred length
  // not being below the least.
  preferred.preferred = std::max(preferred.preferred, preferred.min);
  return preferred;
}

void ui::UpdateNow() {
  UiLayout layout;
  auto depth = [](const UiPart& part) {
    int depth = 0;
    for (const Node* n = &part.node(); n; n = n->Parent()) ++depth;
    return depth;
  };
  All<LayoutGroup>([&](LayoutGroup& group) {
    // Add takes the fitter on the same rect along, so the search for fitters below leaves out
    // those with a running group; else they would run twice.
    if (group.Running()) layout.Add(*group.node().rect, depth(group));
  });
  All<Fitter>([&](Fitter& fitter) {
    auto* group = fitter.node().rect->Part<LayoutGroup>();
    if (fitter.Running() && !(group && group->Running())) layout.Add(*fitter.node().rect, depth(fitter));
  });
  layout.Run(false);
}

void ui::Rebuild(UiRect& rect) {
  UiLayout layout;
  layout.AddBelow(rect.node(), 0);
  // Places the groups even if their state is the same, and so also puts back children that code
  // has moved.
  layout.Run(true);
}

// ---- Groups

std::vector<LayoutGroup::Child> LayoutGroup::Children(int axis) const {
  std::vector<Child> children;
  for (Node* child : node().Children()) {
    if (!child->ActiveSelf() || !child->rect) continue;
    auto* item = child->rect->Part<LayoutItem>();
    if (item && item->IsEnabled() && item->ignore) continue;
    // Where the group doesn't control the length, the present one is both least and preferred,
    // with no share in what is left.
    float length = child->rect->Local().size[axis];
    children.push_back({child->rect, Controls(axis) ? ui::PreferredSizeOf(*child->rect, Axis(axis))
                                                    : PreferredSize{length, length, 0}});
  }
  return children;
}

// align.y counts from the bottom but places count from the top, hence 1 - y. With a room of 200,
// padding of 10 at both ends, a block of 100 and the middle, it starts at 10 + 80 * 0.5 = 50. A
// block that is too long gives a negative rest and sticks out by the same shares.
float LayoutGroup::Start(int axis, float needed) const {
  float share = axis ? 1 - align.y : align.x;
  return Before(axis) + (node().rect->Local().size[axis] - Around(axis) - needed) * share;
}

// Ties the rect to the left or the top edge and leaves the other axis as it is. Down the y axis
// places are negative: from 30 with length 20 and the pivot in the middle gives -40.
void LayoutGroup::Put(UiRect& rect, int axis, float from, float length) {
  Vec2 min = rect.AnchorMin(), max = rect.AnchorMax(), pos = rect.Pos(), size = rect.Size(), pivot = rect.Pivot();
  min[axis] = max[axis] = float(axis);
  size[axis] = length;
  pos[axis] = axis ? -from - length * (1 - pivot.y) : from + length * pivot.x;
  rect.SetAnchors(min, max).SetSize(size).SetPos(pos);
}

// All that decides where the children go, and how long they are.
const std::vector<float>& LayoutGroup::State(int axis) const {
  // One buffer for all calls: the result holds until the next one, so compare or copy it at once.
  // A child's length is in it but not its place, so moving a child alone doesn't set off a new
  // layout; its id tells when children are swapped.
  static std::vector<float> state;
  state.assign(
      {align.x, align.y, padding.left, padding.bottom, padding.right, padding.top, node().rect->Local().size[axis]});
  AddSettings(state);
  for (const Child& child : Children(axis))
    for (float f : {float(child.rect->Id()), child.preferred.min, child.preferred.preferred, child.preferred.flexible,
                    child.rect->Local().size[axis]})
      state.push_back(f);
  return state;
}

std::vector<LayoutGroup::Child> Stack::Stretched(int axis) const {
  auto children = Children(axis);
  // Expanding gives a child a share of at least 1; a larger one of its own stays.
  if (axis ? expandHeight : expandWidth)
    for (Child& child : children) child.preferred.flexible = std::max(child.preferred.flexible, 1.f);
  return children;
}

// Lengths add up along the stack, and the largest counts across it. Heights of 20, 30 and 40 with
// a spacing of 5 and 10 of padding in all make 110.
PreferredSize Stack::Natural(int axis) const {
  PreferredSize sum;
  auto children = Stretched(axis);
  for (const auto& [rect, preferred] : children) {
    if (axis == int(vertical))
      sum = {sum.min + preferred.min, sum.preferred + preferred.preferred, sum.flexible + preferred.flexible};
    else
      sum = {std::max(sum.min, preferred.min), std::max(sum.preferred, preferred.preferred),
             std::max(sum.flexible, preferred.flexible)};
  }
  // Without children size() - 1 would wrap round, hence the test.
  float extra = Around(axis) + (axis == int(vertical) && !children.empty() ? spacing * float(children.size() - 1) : 0);
  return {sum.min + extra, sum.preferred + extra, sum.flexible};
}

void Stack::Place(int axis) {
  auto children = Stretched(axis);
  float room = node().rect->Local().size[axis];
  // from and length are the slot. A child that isn't controlled keeps its own length and is
  // aligned within it: 40 in a slot of 100, in the middle, begins 30 further on.
  auto put = [&](const Child& child, float from, float length) {
    float own = child.rect->Local().size[axis], share = axis ? 1 - align.y : align.x;
    Controls(axis) ? Put(*child.rect, axis, from, length) : Put(*child.rect, axis, from + (length - own) * share, own);
  };
  // Across the stack each child is placed by itself: a flexible one takes the whole inner room,
  // another its preferred length as far as there is room, and none less than its least.
  if (axis != int(vertical)) {
    for (const Child& child : children) {
      float inner = room - Around(axis);
      float length = std::max(child.preferred.min,
                              child.preferred.flexible > 0 ? inner : std::min(inner, child.preferred.preferred));
      put(child, Start(axis, length), length);
    }
    return;
  }
  // Between their least and their preferred lengths all grow alike; what is left goes by the flexible shares.
  PreferredSize all = Natural(axis);
  // With a least sum of 100, a preferred one of 200 and a room of 150 this is 0.5, and a child of
  // 40 to 80 gets 60. If the sums are equal, so are the two lengths of each child, and 0 fits. In
  // too small a room the least lengths stay and run over.
  float grown = all.preferred > all.min ? glm::clamp((room - all.min) / (all.preferred - all.min), 0.f, 1.f) : 0;
  float left = std::max(0.f, room - all.preferred), from = Before(axis);
  // With nobody to take what is left, the block is aligned as a whole. Start takes the padding off
  // itself, so it mustn't be counted in the block.
  if (left > 0 && all.flexible <= 0) from = Start(axis, all.preferred - Around(axis));
  for (const Child& child : children) {
    float length = glm::mix(child.preferred.min, child.preferred.preferred, grown);
    // 60 left over with shares of 1 and 2 give 20 and 40 more.
    if (all.flexible > 0) length += left * child.preferred.flexible / all.flexible;
    put(child, from, length);
    from += length + spacing;
  }
}

// What Place or Natural reads of the settings must stand here; a change of one that is missing
// would not set off a new layout.
void Stack::AddSettings(std::vector<float>& to) const {
  for (float f :
       {spacing, float(vertical), float(controlWidth), float(controlHeight), float(expandWidth), float(expandHeight)})
    to.push_back(f);
}

// One gap fewer than cells: three of 100 with a spacing of 10 take 3 * 110 - 10 = 320. None take
// 0.
float Grid::Length(int axis, size_t cells) const {
  return float(cells) * (cell[axis] + spacing[axis]) - (cells ? spacing[axis] : 0);
}

// The width is that of all columns, also when there are fewer children; the rows are rounded up,
// so 7 children in 3 columns make (7 + 2) / 3 = 3. Fewer than one column counts as one, which
// keeps the division valid.
PreferredSize Grid::Natural(int axis) const {
  auto across = size_t(std::max(columns, 1));
  float length = Around(axis) + Length(axis, axis ? (Children(axis).size() + across - 1) / across : across);
  return {length, length, 0};
}

void Grid::Place(int axis) {
  auto children = Children(axis);
  auto across = size_t(std::max(columns, 1)), rows = (children.size() + across - 1) / across;
  // Only columns that are filled count for the alignment: two children in a grid of three are
  // centred as two.
  float start = Start(axis, Length(axis, axis ? rows : std::min(across, children.size())));
  for (size_t i = 0; i < children.size(); ++i) {
    // In three columns child 4 comes to row 1 and column 1, both counted from 0.
    size_t at = axis ? i / across : i % across;
    Put(*children[i].rect, axis, start + float(at) * (cell[axis] + spacing[axis]), cell[axis]);
  }
}

void Grid::AddSettings(std::vector<float>& to) const {
  for (float f : {float(columns), cell.x, cell.y, spacing.x, spacing.y}) to.push_back(f);
}

// ---- Fields

void Insets::Fields(FieldList& f) {
  f("left", &Insets::left)("bottom", &Insets::bottom)("right", &Insets::right)("top", &Insets::top);
}
void LayoutGroup::Fields(FieldList& f) { f("align", &LayoutGroup::align)("padding", &LayoutGroup::padding); }
// Static, so the base's fields must be added by an explicit call.
void Stack::Fields(FieldList& f) {
  LayoutGroup::Fields(f);
  f("vertical", &Stack::vertical)("spacing", &Stack::spacing)("controlWidth", &Stack::controlWidth);
  f("controlHeight", &Stack::controlHeight)("expandWidth", &Stack::expandWidth)("expandHeight", &Stack::expandHeight);
}
void Grid::Fields(FieldList& f) {
  LayoutGroup::Fields(f);
  f("columns", &Grid::columns)("cell", &Grid::cell)("spacing", &Grid::spacing);
}
void LayoutItem::Fields(FieldList& f) {
  f("minimum", &LayoutItem::minimum)("preferred", &LayoutItem::preferred)("flexible", &LayoutItem::flexible)(
      "ignore", &LayoutItem::ignore);
}
void Fitter::Fields(FieldList& f) { f("width", &Fitter::width)("height", &Fitter::height); }

}  // namespace engine
