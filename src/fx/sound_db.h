// The sounds of the game's tables, by their numbers.
#pragma once
#include "engine/media/audio.h"
#include "kit/engine.h"

struct QelSoundRecord {
  enum Kind : uint8_t { Flat = 0, Music = 2 };  // all others sound where they are played

  int32_t Id = 0;
  std::string File;      // as the table has it
  std::string ClipPath;  // the asset
  uint8_t Type = Flat;
  int NumInst = 4;  // this many may sound at once
  std::shared_ptr<SoundClip> Clip;
};

namespace QelSoundDb {

const QelSoundRecord* Find(int32_t id);
std::shared_ptr<SoundClip> GetClip(int32_t id);         // one warning for each that is missing
std::string ToResourcePath(std::string_view fileName);  // "Snd\UI\Click.OGG" -> "Sound/ui/click"
void EnsureLoaded();
void Invalidate();

}  // namespace QelSoundDb
