// What the settings have stored and done, and where elements lie on the screen:
//
//   check stored GuiScale == 1.4 0.01
//   check overlaps "BuffHud TargetPanel Group_El_StateBar" == ""
#include "boot/mobile_perf.h"
#include "engine/base/text.h"
#include "engine/loop.h"
#include "engine/platform/prefs.h"
#include "engine/render/camera.h"
#include "engine/render/label3d.h"
#include "engine/render/quality.h"
#include "engine/scene/node.h"
#include "engine/script/script.h"
#include "engine/ui/rect.h"
#include "fx/audio_mgr.h"

namespace {

float Stored(const std::string& name) {
  const std::string key = "QelSet_" + name;
  if (!Prefs::Has(key)) throw ScriptError("no such setting is stored");
  return Prefs::Float(key, float(Prefs::Int(key)));
}

// Its lower left and upper right corner, in pixels.
std::pair<Vec2, Vec2> Bounds(const std::string& name) {
  for (const Node* element : FindNodes(name))
    if (element->Active() && element->rect) return {element->rect->Corners()[0], element->rect->Corners()[2]};
  throw ScriptError(name + " is not shown");
}

float Width(const std::string& name) {
  const auto [lowerLeft, upperRight] = Bounds(name);
  return upperRight.x - lowerLeft.x;
}

std::string Overlaps(const std::string& list) {
  const auto names = Split(list, " ");
  for (size_t first = 0; first < names.size(); ++first)
    for (size_t second = 0; second < first; ++second) {
      const auto a = Bounds(names[first]), b = Bounds(names[second]);
      const Vec2 common = glm::min(a.second, b.second) - glm::max(a.first, b.first);
      if (common.x > 0.5f && common.y > 0.5f) return names[second] + " " + names[first];
    }
  return "";
}

int CountActive(const std::string& name) { return int(std::ranges::count_if(FindNodes(name), &Node::Active)); }

// The plain names over the heads of a crowd.
int CountNames() {
  return int(std::ranges::count_if(FindNodes("CrowdName"), [](const Node* name) {
    const auto label = name->Get<Label3d>();
    return label->Running() && label->color.a > 0;
  }));
}

float ShadowMetres() { return quality.shadows == Quality::Shadows::Off ? 0 : quality.shadowDistance; }

const ScriptValue kValues[] = {
    {"stored", Stored},
    {"applied.music", [] { return QelAudioMgr::Ensure().BgmEnabled; }},
    {"applied.sounds", [] { return QelAudioMgr::Ensure().SfxEnabled; }},
    {"applied.resolution", [] { return quality.renderScale; }},
    {"applied.frames", Loop::FrameRate},
    {"applied.shadows", ShadowMetres},
    {"applied.view", [] { return QelMobilePerf::ViewDistanceScale; }},
    {"applied.fog", [] { return environment.fog ? environment.fogEnd : 0; }},
    {"active", CountActive},
    {"names", CountNames},
    {"left", [](const std::string& name) { return Bounds(name).first.x; }},
    {"width", Width},
    {"overlaps", Overlaps},
};

}  // namespace
