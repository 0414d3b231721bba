// The small components that the decorations of a map carry. They come with the map's objects; no code adds them.
//
//   {"type": "VertexManager", "lookAtCamera": true}
//   {"type": "QelObjectYawSpin", "DegreesPerSecond": 12}
#pragma once
#include "engine/render/renderer.h"
#include "engine/scene/node.h"
#include "kit/engine.h"

// Billboards, glowing planes, scrolling textures and moving props. Objects with the same settings share one material,
// and nothing moves or glows further than 40 m from the camera.
class VertexManager : public Component {
 public:
  bool lookAtCamera = false;
  bool groundOn = false;  // the mesh is draped onto the terrain
  bool windy = false;
  bool uv = false;  // the texture scrolls by uvMove
  Vec2 uvMove{0};
  bool textureArray = false;  // a flipbook; its slices have no source, so it shows its one texture
  uint8_t textureArrayCount = 0;
  std::string textureFile;
  float textureFPS = 30;
  bool acceleration = false, rotate = false, scale = false;
  Vec3 accelerationAxis{0}, rotateAxis{0}, scaleAxis{0};

  void Started();
  void Update();
  static void Fields(FieldList&);

 private:
  void SnapGroundOnce();
  void AssignShared();
  std::shared_ptr<Material> CreateSharedMat(const Material& source) const;
  void Move();

  Ref<Renderer> _renderer;
  bool _fxPlane = false;
};

// Steps through the slices of a particle material.
class ParticleTextureArray : public Component {
 public:
  int m_TextureArrayCount = 0;
  float m_TextureFPS = 30;

  void Update();
  static void Fields(FieldList&);

 private:
  float m_TimeChange = 0;
  uint8_t m_TextureIndex = 255;
};

class QelObjectYawSpin : public Component {
 public:
  float DegreesPerSecond = 30;

  void Update();
  static void Fields(FieldList&);
};
