// One live instance of a component class.
//
//   class QelNotify : public Component, public Singleton<QelNotify> { ... };
//   QelNotify::Ensure().Show("Letters", text);          // made on first use, on an object of its own that stays
//   QelChatHud::Ensure(&hudRoot);                       // or on a host
//   if (auto* chat = QelChatHud::Instance()) chat->Hide();
#pragma once
#include "engine/scene/node.h"
#include "engine/scene/scenes.h"

template <class T>
class Singleton {
 public:
  using Mixin = Singleton;

  static T* Instance() { return _instance.get(); }

  static T& Ensure(engine::Node* host = nullptr) {
    if (T* there = Instance()) return *there;
    if (!host) {
      host = &engine::Node::Create(engine::ClassOf<T>().name);
      engine::Scenes::Keep(*host);
    } else {
      _host = host;
    }
    T& made = host->template Add<T>();
    if (!Instance()) _instance = made;  // an inactive host: its created callback comes later
    return *Instance();
  }

  // A second one goes again: with its object, or alone when it sits on the host.
  static void BeforeCreated(T& made) {
    if (!_instance) _instance = made;
    if (_instance == &made) return;
    if (_host == &made.node())
      engine::Destroy(made);
    else
      engine::Destroy(made.node());
  }
  static void AfterDestroyed(T& gone) {
    if (_instance == &gone) _instance = nullptr;
  }

 private:
  static inline engine::Ref<T> _instance;
  static inline engine::Ref<engine::Node> _host;
};
