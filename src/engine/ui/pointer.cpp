#include "engine/ui/pointer.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/platform/device.h"
#include "engine/platform/input.h"
#include "engine/scene/node.h"
#include "engine/ui/controls.h"
#include "engine/ui/painter.h"
#include "engine/ui/text.h"
#include "engine/ui/ui.h"

namespace engine {

namespace {

constexpr float kLooseFinger = 6;  // pixels that a finger trembles: no drag, even without a threshold
constexpr double kDoubleClick = 0.3;
constexpr Vec2 kOffScreen(-10000);

// A finger or a mouse button.
struct Pointer {
  PointerEvent event;
  std::vector<Ref<Node>> inside;  // the object under it and all above: they were told "enter"
  bool held = false, far = false, hasty = false;
  Ref<Node> pressed, grip;
  bool overAtStart = false;
};
std::map<int, Pointer> pointers;

// The last tap, on the interface or on the world.
struct {
  Ref<Node> on;
  std::string looks;
  Vec2 pos{0};
  double at = 0;     // when the finger was lifted
  double heard = 0;  // when the tap did something, and in which frame
  int frame = 0;
} lastTap;

bool Hears(const Node& node, PointerKind kind) {
  return std::ranges::any_of(node.Components(), [&](const Component* c) {
    return c->Running() && !c->Class().pointerCalls[size_t(kind)].empty();
  });
}

template <class... K>
Node* Nearest(Node* node, K... kinds) {
  while (node && !(Hears(*node, kinds) || ...)) node = node->Parent();
  return node;
}

Node* NearestPress(Node* node) { return Nearest(node, PointerKind::Down, PointerKind::Up, PointerKind::Click); }

// Every component of the object that handles it, in component order. One that throws doesn't stop the others.
void Send(Ref<Node> to, PointerKind kind, PointerEvent& e) {
  if (!to || !to->Active()) return;
  std::vector<Ref<Component>> components;
  for (Component* c : to->Components()) components.push_back(*c);
  for (auto& c : components) {
    if (!c || !c->Running()) continue;
    for (auto call : c->Class().pointerCalls[size_t(kind)]) try {
        if (c) call(*c, e);
      } catch (const std::exception& error) {
        LogError("{} of \"{}\": {}", c ? c->Class().name : "A control", to ? to->Name() : "", error.what());
      }
  }
}

// What was drawn there and is still a target, from the top. f returns whether to go on.
template <class F>
void EachHit(Vec2 at, F f) {
  auto hits = UiPainter::Get().Hits();
  for (size_t i = hits.size(); i > 0; --i) {
    const UiHit& hit = hits[i - 1];
    if (hit.Contains(at) && hit.graphic && hit.graphic->Running() && hit.graphic->hit && !f(hit.graphic->node()))
      return;
  }
}

Node* TopHit(Vec2 at) {
  Node* top = nullptr;
  EachHit(at, [&](Node& node) {
    top = &node;
    return false;
  });
  return top;
}

// Also what has vanished since the frame was drawn: the player aimed at it.
bool AnythingDrawn(Vec2 at) {
  return std::ranges::any_of(UiPainter::Get().Hits(), [&](const UiHit& hit) { return hit.Contains(at); });
}

// What the player knows an element by, also when the tap has made its row anew.
std::string LooksOf(const Node* element) {
  if (!element) return "";
  const auto caption = element->Below<Text>();
  return element->Name() + '\n' + (caption ? caption->Get() : "");
}

void Hover(Pointer& p, Node* now) {
  std::vector<Ref<Node>> inside;
  for (Node* n = now; n; n = n->Parent()) inside.push_back(*n);
  auto before = std::exchange(p.inside, inside);
  for (auto& n : before)
    if (std::ranges::find(inside, n) == inside.end()) Send(n, PointerKind::Exit, p.event);
  for (auto& n : inside)
    if (std::ranges::find(before, n) == before.end()) Send(n, PointerKind::Enter, p.event);
}

void PrepareDrag(Pointer& p) {
  constexpr auto kNearest = [](Node* n) {
    return Nearest(n, PointerKind::Drag, PointerKind::BeginDrag, PointerKind::EndDrag);
  };
  for (Ref<Node> n = kNearest(p.event.hit.get()); n; n = kNearest(n->Parent())) {
    p.event.threshold = true;
    p.event.declined = false;
    Send(n, PointerKind::PrepareDrag, p.event);
    if (!n) return;
    if (!p.event.declined) {
      p.grip = n;
      return;
    }
  }
}

void LeaveField(Node* hit) {
  auto field = ui::Focused();
  if (!field) return;
  for (Node* n = hit; n; n = n->Parent())
    if (n == &field->node()) return;
  field->Deactivate();
}

void Press(Pointer& p, Vec2 at, double when) {
  p.event.pos = p.event.pressPos = at;
  p.event.pressedAt = when;
  p.event.delta = Vec2(0);
  p.event.hit = TopHit(at);
  p.event.dragging = p.event.cancelled = false;
  p.held = true;
  p.hasty = ui::IsHasty(at, when);
  p.overAtStart = AnythingDrawn(at);
  p.far = false;
  p.pressed = p.grip = nullptr;
  if (p.hasty) return;
  if (p.event.button == PointerButton::Left) Hover(p, p.event.hit.get());
  LeaveField(p.event.hit.get());
  p.pressed = NearestPress(p.event.hit.get());
  bool again = p.pressed && lastTap.on == p.pressed && when - lastTap.at < kDoubleClick;
  p.event.clicks = again ? p.event.clicks + 1 : 1;
  Send(p.pressed, PointerKind::Down, p.event);
  PrepareDrag(p);
}

void Cancel(Pointer& p) {
  p.event.cancelled = true;
  Send(std::exchange(p.pressed, nullptr), PointerKind::Up, p.event);
  p.event.cancelled = false;
}

void Move(Pointer& p, Vec2 to) {
  if (to == p.event.pos) return;
  p.event.delta = to - p.event.pos;
  p.event.pos = to;
  p.event.hit = TopHit(to);
  if (p.event.button == PointerButton::Left) Hover(p, p.event.hit.get());
  if (!p.held || !p.grip) return;
  float way = glm::distance(to, p.event.pressPos), needed = p.event.threshold ? ui::TapSlack()
                                                            : p.event.id < 0  ? 0
                                                                              : kLooseFinger;
  if (!p.event.dragging) {
    if (way < needed) return;
    if (p.grip != p.pressed) Cancel(p);
    p.event.dragging = true;
    Send(p.grip, PointerKind::BeginDrag, p.event);
  }
  p.far |= way >= ui::TapSlack();
  Send(p.grip, PointerKind::Drag, p.event);
}

void Release(Pointer& p, Vec2 at, double when) {
  Move(p, at);
  p.held = false;
  p.event.delta = Vec2(0);
  Ref<Node> hit = p.event.hit = TopHit(at), pressed = p.pressed;
  Send(pressed, PointerKind::Up, p.event);
  const bool isTap = pressed ? !p.far : glm::distance(at, p.event.pressPos) < ui::TapSlack();
  if (isTap && !p.hasty && NearestPress(hit.get()) == pressed.get()) {
    lastTap = {pressed, LooksOf(pressed.get()), at, when, Clock::Real(), Clock::Frame()};
    Send(pressed, PointerKind::Click, p.event);
  }
  if (p.event.dragging) {
    Send(Nearest(hit.get(), PointerKind::Drop), PointerKind::Drop, p.event);
    Send(p.grip, PointerKind::EndDrag, p.event);
  }
  p.event.dragging = false;
}

// The system took the touch away: nothing is hit any more.
void TakeAway(Pointer& p) {
  p.event.pos = kOffScreen;
  p.event.hit = nullptr;
  p.held = false;
  Cancel(p);
  p.event.cancelled = true;
  if (p.event.dragging) Send(p.grip, PointerKind::EndDrag, p.event);
  p.event.cancelled = false;
  p.event.dragging = false;
}

void DispatchTouch(const Touch& t) {
  Pointer& p = pointers[t.finger];
  if (t.phase == TouchPhase::Began) {
    p.event.id = t.finger;
    return Press(p, t.pos, t.at);
  }
  if (!p.held) return;
  if (t.phase == TouchPhase::Moved || t.phase == TouchPhase::Still) return Move(p, t.pos);
  t.phase == TouchPhase::Ended ? Release(p, t.pos, t.at) : TakeAway(p);
  Hover(p, nullptr);
}

void DispatchMouse() {
  for (int button = 0; button < 3; ++button) {
    Pointer& p = pointers[MouseFinger(button)];
    p.event.id = MouseFinger(button);
    p.event.button = PointerButton(button);
    const Vec2 at = Input::MousePos();
    const double when = Input::MouseChangedAt(button);
    if (Input::MousePressed(button))
      Press(p, at, when);
    else
      Move(p, at);
    if (Input::MouseReleased(button) && p.held) Release(p, at, when);
  }
  if (Input::Wheel())
    for (Node* n = TopHit(Input::MousePos()); n; n = n->Parent())
      if (auto view = n->Get<ScrollView>(); view && view->Running()) return view->Wheel(Input::Wheel());
}

}  // namespace

void ui::Dispatch() {
  std::erase_if(pointers, [](const auto& p) { return p.first >= 0 && !p.second.held; });
  InputField::DispatchKeys();  // they were pressed before any touch of this frame
  for (const Touch& t : Input::Touches()) DispatchTouch(t);
  if (Input::HasMouse()) DispatchMouse();
}

float ui::TapSlack() { return std::max(20.f, Device::Dpi() / 16); }

bool ui::IsOver(int id) {
  const auto known = pointers.find(id);
  if (known != pointers.end() && known->second.held) return known->second.overAtStart;
  if (id < 0) return AnythingDrawn(Input::MousePos());
  for (const Touch& t : Input::Touches())  // asked before this frame's dispatch
    if (t.finger == id && t.phase == TouchPhase::Began) return AnythingDrawn(t.pos);
  return known != pointers.end() && known->second.overAtStart;
}

bool ui::IsHasty(Vec2 at, double when) {
  Node* hit = TopHit(at);
  // A row that has just been made anew is still the one that the finger came down on.
  if (hit && hit->Get<Graphic>()->HitSince() - when > kDoubleClick) return true;
  const bool unseen = Clock::Frame() <= lastTap.frame + 1;  // a window that opens may take long to be drawn
  const bool soon = when - lastTap.heard < kDoubleClick;
  if ((!soon && !unseen) || glm::distance(at, lastTap.pos) >= ui::TapSlack()) return false;
  const Node* now = NearestPress(hit);
  return lastTap.on ? now != lastTap.on.get() : LooksOf(now) != lastTap.looks;
}

std::vector<Ref<Node>> ui::HitAll(Vec2 at) {
  std::vector<Ref<Node>> all;
  EachHit(at, [&](Node& hit) {
    all.push_back(hit);
    return true;
  });
  return all;
}

Ref<Node> ui::HandlerAbove(Node& node, PointerKind kind) { return Nearest(&node, kind); }

}  // namespace engine
