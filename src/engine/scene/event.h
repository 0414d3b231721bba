// Event<A...>: subscriptions that fall away with their owner. Main thread only.
//
//   client.OnChat.Set(*this, [this](const ChatLine& line) { Append(line); });
//   player.Changed.Set(*this, &QelStateBar::Refresh);     // a handler takes all arguments or none
#pragma once
#include "engine/scene/ref.h"

namespace engine {

class Component;

// Keeps a subscription of an owner that is no component; gives it up when destroyed.
class Token {
 public:
  Token() = default;
  explicit Token(std::shared_ptr<bool> alive) : _alive(std::move(alive)) {}
  Token(Token&&) = default;
  Token& operator=(Token&& other) {
    Reset();
    _alive = std::move(other._alive);
    return *this;
  }
  ~Token() { Reset(); }
  void Reset() {
    if (_alive) *_alive = false;
    _alive.reset();
  }

 private:
  std::shared_ptr<bool> _alive;
};

template <class... A>
class Event {
  template <class T>
  using Pass = std::conditional_t<std::is_reference_v<T>, T, const T&>;

 public:
  Event() = default;
  Event(const Event&) = delete;
  Event& operator=(const Event&) = delete;
  ~Event() { Release(_list); }

  // Replaces this owner's earlier handler and keeps its place in the order.
  template <class O, class F>
  void Set(O& owner, F handler) {
    for (Entry& e : Own())
      if (e.owner == &owner) {
        e.call = Bind(owner, std::move(handler));
        return;
      }
    Add(owner, std::move(handler));
  }
  template <class O, class F>
  void Add(O& owner, F handler) {
    Own().push_back({Ref<Object>(owner), nullptr, Bind(owner, std::move(handler))});
  }
  template <class F>
  [[nodiscard]] Token Listen(F handler) {
    auto alive = std::make_shared<bool>(true);
    Own().push_back({nullptr, alive, Bind(*this, std::move(handler))});
    return Token(std::move(alive));
  }
  void Drop(Object& owner) {
    std::erase_if(Own(), [&](const Entry& e) { return e.owner == &owner; });
  }
  void Clear() { Own().clear(); }
  // Somebody listens.
  bool Any() const { return _list && std::ranges::any_of(_list->entries, &Entry::Alive); }

  // Raises it to those who listen now, in the order in which they came; a dead owner's handler is skipped.
  void operator()(Pass<A>... arguments) const {
    if (!_list) return;
    Hold hold(_list);  // writers copy a list that is being raised; the event itself may be destroyed by a handler
    for (const Entry& e : hold.list->entries)
      if (e.Alive()) e.call(arguments...);
  }
  // The same, but a handler that throws doesn't cost the later ones their turn: `failed` gets the exception.
  void RaiseGuarded(auto failed, Pass<A>... arguments) const {
    if (!_list) return;
    Hold hold(_list);
    for (const Entry& e : hold.list->entries) {
      try {
        if (e.Alive()) e.call(arguments...);
      } catch (const std::exception& error) {
        failed(error);
      }
    }
  }

 private:
  struct Entry {
    Ref<Object> owner;
    std::shared_ptr<bool> token;
    std::function<void(Pass<A>...)> call;
    bool Alive() const { return token ? *token : bool(owner); }
  };
  struct List {
    int users = 1;
    std::vector<Entry> entries;
  };
  struct Hold {
    explicit Hold(List* l) : list(l) { ++l->users; }
    ~Hold() { Release(list); }
    List* list;
  };

  static void Release(List* list) {
    if (list && --list->users == 0) delete list;
  }

  // The list to write: without the dead, and not one that is being raised.
  std::vector<Entry>& Own() {
    if (!_list) _list = new List;
    if (_list->users > 1) {
      auto* copy = new List{1, _list->entries};
      Release(_list);
      _list = copy;
    }
    std::erase_if(_list->entries, [](const Entry& e) { return !e.Alive(); });
    return _list->entries;
  }

  template <class O, class F>
  static std::function<void(Pass<A>...)> Bind(O& owner, F handler) {
    if constexpr (std::is_member_function_pointer_v<F>) {
      return [&owner, handler]([[maybe_unused]] Pass<A>... a) {
        if constexpr (std::is_invocable_v<F, O&, Pass<A>...>)
          (owner.*handler)(a...);
        else
          (owner.*handler)();
      };
    } else if constexpr (std::is_invocable_v<F, Pass<A>...>) {
      return handler;
    } else {
      return [handler = std::move(handler)](Pass<A>...) mutable { handler(); };
    }
  }

  List* _list = nullptr;
};

}  // namespace engine
