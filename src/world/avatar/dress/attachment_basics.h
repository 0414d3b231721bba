// What all steps of dressing share: logging, what was put on a body, and putting models on and taking them off.
//
//   Node& wings = Dress::Attach(*model, chest, "Plug_Cosp_Wing_gull");
//   Dress::Place(wings, body, {0, 0.06f, -0.16f});       // in the body's units, however the bone is scaled
//   Dress::DetachAll(body, [](Node& node) { return node.Name().starts_with(Dress::kCostumePrefix); });
//
// Attachments are plain child nodes, recognised again by the beginnings of their names.
#pragma once
#include "boot/mobile_perf.h"
#include "engine/assets/template.h"
#include "engine/base/log.h"
#include "engine/render/renderer.h"
#include "kit/engine.h"
#include "kit/walk.h"

namespace Dress {

using Bones = std::vector<Ref<Node>>;  // entries may be missing

inline constexpr std::string_view kPartPrefix = "EquipPart_";
inline constexpr std::string_view kPlugPrefix = "Plug_";
inline constexpr std::string_view kCostumePrefix = "Plug_Cosp_";
inline constexpr std::string_view kAddonPrefix = "ClanAddon_";
inline constexpr std::string_view kCapePrefix = "Cape_";

// ---- Logging

template <class... Values>
void Trace(fmt::format_string<Values...> pattern, Values&&... values) {
  if (QelMobilePerf::VerboseLog) WriteLog(LogLevel::Info, pattern, fmt::make_format_args(values...));
}

// Codes of warnings. Those about a part role have the role added.
namespace Miss {
enum : int { Stem = 0, Slot = 100, Apply = 200, CostumeItem = 250, Item, CostumeStem, AnyStem };
}
// Once for each item, race and code, unless the log is verbose.
void WarnMissOnce(uint32_t itemId, uint8_t race, int code, std::string_view message);
void ForgetWarnings();

inline std::string_view Truth(bool value) { return value ? "True" : "False"; }
inline std::string_view HandName(bool right) { return right ? "RH" : "LH"; }

// ---- What belongs to the body, and what was put on it

bool IsRuntimeWeaponSocket(std::string_view name);
bool IsRuntimeAttachment(const Node& node);
bool IsForeign(const Node& node);  // an attachment, or the model that a transformed player appears as
std::vector<SkinnedRenderer*> BodySkins(Node& body);  // those of the body itself, in hierarchy order

// ---- Putting on

Node& Attach(const Template& model, Node& parent, std::string_view name);  // in the pose it was authored in
MeshRenderer& AttachMesh(std::shared_ptr<Mesh> mesh, std::shared_ptr<Material> material, Node& parent,
                         std::string_view name);
// Unturned, with offset and size in the units of the body.
void Place(Node& attachment, const Node& body, Vec3 offset, float size = 1);
Vec3 CounterParentScale(const Node& body, const Node& parent, Vec3 wanted);

void EnableRenderers(Node& root);
void SetShown(Renderer& renderer, bool shown);  // what is hidden this way stays hidden when others enable it
bool IsCollisionSkin(const Renderer& renderer);
int HideCollisionSkin(Node& root);  // how many there are

// ---- Taking off

void DestroyDetached(Node& attachment);
void DetachAll(Node& body, const std::function<bool(Node&)>& matches);  // below the body

}  // namespace Dress
