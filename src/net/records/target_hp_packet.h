/*
 * Describes hit point changes, a marked unit and a list of hostile flags, of which a message
 * carries the one its Sub names.
 */
#pragma once
#include "net/wire/byte_buffer.h"

// How a unit's hit points stand after something happened to it.
struct QelTargetHpPacket {
  int16_t TargetId = 0;
  bool Echo = false;
  int32_t HpMax = 0, Hp = 0, HpChange = 0;
  bool IsTarget = false;
  uint32_t NameColor = 0;
  bool HpVisible = false, SearchDrop = false;
  bool HasSkills = false;  // the two below came too
  std::vector<uint32_t> Skills;
  std::array<uint8_t, 5> Progress{};

  // Turns a loss into a positive number. Widening first matters, as negating the lowest 32-bit
  // value would overflow.
  int16_t Damage() const { return wire::Nearest<int16_t>(-int64_t{HpChange}); }
  void Fields(QelRecordIo& io);
};

// Three bytes on the wire, the row size QelTargetHpMessage passes.
struct QelTargetFlag {
  int16_t SocketId = 0;
  bool Hostile = false;
  void Fields(QelRecordIo& io) { io(SocketId, Hostile); }
};

enum class QelTargetHpOpcode : uint8_t { Damage = 1, Mark = 2, HostileList = 3 };

struct QelTargetHpMessage {
  QelTargetHpOpcode Sub{};
  QelTargetHpPacket Damage;
  int16_t MarkSid = 0;
  std::vector<QelTargetFlag> Hostile;
  void Fields(QelRecordIo& io);
};
