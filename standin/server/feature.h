// A feature of the servers is one file in standin/features/, with its routes, commands, state and tick:
//
//   struct Savings {
//     int32_t coins = 0;
//   };
//   void OnDeposit(World& world, Hero& hero, QelByteBuffer& in) { hero.State<Savings>().coins += in.Get<int32_t>(); }
//   void Rob(World& world, Hero& hero, Words words) { hero.State<Savings>().coins -= Number(words[1]); }
//
//   const FeatureRegistration kBank({
//       .routes = {{Opcode::Bank, QelBankOpcode::Deposit, OnDeposit}},
//       .commands = {{"rob", "COINS", "takes them from its savings", Rob}},
//       .tick = PayInterest,
//   });
//
// State that belongs to no character is a variable of the file. What is to happen later goes to World::After.
#pragma once
#include "net/wire/request_codes.h"
#include "net/wire/sub_opcodes.h"
#include "standin/server/commands.h"
#include "standin/server/routes.h"
#include "standin/server/server.h"
#include "standin/world/actions.h"

struct Feature {
  std::vector<Route> routes;
  std::vector<Command> commands;
  void (*start)(World&) = nullptr;           // once, before anybody connects
  void (*tick)(World&) = nullptr;            // every World::kTickSeconds
  void (*entered)(World&, Hero&) = nullptr;  // its player has come into the game
  void (*arrived)(World&, Hero&) = nullptr;  // its client has loaded a zone, also the first
  void (*left)(World&, Hero&) = nullptr;     // its player has left the game
  void (*renamed)(Server&, Hero&, const std::string& before) = nullptr;
  void (*reclassed)(World&, Hero&, uint16_t before) = nullptr;  // has another class, maybe while nobody plays it
  bool (*talkedTo)(World&, Hero&, const Npc&) = nullptr;        // true: this NPC is the feature's, and has answered
  void (*killed)(World&, Hero&, const Npc&) = nullptr;          // a monster, by the hero's blow
};

struct FeatureRegistration {
  explicit FeatureRegistration(Feature feature);
};

const std::vector<Feature>& Features();
