// Event<A...>: subscriptions that fall away with their owner. Main thread only.
//
//   GameEvents().OnChat.Set(*this, [this](const QelChatPacket& line) { Append(line); });
//   player.Changed.Set(*this, &QelChaoticExchangeScreen::Repaint);  // a handler takes all arguments or none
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

namespace detail {

// The part of an event that doesn't depend on its arguments. The game has hundreds of kinds of event, and every source
// that named one would otherwise compile a list of its own for it.
class Subscriptions {
 public:
  Subscriptions() = default;
  Subscriptions(const Subscriptions&) = delete;
  Subscriptions& operator=(const Subscriptions&) = delete;
  ~Subscriptions();

  void Drop(Object& owner);
  void Clear();
  bool Any() const;  // somebody listens

 protected:
  struct Handler {
    virtual ~Handler() = default;
  };
  struct Entry {
    Ref<Object> owner;
    std::shared_ptr<bool> token;
    std::shared_ptr<Handler> handler;
    bool Alive() const { return token ? *token : bool(owner); }
  };
  struct List {
    int users = 1;
    std::vector<Entry> entries;
  };
  // Keeps a list while it is raised: writers then copy it, and a handler may destroy the event itself.
  struct Hold {
    explicit Hold(List* held) : list(held) { ++held->users; }
    ~Hold() {
      if (--list->users == 0) Free(list);
    }
    List* list;
  };

  // These take over the handler.
  void Replace(Object& owner, Handler*);
  void Append(Object& owner, Handler*);
  Token AppendWithToken(Handler*);

  List* _list = nullptr;

 private:
  static void Free(List*);
  std::vector<Entry>& Writable();
};

}  // namespace detail

template <class... A>
class Event : public detail::Subscriptions {
  template <class T>
  using Pass = std::conditional_t<std::is_reference_v<T>, T, const T&>;

 public:
  // Replaces this owner's earlier handler and keeps its place in the order.
  template <class O, class F>
  void Set(O& owner, F handler) {
    Replace(owner, Bind(owner, std::move(handler)));
  }
  template <class O, class F>
  void Add(O& owner, F handler) {
    Append(owner, Bind(owner, std::move(handler)));
  }
  template <class F>
  [[nodiscard]] Token Listen(F handler) {
    return AppendWithToken(new Function<F>(std::move(handler)));
  }

  // Raises it to those who listen now, in the order in which they came; a dead owner's handler is skipped.
  void operator()(Pass<A>... arguments) const {
    if (!_list) return;
    Hold hold(_list);
    for (const Entry& entry : hold.list->entries)
      if (entry.Alive()) static_cast<Callable&>(*entry.handler).Call(arguments...);
  }
  // The same, but a handler that throws doesn't cost the later ones their turn: `failed` gets the exception.
  void RaiseGuarded(auto failed, Pass<A>... arguments) const {
    if (!_list) return;
    Hold hold(_list);
    for (const Entry& entry : hold.list->entries) {
      try {
        if (entry.Alive()) static_cast<Callable&>(*entry.handler).Call(arguments...);
      } catch (const std::exception& error) {
        failed(error);
      }
    }
  }

 private:
  struct Callable : Handler {
    virtual void Call(Pass<A>...) = 0;
  };
  template <class F>
  struct Function final : Callable {
    explicit Function(F given) : function(std::move(given)) {}
    void Call([[maybe_unused]] Pass<A>... arguments) override {
      if constexpr (requires { function(arguments...); })
        function(arguments...);
      else
        function();
    }
    F function;
  };
  template <class O, class F>
  struct Method final : Callable {
    Method(O& givenOwner, F given) : owner(givenOwner), method(given) {}
    void Call([[maybe_unused]] Pass<A>... arguments) override {
      if constexpr (requires { (owner.*method)(arguments...); })
        (owner.*method)(arguments...);
      else
        (owner.*method)();
    }
    O& owner;
    F method;
  };

  template <class O, class F>
  static Handler* Bind([[maybe_unused]] O& owner, F handler) {
    if constexpr (std::is_member_function_pointer_v<F>)
      return new Method<O, F>(owner, handler);
    else
      return new Function<F>(std::move(handler));
  }
};

}  // namespace engine
