#include "data/rows/character_rows.h"

#include "data/columns.h"

void Read(Columns& c, TABLE_TEXTS& r) {
  c.U("TextID", r.sTextID);
  c.S("TextString", r.strText);
}

void Read(Columns& c, TABLE_SOUND& r) {
  c.U("SoundID", r.nSoundID);
  c.S("FileName", r.strFileName);
  c.U("SoundType", r.bSoundType);
  c.U("SoundState", r.bSoundState);
}

void Read(Columns& c, TABLE_COMMAND_LIST& r) {
  c.U("Index", r.Index);
  c.S("Name", r.Name);
  c.S("Help", r.Help);
  c.U("Type", r.sType);
}

void Read(Columns& c, TABLE_LEVEL_UP& r) {
  c.I("Level", r.bLevel);
  c.D("Exp", r.nExp);
}
