// Routes hand what the game server says to whom it concerns. They run before the handlers of any window.
//
//   on.OnWarpList.Set(session, ToWindow(&QelWarpScreen::Show));           // as soon as the HUD is shown
//   on.OnLetter.Set(session, ToHud(QelLetterHud::Accept));                // the same, to any function
//   on.OnUserTag.Set(session, ToLive(&QelUserWorld::HandleTag));          // when there is such an object
//   on.OnNpcMove.Set(session, ToWorld(&QelNpcWorld::HandleNpcMove));      // made when it is first needed
//   on.OnGoldChange.Set(session, ToState(&QelPlayerState::ApplyGold));    // a state model
#pragma once
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/core/root/game_ui.h"
#include "world/world_bootstrap.h"

void SetCharacterRoutes(QelNetSession&);
void SetWorldRoutes(QelNetSession&);
void SetCombatRoutes(QelNetSession&);
void SetNpcRoutes(QelNetSession&);
void SetSocialRoutes(QelNetSession&);
void SetTradeRoutes(QelNetSession&);

template <class F>
auto ToHud(F handle) {
  return [handle]<class... A>(const A&... a) requires std::invocable<F, const A&...> {
    QelGameUi::OnceShown([=] { handle(a...); });
  };
}
template <class T, class... P>
auto ToWindow(void (T::*handle)(P...)) {
  return ToHud([handle](const std::remove_cvref_t<P>&... a) {
    if (T* window = T::Instance()) (window->*handle)(a...);
  });
}
template <class T, class... P>
auto ToLive(void (T::*handle)(P...)) {
  return [handle](P... a) {
    if (T* there = T::Instance()) (there->*handle)(a...);
  };
}
template <class T, class... P>
auto ToWorld(void (T::*handle)(P...)) {
  return [handle](P... a) { (T::Ensure().*handle)(a...); };
}
template <class T, class... P>
auto ToState(void (T::*handle)(P...)) {
  return [handle](P... a) { (T::Current().*handle)(a...); };
}

// An answer may come after a reconnect, so it looks for the client when it is given.
template <class... P, class... A>
void Request(void (QelGameClient::*send)(P...), A... a) {
  if (auto* game = GameClient(Gate::Connected)) (game->*send)(P(a)...);
}

inline QelPlayerState& Player() { return QelPlayerState::Current(); }
inline bool IsSelf(int16_t socketId) { return socketId == Player().SocketId; }

// A component of the own character's body, when it stands in the world.
template <class T>
Ref<T> OfPlayer() {
  auto* world = QelWorldBootstrap::Instance();
  return world && world->LocalPlayer ? world->LocalPlayer->Get<T>() : nullptr;
}
