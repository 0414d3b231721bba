// QelChrCreatePreview: shows one breathing character in an image of the interface, before a clear background. The body
// stands far from everything else, on a layer that only the stage's camera sees.
//
//   auto& preview = QelChrCreatePreview::Ensure();
//   preview.Show(image, "el_rf_rog");
//   preview.ApplyStyle(face, hair);
//   QelChrCreatePreview::HideIfPresent();
#pragma once
#include "engine/base/math.h"
#include "kit/engine.h"
#include "kit/singleton.h"

namespace engine {
class Camera;
class RenderTexture;
class TexImage;
}  // namespace engine

class QelChrCreatePreview : public Component, public Singleton<QelChrCreatePreview> {
 public:
  static constexpr uint8_t PreviewLayer = 30;

  void Show(TexImage& target, std::string_view avatarId);  // the same id again keeps the body
  void Hide();
  static void HideIfPresent();
  bool HasAvatar(std::string_view avatarId) const;
  void ApplyStyle(int face, int hair);  // a negative hair leaves it as it is

  // For trying things on.
  void DressLikeLocal();
  void SetPersonalCape(int16_t capeId, uint8_t r, uint8_t g, uint8_t b);
  void UseShopFrame();  // the same distance for all bodies, until the next Show
  void AddYaw(float degrees);

  void LateUpdate();

 private:
  void BuildStage();
  void BuildCamera();
  void BindTarget();
  float TargetAspect() const;

  void SetAvatar(std::string_view avatarId);
  bool SpawnAvatar(std::string_view avatarId);
  void ClearAvatar();

  void FitCameraToAvatar();
  void Aim(Vec3 from, Vec3 at);

  Ref<Node> _stage;
  Ref<Camera> _camera;
  std::shared_ptr<RenderTexture> _texture;
  Ref<TexImage> _target;
  Ref<Node> _avatar;
  std::string _avatarId;
  int _hair = 0;
  int _fitFrames = 0;  // how many more frames follow the image's shape and the body's size
  bool _fullBody = false;
};
