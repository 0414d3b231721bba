// Text assets that change loaded skills. Each call gives the number of skills that it changed; 0 without the asset.
#pragma once
#include "engine/base/json.h"
#include "model/skills/skill_row.h"

class QelSkillOverlays {
 public:
  static int OverlaySkillActs(std::string_view resource);  // id;combo;three blows
  static int OverlaySkillFx(std::string_view resource);  // id;seven columns of effects and their joints;two animations
  static bool IsGroundAoeFx(int32_t fxId);

  // Lines of whole numbers with ";" between them, the skill's id first.
  static int OverlaySemicolonTable(std::string_view resource, size_t columns,
                                   const std::function<void(QelSkillRow&, std::span<const int32_t>)>& apply);

  // {"105003": {a plain record}, ...}
  template <class Record>
  static int OverlayType(std::string_view resource, void (*apply)(QelSkillRow&, const Record&)) {
    return OverlayObjects(
        resource, [&](QelSkillRow& skill, std::string_view json) { apply(skill, *engine::Json::Read<Record>(json)); });
  }

 private:
  static int OverlayObjects(std::string_view resource,
                            const std::function<void(QelSkillRow&, std::string_view)>& apply);
};
