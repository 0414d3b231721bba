// The looping effects of costume models: which ones a model has, where they hang, and who stops them.
//
//   auto& host = wings.Add<QelCosprePlugFx>();
//   host.Label = "Wing";
//   Dress::AttachStemFx(host, stem);     // they end when the wings are destroyed
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

class QelFxBundle;

// Keeps the effects that were started for its object: they are shown while it is active, and end with it.
class EffectHost : public Component {
 public:
  void Register(QelFxBundle* bundle);
  void Enabled() { ShowEffects(true); }
  void Disabled() { ShowEffects(false); }
  void Destroyed();

 protected:
  bool HasEffects() const { return !_effects.empty(); }
  bool AnyAlive() const;

 private:
  // Bundles are pooled: one with another serial serves somebody else by now.
  struct Effect {
    Ref<QelFxBundle> bundle;
    int32_t serial = 0;
    bool IsAlive() const;
  };
  void ShowEffects(bool shown);
  std::vector<Effect> _effects;
};

class QelCosprePlugFx : public EffectHost {
 public:
  using Base = EffectHost;
  std::string Label;

  bool FxLive() const { return !HasEffects() || AnyAlive(); }  // a plug without effects has lost none
  static bool PlugsFxLive(Node& body, std::string_view labelPrefix);
};

// On the holder of a wrist's glow.
class QelPathosHandFx : public EffectHost {
 public:
  using Base = EffectHost;

  bool AllLive() const { return AnyAlive(); }
  static bool HandsFxLive(Node& body);  // false also for a body without such holders
};

namespace Dress {

struct CospreFxPart {
  std::string Bundle;
  int Index = 0;  // of the bone that it follows
  Vec3 Offset{0};
  float Scale = 1;
};

// {"parts": [{"bundle": "fx\\glow.xml", "refIndex": 1, "scale": 1, "offsetPos": [0, 0, 0]}]}
std::vector<CospreFxPart> ReadCospreFxParts(std::string_view json);
std::vector<CospreFxPart> CospreFxParts(std::string_view stem);

// Models without a list get the effects whose names begin like their stem.
bool BundleMatchesStem(std::string_view bundleName, std::string_view stem);
int BoneIndexFromBundle(std::string_view bundleName);

std::string AttachStemFx(QelCosprePlugFx& host, std::string_view stem);  // for the log: "2@WING_1"

}  // namespace Dress
