/*
 * Carries hotkey profiles and skill souls, with the sub-opcode choosing between them. A load is
 * read block by block, so that a short message still yields the blocks that came.
 */
#include "net/records/skill_hotkey_message.h"

using namespace QelHotkeyDataType;

void QelSkillHotkeyMessage::Fields(QelRecordIo& io) {
  io(Sub);
  if (Sub == QelSkillHotkeyOpcode::SkillSoul && io.Has(2)) io.List<uint16_t>(Souls, 8);
  if (Sub != QelSkillHotkeyOpcode::Load) return;
  if (io.Reading()) return ReadBlocks(io.Body());
  io.Rows(Blocks, WireTypeCount);
}

void QelSkillHotkeyMessage::ReadBlocks(QelByteBuffer& body) {
  // Appends to Blocks, so the message must start out empty.
  while (Blocks.size() < WireTypeCount && !Truncated) {
    if (!body.Has(2)) {
      Truncated = true;
      return;
    }
    QelHotkeyBlock& block = Blocks.emplace_back();
    block.Type = body.Get<uint8_t>();
    const auto count = body.Get<uint8_t>();
    body.Rows(count, 4, [&] { block.Codes.push_back(body.Get<uint32_t>()); });
    // A cut block keeps the codes it got and ends the loop.
    Truncated = block.Codes.size() < count;
  }
}

void QelSkillHotkeyMessage::WriteSave(QelByteBuffer& body, const QelHotkeyProfileStore* store) {
  body.Put(uint8_t{QelSkillHotkeyOpcode::Save});
  for (uint8_t type = 0; type < WireTypeCount; ++type)
    body.Put(QelHotkeyBlock{type, store ? store->GetProfile(type) : std::vector<uint32_t>()});
}
