// QelInventoryPortrait: shows a character in what it wears in an image of a window. The body stands on a stage far
// from the world, and is dressed anew only when its look has changed.
//
//   QelInventoryPortrait::Ensure().Show(image, QelPlayerState::Current());
//   QelInventoryPortrait::HideActive();
#pragma once
#include "engine/base/math.h"
#include "engine/scene/node.h"
#include "kit/engine.h"

struct QelItemData;
struct QelPlayerState;
namespace engine {
class Camera;
class RenderTexture;
class TexImage;
}  // namespace engine

class QelInventoryPortrait : public Component {
 public:
  using Items = std::span<const QelItemData>;

  static QelInventoryPortrait& Ensure();  // the inventory's
  static QelInventoryPortrait& CreateDetached(std::string_view name, Vec3 stageOrigin);
  static void HideActive();

  void Show(TexImage& target, const QelPlayerState&);
  void ShowLook(TexImage& target, uint8_t race, uint16_t classId, Items equipped, Items costumes);
  void Sync(const QelPlayerState&);
  void Hide();  // keeps the body

  void LateUpdate();

 private:
  void EnsureStage();
  void EnsureCamera();
  void BindTarget(TexImage&);
  bool EnsureBody(uint8_t race, uint16_t classId);
  void Rebuild(std::string_view avatarId);
  void Dress(uint8_t race, Items equipped, Items costumes);
  void FitCamera();
  void Aim(Vec3 at, Vec3 offset);

  static inline Ref<QelInventoryPortrait> _instance;
  Ref<Camera> _cam;
  std::shared_ptr<RenderTexture> _rt;
  Ref<Node> _stage;
  Vec3 _stageOrigin{0};
  Ref<Node> _avatar;
  Ref<TexImage> _target;  // none while it is hidden
  std::string _avatarId;
  uint32_t _visualKey = 0;
  int _fitFrames = 0;  // how many more frames the camera follows the body while that settles
};
