// The capes that characters wear.
#pragma once

struct TABLE_CAPE_ANIMATION;
struct TABLE_CLOAK;

/// Clan capes and personal capes by their ids, made from the game's tables on first use. Records stay until the tables
/// change.
class QelTovriksCapeTable {
 public:
  struct Cape {
    int32_t Id = 0;
    std::string Name;  // of a clan cape
    bool UseGravity = false;
    int32_t ClanGrade = 0;  // for GradeAllows
    int32_t ClanFlag = 0;
    int32_t CapeType = 0;
    bool HasAnimation = false;
    bool Personal = false;
    const TABLE_CLOAK* Table = nullptr;
  };
  struct CapeAnim {
    int32_t Id = 0, NoiseId = 0, ShaderType = 0;
    int32_t ClanGrade = 0, ClanFlag = 0;
    bool Personal = false;
    const TABLE_CAPE_ANIMATION* Table = nullptr;
  };

  static const Cape* TryGet(int16_t capeId, bool personal);
  static const Cape* TryActive(int16_t capeId, uint8_t clanGrade);     // a clan's, unless its grade doesn't allow it
  static const CapeAnim* TryAnim(uint8_t animationId, bool personal);  // none for 0, whatever the clan's grade
  static const Cape* GradeDefault(int32_t clanGrade);  // the first plain cape that asks for just this grade
  static std::vector<const Cape*> CopyPersonal();      // all, by id

  /// Grade 1 is the best: a clan may wear what asks for its grade or a lower one. Clans without a grade count as 5.
  static bool GradeAllows(uint8_t clanGrade, int32_t required);
  static std::string NameStem(std::string_view capeName);  // "Red Dragon Cape" gives "red_dragon_cape"

  static void Invalidate();
};
