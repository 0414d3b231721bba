/*
 * Writes values from text assets over the rows that QelSkillDatabase has loaded. Lines of numbers
 * go through OverlaySemicolonTable and JSON objects through OverlayObjects; both fetch the row by
 * its id with Edit, let the given function change it in place and count it. An id without a skill
 * is passed over, and a missing asset reads as empty text, so nothing changes.
 */
#include "model/skills/skill_overlays.h"

#include "boot/pack.h"
#include "engine/base/text.h"
#include "kit/engine.h"
#include "model/skills/skill_database.h"

namespace {

std::string TextOf(std::string_view resource) {
  const auto asset = QelPack::Load<TextAsset>(resource);
  return asset ? asset->text : "";
}

// Fewer than `count` when the line doesn't begin with so many.
std::vector<int32_t> FirstNumbers(std::string_view line, size_t count) {
  std::vector<int32_t> numbers;
  for (const std::string& column : Split(line, ";")) {
    const auto number = Parse<int32_t>(column);
    // Ends at the first column that is no number: "101001;1;x;5" gives two numbers, and a line of
    // headings gives none.
    if (!number || numbers.size() == count) break;
    numbers.push_back(*number);
  }
  return numbers;
}

// The members' texts by their ids, up to the first that is no object.
std::map<uint32_t, std::string_view> ParseObjectMap(std::string_view json) {
  std::map<uint32_t, std::string_view> objects;
  // A find that fails gives npos. Capped to the size, it empties the text, which ends the parsing;
  // remove_prefix past the end would be undefined.
  const auto drop = [&](size_t bytes) { json.remove_prefix(std::min(bytes, json.size())); };
  const auto next = [&](const char* between, char wanted) {
    drop(json.find_first_not_of(between));
    return json.starts_with(wanted);
  };
  drop(json.find('{'));
  drop(1);
  while (next(", \t\r\n", '"')) {
    const std::string_view key = json.substr(1, json.find('"', 1) - 1);
    drop(key.size() + 2);
    if (!next(": \t\r\n", '{')) break;
    size_t size = 1;
    int open = 1;
    // Ends just behind the brace that closes the object: for {"a":{}} `open` goes 1, 2, 1, 0 and
    // `size` becomes 8.
    for (; open > 0 && size < json.size(); ++size) open += (json[size] == '{') - (json[size] == '}');
    // An object that the text cuts off is left out, and so is one whose key is no number. Of two
    // with the same id the later stays.
    if (const auto id = Parse<uint32_t>(key); id && open == 0) objects[*id] = json.substr(0, size);
    drop(size);
  }
  return objects;
}

}  // namespace

int QelSkillOverlays::OverlaySkillActs(std::string_view resource) {
  return OverlaySemicolonTable(resource, 5, [](QelSkillRow& s, std::span<const int32_t> v) {
    s.iNumCombo = v[1];
    s.iAct1 = v[2];
    s.iAct2 = v[3];
    s.iAct3 = v[4];
  });
}

int QelSkillOverlays::OverlaySkillFx(std::string_view resource) {
  return OverlaySemicolonTable(resource, 10, [](QelSkillRow& s, std::span<const int32_t> v) {
    s.iSelfFX1 = v[1];
    s.iSelfPart1 = v[2];
    s.iSelfFX2 = v[3];
    s.iSelfPart2 = v[4];
    s.iFlyingFX = v[5];
    // 2901 stays when the asset says 500, but gives way to 3210.
    if (!IsGroundAoeFx(s.iTargetFX) || IsGroundAoeFx(v[6])) s.iTargetFX = v[6];  // an area stays marked on the ground
    s.iTargetPart = v[7];
    s.iSelfAnimID1 = v[8];
    s.iSelfAnimID2 = v[9];
  });
}

bool QelSkillOverlays::IsGroundAoeFx(int32_t fxId) {
  constexpr int32_t kRings[] = {2901, 2902, 2903, 2911, 2912, 2913, 3210, 3211};
  return std::ranges::count(kRings, fxId) > 0;
}

int QelSkillOverlays::OverlaySemicolonTable(std::string_view resource, size_t columns,
                                            const std::function<void(QelSkillRow&, std::span<const int32_t>)>& apply) {
  int changed = 0;
  for (const std::string& line : Split(TextOf(resource), "\n")) {
    const auto values = FirstNumbers(line, columns);
    // Short lines are dropped whole, so `apply` can index up to columns - 1 without a check. The
    // id must be above 0 before it is cast to unsigned.
    if (values.empty() || values.size() < columns || values[0] <= 0) continue;
    if (QelSkillRow* skill = QelSkillDatabase::Edit(uint32_t(values[0]))) {
      apply(*skill, values);
      ++changed;
    }
  }
  return changed;
}

int QelSkillOverlays::OverlayObjects(std::string_view resource,
                                     const std::function<void(QelSkillRow&, std::string_view)>& apply) {
  int changed = 0;
  // The map holds views into this string, so it must outlive the loop.
  const std::string text = TextOf(resource);
  for (const auto& [id, json] : ParseObjectMap(text))
    if (QelSkillRow* skill = QelSkillDatabase::Edit(id)) {
      apply(*skill, json);
      ++changed;
    }
  return changed;
}
