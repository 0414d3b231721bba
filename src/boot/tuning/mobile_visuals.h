// The look of the world within the device's budget: lens, sun, ambient light, fog and the post effect.
//
//   QelMobileVisuals::Ensure().Apply(camera, sun);
//   QelMobileVisuals::Ensure().PolishMap(mapRoot);
#pragma once
#include "engine/render/camera.h"
#include "kit/engine.h"
#include "kit/singleton.h"

class QelMobileVisuals : public Component, public Singleton<QelMobileVisuals> {
 public:
  bool enablePostEffect = true;

  static QelMobileVisuals& Ensure();

  void Apply(Camera& camera, Ref<Light> sun);
  void PolishMap(Node& mapRoot);
  static void ApplyLighting(Light& sun);
  static void ApplyAmbientSky();
  static void ApplyFog();

  void Created();
  static void Fields(FieldList&);

 private:
  void OnSettingsChanged();

  Ref<Light> _sun;
};
