// The flat parts of effects: a billboard turns to the camera, a bottom board lies on the ground.
//
//   {"name": "Flash", "components": [
//     {"type": "QelFxQuad", "materials": ["Fx/Mat/star_gold"], "enabled": false},
//     {"type": "QelFxBillboardPart", "meshRenderer": "/hit/Flash", "numTex": 1, "texLoop": true, "life": 0.1,
//      "fadeOut": 0.2, "sizeX": 1.5, "sizeY": 1.5}]}
#pragma once
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "fx/fx_part.h"

// Draws the one quad that all billboards share, stretched by a matrix: no vertex is uploaded when a board moves.
class QelFxQuad : public Renderer {
 public:
  using Base = Renderer;
  void SetInWorld(Vec3 center, Vec3 across, Vec3 up);  // its two edges, at their whole length
  void SetOnObject(Vec2 size);                         // in its object's XY plane; at first one metre wide
  Mat4 Placement() const { return _inWorld ? _matrix : node().World() * _matrix; }

  Mesh* GetMesh() const override;
  Box Bounds() const override;
  void Submit(DrawList&) override;

 private:
  Mat4 _matrix{1};
  bool _inWorld = false;
};

// What both kinds of board have: a row of textures and a fade.
class QelFxBoardPart : public QelFxPart {
 public:
  using Base = QelFxPart;
  bool texLoop = false;
  std::vector<std::shared_ptr<Texture>> frames;  // where one is missing, the material's own shows
  static void Fields(FieldList&);

  float Alpha() const { return IsDying() ? FadeOutAlpha() : FadeInAlpha(); }

 protected:
  void Show(Renderer&, int frame);
};

class QelFxBillboardPart : public QelFxBoardPart {
 public:
  using Base = QelFxBoardPart;
  float sizeX = 1;
  float sizeY = 1;
  float scaleVelX = 0;
  float scaleVelY = 0;
  float scaleAccelX = 0;
  float scaleAccelY = 0;
  float radius = 0;  // how far it is pulled towards the camera, out of the body that it sits in
  bool rotateOnlyY = false;
  bool onScreen = false;         // at the camera's near plane
  std::vector<float> rotMatrix;  // 16 numbers that move its corners, the translation in 12 to 14
  bool rotSelf = false;          // it spins ever faster about the axis of that matrix
  bool notRotByCamera = false;   // it stands as `fixRotDeg` says
  Vec3 fixRotDeg{0};
  Ref<QelFxQuad> meshRenderer;
  static void Fields(FieldList&);

  QelFxPartType Type() const override { return QelFxPartType::Board; }
  void Init() override;
  void Begin() override;
  void Stop() override;
  void Tick(float dt) override;

 private:
  // The columns are the edge across, the edge upwards, and the centre.
  using Quad = glm::mat3;

  void SetRendered(bool on) override;
  Quad OwnQuad() const;
  Quad OnScreen(const Camera&) const;
  Quad InWorld(const Camera&);
  Quat Orientation(const Camera&, Vec3 toCamera) const;
  Vec3 PullTowards(const Camera&, Vec3 toCamera) const;
  float GroundAt(Vec3 point);

  Vec2 _size{1};
  Vec2 _sizeVelocity{0};
  float _spinRate = 0;
  Vec3 _ground{NAN};  // the point that was probed last
};

class QelFxBottomBoardPart : public QelFxBoardPart {
 public:
  using Base = QelFxBoardPart;
  static constexpr float GroundLift = 0.1f;

  float sizeX = 1;
  float sizeZ = 1;
  float scaleVelX = 0;
  float scaleVelZ = 0;
  float gap = 0;  // more height above the ground
  bool newUV = false;
  Ref<MeshRenderer> meshRenderer;  // with a flat grid, one metre wide; each of its vertices finds the ground
  static void Fields(FieldList&);

  QelFxPartType Type() const override { return QelFxPartType::BottomBoard; }
  void Bind(QelFxBundle&) override;
  void Init() override;
  void Tick(float dt) override;

 private:
  void SetRendered(bool on) override;
  void Drape();

  Stream<Vec3> _grid;
  std::shared_ptr<Mesh> _mesh;
  std::vector<Vec3> _ground;  // under each vertex, as it was probed last
  Vec2 _size{1};
};
