// Rows of the tables about characters, effects, sounds and texts.
#pragma once

class Columns;

struct TABLE_TEXTS {
  uint16_t sTextID = 0;
  std::string strText;
};

struct TABLE_SOUND {
  uint32_t nSoundID = 0;
  std::string strFileName;
  uint8_t bSoundType = 0, bSoundState = 0;
};

struct TABLE_COMMAND_LIST {
  int32_t Index = 0;
  std::string Name, Help;
  uint16_t sType = 0;
};

struct TABLE_LEVEL_UP {
  uint8_t bLevel = 0;
  uint64_t nExp = 0;
};

void Read(Columns& c, TABLE_TEXTS& r);
void Read(Columns& c, TABLE_SOUND& r);
void Read(Columns& c, TABLE_COMMAND_LIST& r);
void Read(Columns& c, TABLE_LEVEL_UP& r);
