// QelFxPlugRunner: keeps the effects of one entry of the plug table running on a character.
//
//   QelFxPlugRunner::ApplyForLook(golem, lookId);
#pragma once
#include "engine/scene/node.h"
#include "fx/fx_plug_table.h"
#include "kit/engine.h"

class QelFxBundle;

class QelFxPlugRunner : public Component {
 public:
  static void ApplyForLook(Node& character, int32_t lookId);

  void Set(const QelFxPlugTable::Entry*);
  void StartAll();
  void StopAll(bool immediately);

  void Created();
  void Enabled();
  void Disabled() { StopAll(true); }

 private:
  struct Effect {
    Ref<QelFxBundle> bundle;
    Ref<Node> anchor;
  };
  Effect StartPart(const QelFxPlugTable::Part&, size_t index);

  const QelFxPlugTable::Entry* _entry = nullptr;
  std::vector<Effect> _effects;
};
