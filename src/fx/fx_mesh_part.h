// QelFxMeshPart: models in an effect. They move, turn, grow, fade, scroll their textures and may play a clip.
//
//   {"type": "QelFxMeshPart", "rotNode": "/warp/Column/Turn", "rotVelocity": [0, 4, 0], "life": 1, "fadeOut": 0.4,
//    "texMoveDir": 1, "texMoveV": 1.5, "renderSets": [{"renderer": "/warp/Column/Turn"}]}
#pragma once
#include "engine/render/renderer.h"
#include "fx/fx_clip_driver.h"
#include "fx/fx_part.h"

struct QelFxTexFrames {
  std::vector<std::shared_ptr<Texture>> textures;
  static void Fields(FieldList&);
};

struct QelFxMeshRenderSet {
  Ref<Renderer> renderer;
  MaterialList blendMaterials;
  MaterialList opaqueMaterials;
  std::vector<QelFxTexFrames> frames;  // for each material
  static void Fields(FieldList&);
};

class QelFxMeshPart : public QelFxPart {
 public:
  using Base = QelFxPart;
  static constexpr float ScaleAccelRefFps = 60;

  int texMoveDir = 0;  // above 0: the texture scrolls
  float texMoveU = 0;
  float texMoveV = 0;
  bool texLoop = false;
  Vec3 unitScale{1};
  Vec3 scaleVel{0};
  Vec3 scaleAccel{0};
  bool viewFix = false;          // it is turned by the angle between the bundle and the view
  bool useFadeShowLife = false;  // it fades each time it is shown, not once in its life
  Ref<Node> rotNode;             // carries its orientation and its spin
  Ref<Animator> shapeAnimator;
  std::shared_ptr<Clip> shapeClip;
  float shapeFrmWhole = 0;  // the clip's frames
  float meshFps = 30;
  bool shapeLoop = false;
  std::vector<QelFxMeshRenderSet> renderSets;
  static void Fields(FieldList&);

  QelFxPartType Type() const override { return QelFxPartType::Mesh; }
  void Bind(QelFxBundle&) override;
  void Init() override;
  void Tick(float dt) override;

  float Alpha() const { return _alpha; }

 private:
  bool IsDead() const override;
  void SetRendered(bool on) override;
  float NextAlpha() const;
  float ShapeFrame() const;
  void Place(float dt);
  Quat Orientation(Quat heading) const;
  void Show();
  bool Paint(const QelFxMeshRenderSet&) const;

  QelFxClipDriver _clip;
  std::vector<Ref<Renderer>> _extras;  // those below `rotNode` that are in no set
  Vec3 _scaleVelocity{0};
  Vec2 _scroll{0};
  float _alpha = 1;
  bool _blending = true;
};
