// Talk. A line that begins with "." is a command, and its answer comes back as a line.
#include "net/records/chat_packet.h"
#include "standin/server/feature.h"

namespace {

void Say(World& world, const Hero& hero, uint8_t type, const std::string& text) {
  const QelChatPacket line{
      .Type = type, .Nation = hero.Nation, .SenderId = hero.SocketId, .Sender = hero.Name, .Message = text};
  world.TellZone(hero.zone, QelPacket(Opcode::Chat, line));
}

void OnChat(Server& server, Connection& client, QelByteBuffer& in) {
  const auto type = in.Get<uint8_t>();
  const auto text = in.Get<std::string>();
  Hero* hero = Played(client);
  if (!hero) return;
  if (!text.starts_with('.')) return Say(server.world, *hero, type, text);
  const QelChatPacket answer{.Type = QelChatType::General,
                             .SenderId = -1,
                             .Sender = "Server",
                             .Message = server.Execute(text.substr(1), hero)};
  server.Send(client, Opcode::Chat, answer);
}

void SayAloud(World& world, Hero& hero, Words words) { Say(world, hero, QelChatType::General, words[1]); }

const FeatureRegistration kChat({
    .routes = {{Opcode::Chat, OnChat}},
    .commands = {{"say", "TEXT", "it says this to its zone", SayAloud}},
});

}  // namespace
