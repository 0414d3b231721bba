// Texts and names from the game tables, ready to be shown.
#pragma once
#include "engine/base/math.h"
#include "kit/engine.h"

struct TABLE_ITEM_ADD_OPTION;

/// One line of an item's remark.
struct QelRemarkLine {
  std::string Text;
  engine::Color Color;
};

/// What the tables don't have is empty, 0 or none; nothing here fails. The first call waits for the tables.
class QelZarnTables {
 public:
  using Args = std::vector<std::string>;

  // ---- Texts.

  /// The text of an id for a label: its markup as rich text, and the arguments in place of "%d", "%s" and the like.
  /// Without arguments these stay.
  static std::string Format(int32_t textId, const Args& args = {});
  static std::string GetText(int32_t textId);  // as the table has it
  /// Words of the code for a label: with their markup as rich text when the table has a text of exactly these words.
  static std::string Prefer(std::string_view words);
  static std::optional<int32_t> TryExactId(
      std::string_view words);  // of the one text with these words; none when there are several

  // ---- Markup.

  static std::string ToRichText(std::string_view text);
  static std::string ReplacePrintf(std::string_view text, const Args& args);
  static bool UsesEngineRichText(std::string_view text);  // rather than the markup of the tables
  static std::vector<QelRemarkLine> CollectRemarkLines(std::string_view remark, Color fallback);
  static std::vector<std::string> SplitItemRemarkParts(std::string_view remark);
  static std::string FormatItemRemarkPart(std::string_view part);

  // ---- Names and numbers.

  static std::string GetZoneName(int32_t zoneId);
  static int32_t GetZoneLookId(int32_t zoneId);
  static std::optional<std::string> TryGetZoneLookMap(int32_t lookId);  // the map of a zone's look
  static std::optional<std::string> TryGetSetName(uint32_t setIndex);
  /// The skill that an item triggers, by itself or as one of its kind.
  static const TABLE_ITEM_ADD_OPTION* TryGetItemOp(uint32_t itemId);
  static uint32_t TryGetItemOpSkill(uint32_t itemId);
  static std::string GetCommand(int32_t index);
  static uint64_t GetLevelExp(int32_t level);

  static void EnsureLoaded();  // now instead of on first use
  static void Invalidate();
};
