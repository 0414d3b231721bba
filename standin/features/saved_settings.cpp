// What a client saves on the server, and asks for again at the next start.
#include "net/records/genie_wire.h"
#include "net/records/skill_hotkey_message.h"
#include "standin/server/feature.h"

namespace {

// As its client sent them; empty when it never did.
struct Saved {
  std::vector<uint8_t> hotkeys;
  std::vector<uint8_t> autoHunt;
};

std::vector<uint8_t> Rest(QelByteBuffer& in) {
  const auto bytes = in.GetBytes(in.Remaining());
  return {bytes.begin(), bytes.end()};
}

// The settings of an account or a character: there are none.
void OnClientData(Server& server, Connection& client, QelByteBuffer& in) {
  server.Send(client, Opcode::ClientData, QelClientDataOpcode::Load, in.Get<uint8_t>(), std::array<uint8_t, 4000>{});
}

void OnSaveHotkeys(Server&, Connection& client, QelByteBuffer& in) { HeroOf(client).State<Saved>().hotkeys = Rest(in); }

void OnLoadHotkeys(Server& server, Connection& client, QelByteBuffer&) {
  const auto& saved = HeroOf(client).State<Saved>().hotkeys;
  QelPacket answer(Opcode::SkillHotkey, QelSkillHotkeyOpcode::Load);
  for (uint8_t type = 0; saved.empty() && type < QelHotkeyDataType::WireTypeCount; ++type)
    answer.Body.Put(QelHotkeyBlock{type, {}});
  answer.Body.Append(saved);
  client.Send(std::move(answer), server.faults);
}

void OnSkillSouls(Server& server, Connection& client, QelByteBuffer&) {
  server.Send(client, Opcode::SkillHotkey, QelSkillHotkeyOpcode::SkillSoul, uint16_t{0});
}

void OnSaveAutoHunt(Server&, Connection& client, QelByteBuffer& in) {
  HeroOf(client).State<Saved>().autoHunt = Rest(in);
}

void OnLoadAutoHunt(Server& server, Connection& client, QelByteBuffer&) {
  const auto& saved = HeroOf(client).State<Saved>().autoHunt;
  QelPacket answer(Opcode::Zever, QelGenieOpcode::InfoRequest, QelGenieOpcode::LoadOptions);
  if (saved.empty()) answer.Body.Put(QelGenieWire());
  answer.Body.Append(saved);
  client.Send(std::move(answer), server.faults);
}

const FeatureRegistration kSavedSettings({
    .routes =
        {
            {Opcode::ClientData, QelClientDataOpcode::Load, OnClientData},
            {Opcode::SkillHotkey, QelSkillHotkeyOpcode::Save, OnSaveHotkeys},
            {Opcode::SkillHotkey, QelSkillHotkeyOpcode::Load, OnLoadHotkeys},
            {Opcode::SkillHotkey, QelSkillHotkeyOpcode::SkillSoul, OnSkillSouls},
            {Opcode::Zever, QelGenieOpcode::InfoRequest, QelGenieOpcode::SaveOptions, OnSaveAutoHunt},
            {Opcode::Zever, QelGenieOpcode::InfoRequest, QelGenieOpcode::LoadOptions, OnLoadAutoHunt},
        },
});

}  // namespace
