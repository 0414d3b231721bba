// PartCache: the renderers through which a body shows its armour, one for each role, and what each showed at first.
//
//   auto& parts = Dress::PartCache::Ensure(body, avatarId);
//   parts.ApplyArmorRole(Dress::PartRole::Upper, itemId, race);   // item 0, or one without a part: the body's own
//   parts.HidePartRole(Dress::PartRole::Lower);                   // under a robe
#pragma once
#include "engine/render/renderer.h"
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace Dress {

enum class PartRole : uint8_t;

// What a skinned renderer shows, to be given back later.
class SavedSkin {
 public:
  explicit SavedSkin(SkinnedRenderer& skin);
  void Restore() const;  // all but whether it is enabled

  Ref<SkinnedRenderer> renderer;
  std::shared_ptr<Mesh> mesh;
  MaterialList materials;
  std::vector<Ref<Node>> bones;
  Ref<Node> rootBone;
  bool enabled = true;
};

class PartCache : public Component {
 public:
  static PartCache& Ensure(Node& body, std::string_view avatarId);
  static void ForgetSharedMeshes();

  bool ApplyArmorRole(PartRole role, uint32_t itemId, uint8_t race);  // whether the item's part shows
  void HidePartRole(PartRole role);

 private:
  void FindSlotsOfNodeBody();
  void FindSlotsOfTemplateBody();
  const SavedSkin* SlotOf(PartRole role) const;  // none when its renderer is gone

  bool TryApplyPartMesh(const SavedSkin& slot, std::string_view stem);
  bool TryApplyItemModel(const SavedSkin& slot, std::string_view stem);
  bool TryApplyPackedPart(const SavedSkin& slot, std::string_view stem);

  std::string _avatarId;
  std::map<PartRole, SavedSkin> _slots;
};

bool IsRobeItem(uint32_t itemId);

}  // namespace Dress
