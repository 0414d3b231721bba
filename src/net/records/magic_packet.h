#pragma once
#include "engine/base/math.h"
#include "kit/engine.h"
#include "net/wire/byte_buffer.h"

// A step of somebody's skill: it begins, flies, works or fails.
struct QelMagicPacket {
  uint8_t Sub = 0;  // QelMagicOpcode; travels before the rest
  uint32_t SkillId = 0;
  int16_t CasterId = 0, TargetId = 0;
  std::array<int16_t, 9> Data{};  // missing ones are 0

  Vec3 Place() const { return {Data[0], Data[1], Data[2]}; }  // of skills that aim at the ground
  int16_t RemainingSec() const { return Data[3]; }            // of a buff
  int16_t FailCode() const { return Data[3]; }                // QelSkillFailMsg
  int16_t FasterPercent() const { return Data[8]; }           // that its caster's soul gems save

  void Fields(QelRecordIo& io) {
    io(SkillId, CasterId, TargetId);
    for (int16_t& word : Data)
      if (io.Has(4)) io.As<int32_t>(word);
  }
};
