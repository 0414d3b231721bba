// What the settings have stored and done: `check stored GuiScale == 1.4 0.01`, `check applied.music == true`.
#include "boot/mobile_perf.h"
#include "engine/loop.h"
#include "engine/platform/prefs.h"
#include "engine/render/camera.h"
#include "engine/render/label3d.h"
#include "engine/render/quality.h"
#include "engine/scene/node.h"
#include "engine/script/script.h"
#include "fx/audio_mgr.h"

namespace {

// Takes the name without its prefix: `GuiScale` is looked up as `QelSet_GuiScale`. A missing key
// is an error, so that a fallback value can't pass for a stored one.
float Stored(const std::string& name) {
  const std::string key = "QelSet_" + name;
  if (!Prefs::Has(key)) throw ScriptError("no such setting is stored");
  // The value read as an int serves as the fallback for the float, so a setting saved as the int 1
  // can be checked as 1.0.
  return Prefs::Float(key, float(Prefs::Int(key)));
}

// The plain names over the heads of a crowd.
int CountNames() {
  // A label counts only while it runs and isn't wholly transparent. Each node called `CrowdName`
  // has to carry a Label3d, as the pointer is used untested.
  return int(std::ranges::count_if(FindNodes("CrowdName"), [](const Node* name) {
    const auto label = name->Get<Label3d>();
    return label->Running() && label->color.a > 0;
  }));
}

// The distance keeps its number when shadows are off, so the mode is asked first and 0 stands for
// none.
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
    {"names", CountNames},
};

}  // namespace
