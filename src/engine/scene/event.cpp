/*
 * Keeps an event's handlers in a counted list, which a writer copies first if a raise is still
 * reading it. An entry counts as long as its owner or token lives; dead ones are swept out by the
 * next write.
 */
#include "engine/scene/event.h"

namespace engine::detail {

Subscriptions::~Subscriptions() {
  if (_list && --_list->users == 0) Free(_list);
}

void Subscriptions::Free(List* list) { delete list; }

// The list without the dead, and never one that is being raised.
std::vector<Subscriptions::Entry>& Subscriptions::Writable() {
  if (!_list) _list = new List;
  if (_list->users > 1) {
    // Gives up the event's share only: the Hold of the raise still counts and frees the old list
    // when it ends.
    --_list->users;
    _list = new List{.entries = _list->entries};
  }
  std::erase_if(_list->entries, [](const Entry& entry) { return !entry.Alive(); });
  return _list->entries;
}

void Subscriptions::Replace(Object& owner, Handler* handler) {
  for (Entry& entry : Writable()) {
    if (entry.owner != &owner) continue;
    // A raise under way reads another list by now, whose entry still shares the old handler, so a
    // handler may replace itself while it runs.
    entry.handler.reset(handler);
    return;
  }
  Append(owner, handler);
}

void Subscriptions::Append(Object& owner, Handler* handler) {
  Writable().push_back({.owner = owner, .handler = std::shared_ptr<Handler>(handler)});
}

Token Subscriptions::AppendWithToken(Handler* handler) {
  auto alive = std::make_shared<bool>(true);
  Writable().push_back({.token = alive, .handler = std::shared_ptr<Handler>(handler)});
  return Token(std::move(alive));
}

void Subscriptions::Drop(Object& owner) {
  std::erase_if(Writable(), [&](const Entry& entry) { return entry.owner == &owner; });
}

void Subscriptions::Clear() { Writable().clear(); }

bool Subscriptions::Any() const { return _list && std::ranges::any_of(_list->entries, &Entry::Alive); }

}  // namespace engine::detail
