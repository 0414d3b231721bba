// The HUD's widgets and popups: `invite party Tove`, `hud off`.
#include "engine/render/camera.h"
#include "engine/scene/node.h"
#include "engine/script/script.h"
#include "kit/engine.h"
#include "ui/core/root/game_ui.h"
#include "ui/core/root/gui_map.h"
#include "ui/mobile/invite_hud.h"

namespace {

// Where the image looks, which differs from the camera's yaw while it looks back.
float Heading() {
  const auto camera = Camera::Main();
  if (!camera) throw ScriptError("there is no camera");
  const Vec3 forward = camera->node().Forward();
  return std::fmod(glm::degrees(std::atan2(forward.x, forward.z)) + 360, 360.f);
}

std::string answers;

void Invite(Script& script, ScriptWords words) {
  const auto show = words[0].text == "party" ? QelQelmInviteHud::TryShowParty : QelQelmInviteHud::TryShowTrade;
  const auto answer = [name = words[1].text](bool accept) { answers += name + (accept ? ":yes;" : ":no;"); };
  if (!show(words[1].text, answer)) throw ScriptError("the popup can't be shown");
  script.Frame();
}

// Nothing of the HUD is updated, laid out or drawn while it is off, which tells what it costs.
void SwitchHud(Script& script, ScriptWords words) {
  QelGameUi::Ensure().node().SetActive(words[0].text == "on");
  script.Frame();
}

// The game itself has no marks to show yet.
void MarkMap(Script& script, ScriptWords words) {
  bool marked = false;
  All<GUIMap>([&](GUIMap& map) {
    map.AddHeatmapToMap({words[0].Number(), 0, words[1].Number()});
    marked = true;
  });
  if (!marked) throw ScriptError("there is no map");
  script.Frame();
}

const ScriptValue kHeading("camera.heading", Heading);
const ScriptValue kAnswers("answers", [] { return answers; });
const ScriptCommand kHud("hud", "on|off", SwitchHud);
const ScriptCommand kInvite("invite", "party|trade NAME", Invite);
const ScriptCommand kMapMark("map-mark", "X Z", MarkMap);

}  // namespace
