/*
 * Lists the fields of both components for the engine under the names of their members; a new
 * member needs an entry here before a FieldList can know of it.
 */
#include "world/avatar/body/chr_body_mark.h"

#include "engine/assets/fields.h"

void QelChrBodyMark::Fields(FieldList& f) {
  using M = QelChrBodyMark;
  f("AvatarId", &M::AvatarId)("AnimSet", &M::AnimSet)("ClipFolder", &M::ClipFolder)("GlbPath", &M::GlbPath)(
      "SelectScene", &M::SelectScene);
  f("EquipVisualKey", &M::EquipVisualKey)("RightHand", &M::RightHand)("LeftHand", &M::LeftHand)("LeftHand2",
                                                                                                &M::LeftHand2);
}

void QelHandPlug::Fields(FieldList& f) { f("Right", &QelHandPlug::Right); }
