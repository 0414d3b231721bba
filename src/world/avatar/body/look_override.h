// LookOverride: passing looks of a body, laid over what it wears and taken off without a trace.
//
//   LookOverride::Set(body, LookOverride::Layer::Stealth, [this](LookOverride::Edit& edit) {
//     node().Each<Renderer>([&](Renderer& part) { edit.SetMaterials(part, GhostsOf(part.shared)); });
//   });
//   LookOverride::Clear(body, LookOverride::Layer::Stealth);   // at the latest when the rule's owner is destroyed
//
//   const LookOverride::Lifted lifted(body);   // until the end of the block the body shows its true parts
//
// A layer is a rule, not a list of renderers: it runs again whenever the looks are laid on anew, and so reaches what
// was put on meanwhile. Whoever changes what the body really wears (dressing, item shine, merging parts) lifts first.
#pragma once
#include "engine/render/renderer.h"
#include "engine/scene/node.h"
#include "kit/engine.h"

class LookOverride : public Component {
 public:
  // In the order in which they are laid on: each rule sees what the ones before it have left.
  enum class Layer : uint8_t { Transformation, Stall, Blink, Stealth, FirstPerson, Count };

  // The changes that rules make, remembered so that they can be undone.
  class Edit {
   public:
    void SetMaterials(Renderer& renderer, MaterialList materials);
    void SetEnabled(Component& component, bool enabled);  // a renderer or a collider
    // What was put on the body, with the effects of that, but for what is `kept` and all below it.
    void SwitchOffWorn(Node& body, const std::function<bool(const Node&)>& kept = {});

   private:
    friend class LookOverride;
    void Undo();

    std::vector<std::pair<Ref<Renderer>, MaterialList>> _materials;
    std::vector<std::pair<Ref<Component>, bool>> _states;
    std::vector<Ref<Node>> _switchedOff;
  };
  using Rule = std::function<void(Edit&)>;

  // May be nested; the looks return when the outermost one ends.
  class Lifted {
   public:
    explicit Lifted(Node& body);
    ~Lifted();
    Lifted(const Lifted&) = delete;
    Lifted& operator=(const Lifted&) = delete;

   private:
    Ref<LookOverride> _looks;
  };

  static void Set(Node& body, Layer layer, Rule rule);
  static void Clear(Node& body, Layer layer);
  static void Refresh(Node& body);  // undoes all looks and runs their rules again

 private:
  void LayOn();

  std::array<Rule, size_t(Layer::Count)> _rules;
  Edit _edit;
  int _lifts = 0;
};
