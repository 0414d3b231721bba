// What a client saves on the server, and asks for again at the next start.
#include "model/skills/skill_database.h"
#include "net/records/skill_hotkey_message.h"
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"

namespace {

// As its client sent them; empty when it never did.
struct Saved {
  std::vector<uint8_t> hotkeys;
};

// A full set of profiles, of which only the bar's own holds something.
std::vector<uint8_t> ProfilesWith(const std::vector<uint32_t>& codes) {
  QelByteBuffer profiles;
  for (uint8_t type = 0; type < QelHotkeyDataType::WireTypeCount; ++type)
    profiles.Put(QelHotkeyBlock{type, type == QelHotkeyDataType::Profile1 ? codes : std::vector<uint32_t>()});
  const auto bytes = profiles.GetBytes(profiles.Remaining());
  return {bytes.begin(), bytes.end()};
}

// A character that has been played has its skills on the first two pages, each with a potion last.
std::vector<uint32_t> StartingBar(const Hero& hero) {
  constexpr uint32_t kDrinkRed = 450001, kDrinkBlue = 450002;
  constexpr int kSlots = 4;
  if (hero.Level <= 1) return {};
  const uint32_t own = hero.ClassId * 1000;
  const uint32_t skills[] = {own + 1, own + 2, own + 3, kDrinkRed, own + 4, own + 5, own + 8, kDrinkBlue};
  std::vector<uint32_t> codes;
  for (int place = 0; place < std::ssize(skills); ++place)
    if (QelSkillDatabase::Find(skills[place]))
      codes.push_back(QelHotkeySlotCode::Encode(place / kSlots, place % kSlots, skills[place]));
  return codes;
}

std::vector<uint8_t> Rest(QelByteBuffer& in) {
  const auto bytes = in.GetBytes(in.Remaining());
  return {bytes.begin(), bytes.end()};
}

// The settings of an account or a character: there are none.
void OnClientData(Server& server, Connection& client, QelByteBuffer& in) {
  server.Send(client, Opcode::ClientData, QelClientDataOpcode::Load, in.Get<uint8_t>(), std::array<uint8_t, 4000>{});
}

void OnSaveHotkeys(Server&, Connection& client, QelByteBuffer& in) { HeroOf(client).State<Saved>().hotkeys = Rest(in); }

void SendHotkeys(World& world, Hero& hero) {
  QelPacket message(Opcode::SkillHotkey, QelSkillHotkeyOpcode::Load);
  message.Body.Append(hero.State<Saved>().hotkeys);
  world.Tell(hero, message);
}

void OnLoadHotkeys(World& world, Hero& hero, QelByteBuffer&) {
  auto& saved = hero.State<Saved>().hotkeys;
  if (saved.empty()) saved = ProfilesWith(StartingBar(hero));
  SendHotkeys(world, hero);
}

// The skills of all classes are numbered alike, so each on the bar gives way to the new class's with its number.
void ReplaceSkills(World& world, Hero& hero, uint16_t classBefore) {
  auto& saved = hero.State<Saved>().hotkeys;
  if (saved.empty()) return;  // its client asks for the first ones when it enters
  QelByteBuffer before, after;
  before.Append(saved);
  while (before.Remaining() > 0) {
    auto block = before.Get<QelHotkeyBlock>();
    for (uint32_t& code : block.Codes)
      if (code % QelHotkeySlotCode::SkillIdLimit < QelSkillDatabase::UsableItemSkillIdMin)
        code += (hero.ClassId - classBefore) * 1000;
    after.Put(block);
  }
  saved = Rest(after);
  SendHotkeys(world, hero);
}

void OnSkillSouls(Server& server, Connection& client, QelByteBuffer&) {
  server.Send(client, Opcode::SkillHotkey, QelSkillHotkeyOpcode::SkillSoul, uint16_t{0});
}

void SetHotkeys(Server& server, Words words) {
  Hero* hero = server.FindHero(words[1]);
  if (!hero) throw Wrong(words[1]);
  std::vector<uint32_t> codes;
  for (const Word& code : words.subspan(2)) codes.push_back(Number<uint32_t>(code));
  hero->State<Saved>().hotkeys = ProfilesWith(codes);
}

// Those of the bar itself, without empty places.
std::string TellHotkeys(Server& server, Words) {
  QelByteBuffer profiles;
  profiles.Append(server.Subject().State<Saved>().hotkeys);
  std::set<uint32_t> codes;
  while (profiles.Remaining() > 0) {
    const auto block = profiles.Get<QelHotkeyBlock>();
    if (block.Type == QelHotkeyDataType::Profile1) codes.insert(block.Codes.begin(), block.Codes.end());
  }
  codes.erase(0);
  return fmt::format("{}", fmt::join(codes, " "));
}

const FeatureRegistration kSavedSettings({
    .routes =
        {
            {Opcode::ClientData, QelClientDataOpcode::Load, OnClientData},
            {Opcode::SkillHotkey, QelSkillHotkeyOpcode::Save, OnSaveHotkeys},
            {Opcode::SkillHotkey, QelSkillHotkeyOpcode::Load, OnLoadHotkeys},
            {Opcode::SkillHotkey, QelSkillHotkeyOpcode::SkillSoul, OnSkillSouls},
        },
    .commands =
        {
            {"hotkeys", "NAME [CODE]...", "replaces its saved hotkeys, as another device would", SetHotkeys},
            {"saved-hotkeys", "", "the codes of its bar", TellHotkeys},
        },
    .reclassed = ReplaceSkills,
});

}  // namespace
