// What a body looks like beneath its equipment: its meshes as delivered, the base parts of its race, face and hair.
//
//   Dress::ApplyFaceHair(body, "el_rm_wa", 3, 12);    // "upc_el_rm_face03" and "upc_el_rm_hair12"
//   Dress::RestoreDeliveredSkins(body);               // before somebody else gets the body
#pragma once
#include "engine/assets/template.h"
#include "engine/render/renderer.h"
#include "kit/engine.h"

namespace Dress {

void RememberDeliveredSkins(Node& body);  // before the first change; later calls do nothing
void RestoreDeliveredSkins(Node& body);

// ---- Older bodies, which are copies of a reference avatar in the packs

class ReferenceSkins {
 public:
  explicit ReferenceSkins(std::string_view avatarId);
  bool CopyTo(SkinnedRenderer& skin) const;  // mesh and materials of the one with the same name, if there is one

 private:
  std::shared_ptr<Template> _reference;
  std::vector<SkinnedRenderer*> _skins;
};

void RestoreRenderersFromReference(Node& body, std::string_view avatarId);
std::string GuessAvatarId(Node& body);                                                 // empty when nothing tells
std::string NativeBaseStem(std::string_view avatarId, std::string_view rendererName);  // empty when there is none
void ApplyNativeRaceBase(Node& body, std::string_view avatarId);

// ---- Face and hair. A style without a texture leaves the renderer as it is, with its helmet.

std::string_view FaceHairPrefix(std::string_view avatarId);
void ApplyFaceHair(Node& body, std::string_view avatarId, int face, int hair);
void ForgetLookMaterials();

// ---- Size

float EstimateChrHeight(Node& body);
float ComputeHandPlugScale(Node& body);  // 1 for a body of the usual height

}  // namespace Dress
