// QelNpcCatalog: the name, look and mark of each kind of NPC or monster.
//
//   const std::string name = QelNpcCatalog::TryGetNpcName(record.ProtoId, record.PictureId);
//   if (int32_t look = QelNpcCatalog::TryGetLookId(record.ProtoId, record.PictureId)) ...
//
// Whatever is unknown is answered with none, an empty text or 0.
#pragma once

struct TABLE_NPC;

namespace QelNpcCatalog {

// A character that is put together from loose parts.
struct CharacterEntry {
  std::string id, joint, anim;
  std::vector<std::string> parts, plugs;
};

void EnsureLoaded();
void Invalidate();

const TABLE_NPC* FindBySid(int32_t protoId);
std::string TryGetNpcName(int32_t protoId, int32_t pictureId = 0);
int32_t TryGetLookId(int32_t protoId, int32_t pictureId);
int32_t TryGetMarkFxId(int32_t protoId);

std::vector<CharacterEntry>& Characters();  // the game's tables have none
const CharacterEntry* FindById(std::string_view chrId);
std::string TryGetAvatarChrId(int32_t protoId);
std::string ResolveAnimSetId(const CharacterEntry&);
std::string ResolveChrFromName(std::string_view name);
bool HasVisual(std::string_view chrId);

}  // namespace QelNpcCatalog
