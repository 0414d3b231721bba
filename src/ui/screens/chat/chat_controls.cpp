/*
 * Finds the text, buttons, toggles and edit field of a chat layout, builds the ones that are
 * missing and sets them to a state in which they work. The Find functions only look, the Ensure
 * functions reuse what is there before they create, and the Harden functions overwrite settings
 * such as hit testing and interactability. The edit field has an order: get it from
 * EnsureEditInput, narrow it once for the send button if need be, then harden it. BuildPlainWindow
 * makes a complete window from the same helpers.
 */
#include "ui/screens/chat/chat_controls.h"

#include "boot/pack.h"
#include "boot/ui_fonts.h"
#include "engine/base/text.h"
#include "engine/gpu/texture.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/optional_element.h"
#include "ui/core/kit/panel.h"
#include "ui/core/safe_area.h"
#include "ui/core/uif/ui_element.h"
#include "ui/screens/chat/chat_text.h"

namespace {

constexpr Color kFieldColor{0.02f, 0.03f, 0.05f, 0.85f};
constexpr float kFieldHeight = 22, kTextSize = 22;
constexpr float kRoomForSend = 56;
constexpr Vec2 kPlainMargin{8, 72};

Node& AddElement(Node& parent, std::string_view name, const Place& place) {
  Node& element = Node::Create(name, &parent);
  place.Put(element.Add<UiRect>());
  return element;
}

// The negative width is relative to the stretched anchors: a margin of 8 gives -16, so the element
// is 16 narrower than its parent.
constexpr Place AlongBottom(float above, float margin) {
  return {.min = {0, 0}, .max = {1, 0}, .pivot = {0.5f, 0}, .pos = {0, above}, .size = {-2 * margin, kFieldHeight}};
}

Text& AddFieldText(InputField& input, std::string_view name, float verticalInset = 1) {
  auto& text = AddElement(input.node(), name, Stretched(6, verticalInset, 6, verticalInset)).Add<Text>();
  text.align = Align::Left;
  return text;
}

// Can run repeatedly on one field, since children are created only where missing. An existing text
// keeps its font, while the placeholder's wording and look are set anew each time.
void EnsureTextChildren(InputField& input) {
  if (!input.text) input.text = AddFieldText(input, "Text");
  Text& text = *input.text;
  if (!text.font) text.font = QelUiFonts::Default();
  // Without rich text, typed markup stays visible as typed. Without hits, a press goes through to
  // the field's background.
  text.hit = text.rich = false;
  text.color = kWhite;
  text.size = kTextSize;

  if (!input.placeholder) input.placeholder = AddFieldText(input, "Placeholder");
  Text& hint = *input.placeholder;
  hint.Set("Type here…");
  hint.font = QelUiFonts::Default();
  hint.size = kTextSize;
  hint.style = FontStyle::Italic;
  hint.color = kWhite.WithAlpha(0.4f);
  hint.hit = false;
}

// A graphic that is already there becomes the background, so the layout's own picture is kept and
// only tinted.
InputField& CreateInputOn(Node& element) {
  if (!element.Get<Graphic>()) element.Add<TexImage>();
  auto ground = element.Get<Graphic>();
  ground->color = kFieldColor;
  ground->hit = true;
  auto& input = element.Add<InputField>();
  input.target = ground;
  return input;
}

// Searches depth first, starting with the node itself, and also accepts names that merely end in
// "_edit0".
Ref<Node> FindEditByName(Node& node) {
  if (node.Named("edit0", Case::Ignore) || EndsFold(node.Name(), "_edit0")) return node;
  for (Node* child : node.Children())
    if (auto found = FindEditByName(*child)) return found;
  return nullptr;
}

// Tries two places for the texture. The cut-out applies only when one loads; otherwise a plain
// colour keeps the button visible.
Node& MakeSendButton(Node& root) {
  constexpr Rect kFace{{0.646484375f, 0.681640625f}, {0.189453125f, 0.056640625f}};
  Node& send = AddElement(root, "btn_send", Pinned({1, 0}, {-4, 22}, 50, 22));
  auto& face = send.Add<TexImage>();
  face.texture = QelPack::Load<Texture>("UI/KaChat/textures/ui_ka_statebar");
  if (!face.texture) face.texture = QelPack::Load<Texture>("UI/KaStateBar/textures/ui_ka_statebar");
  if (face.texture)
    face.uv = kFace;
  else
    face.color = {0.35f, 0.28f, 0.12f, 0.95f};
  Panel(send, face).AddLabel("Label", Stretched(), "Send", {.text = kWhite, .style = FontStyle::Bold});
  return send;
}

}  // namespace

// Several elements may share an id. The first active one with a text wins; failing that, the first
// element's text is returned though hidden, or null if it has none.
Ref<Text> ChatControls::FindText(Node& root, std::string_view id) {
  const auto elements = FindElements(root, id);
  for (const auto& element : elements)
    if (auto text = element->Get<Text>(); text && element->Active()) return text;
  return elements.empty() ? nullptr : elements.front()->Get<Text>();
}

Ref<Button> ChatControls::FindButton(Node& root, std::string_view id) {
  return PartBelow<Button>(FindElement(root, id));
}

Ref<Toggle> ChatControls::FindToggle(Node& root, std::string_view id) { return PartOf<Toggle>(FindElement(root, id)); }

// Labels would otherwise catch the press meant for the control's own graphic.
void ChatControls::HardenSelectable(Control& control) {
  control.interactable = true;
  if (auto graphic = control.node().Get<Graphic>()) graphic->hit = true;
  control.node().Each<Text>([](Text& text) { text.hit = false; });
}

// The chat window calls this at every focus as well as at binding, so each step must bear
// repetition.
void ChatControls::HardenInput(InputField& input) {
  input.interactable = true;
  input.readOnly = input.lines = false;
  input.limit = QelChatText::kMostTyped;
  EnsureTextChildren(input);
  if (!input.target) input.target = input.node().Get<Graphic>();
  if (input.target) {
    input.target->hit = true;
    // If the target shares its node with a text, this colour would tint the letters, so it is left
    // as it is.
    if (!input.target->node().Get<Text>()) input.target->color = kFieldColor;
  }
  if (UiRect& rect = *input.node().rect; rect.Local().size.y < kFieldHeight) rect.SetLength(Axis::Y, kFieldHeight);
  // A group above that is not interactable or lets hits through would disable the field despite
  // the settings made here.
  if (auto group = input.node().Above<CanvasGroup>()) group->interactable = group->blocksHits = true;
}

// Looks by element id, then by node name, and only then creates a field. The new one is registered
// under the same id, so that a later search finds it instead of adding a second.
InputField& ChatControls::EnsureEditInput(Node& root) {
  auto element = FindElement(root, "edit0");
  if (!element) element = FindEditByName(root);
  if (!element) {
    element = AddElement(root, "edit0", AlongBottom(28, 8));
    element->Add<QelUiElement>().Set("edit0", "edit");
  }
  auto input = element->Get<InputField>();
  return input ? *input : CreateInputOn(*element);
}

// A field stretched across its parent gets its right edge moved in to at least 56, so an offset of
// -8 becomes -56 and a second call changes nothing. A field of fixed width loses 56 on every call,
// down to 120: 300 becomes 244, and 150 becomes 120. The caller must therefore narrow it only
// once.
void ChatControls::ShrinkEditForSend(InputField& input) {
  UiRect& rect = *input.node().rect;
  if (rect.AnchorMin().x < 0.01f && rect.AnchorMax().x > 0.99f)
    rect.SetOffsets(rect.OffsetMin(), {std::min(rect.OffsetMax().x, -kRoomForSend), rect.OffsetMax().y});
  else if (rect.Size().x > 80)
    rect.SetSize({std::max(rect.Size().x - kRoomForSend, 120.f), rect.Size().y});
}

Button& ChatControls::EnsureSendButton(Node& root) {
  auto there = QelSafeArea::Find(root, "btn_send");
  return (there ? *there : MakeSendButton(root)).Need<Button>();
}

// Scroll behaviour is set on each call, but a view that has a bar keeps it, so repeated binding
// adds no second one.
void ChatControls::EnsureChatScrollbar(ScrollView& scroll) {
  scroll.wheel = 36;
  scroll.inertia = true;
  if (scroll.bar) return;
  Node& track =
      AddElement(scroll.node(), "ChatScrollbar", {.min = {1, 0}, .max = {1, 1}, .pivot = {1, 0.5f}, .size = {16, 0}});
  track.Add<Image>().color = kBlack.WithAlpha(0.45f);
  auto& handle = AddElement(track, "Handle", Stretched(2, 2, 2, 2)).Add<Image>();
  handle.color = {0.86f, 0.74f, 0.38f, 0.95f};
  auto& bar = track.Add<Scrollbar>();
  bar.handle = *handle.node().rect;
  bar.target = handle;
  scroll.bar = bar;
}

// The field covers the heights from 4 to 26, and the log's inset of 28 keeps its lines clear of
// it. The placeholder is left to HardenInput.
ChatControls::PlainWindow ChatControls::BuildPlainWindow(Node& canvas) {
  Node& root = AddElement(canvas, "ChatHud", Pinned({0, 0}, kPlainMargin, 360, 168));
  root.Add<Image>().color = {0.04f, 0.05f, 0.07f, 0.72f};
  auto& log = AddElement(root, "Log", Stretched(6, 6, 6, 28)).Add<Text>();
  log.size = kTextSize;
  log.rich = true;
  log.hit = false;
  Node& field = AddElement(root, "edit0", AlongBottom(4, 6));
  field.Add<Image>();
  auto& input = field.Add<InputField>();
  input.text = AddFieldText(input, "Text", 2);
  return {.root = root, .log = log, .input = input};
}
