/*
 * Keeps one rule for each layer and a record of what the rules changed. Lifted undoes that record
 * when the first one begins and runs the rules again, in layer order, when the last one ends. Set
 * works through Lifted, and Clear and Refresh do too, so rules are exchanged only while the true
 * parts show.
 */
#include "world/avatar/body/look_override.h"

#include "kit/guarded.h"
#include "world/avatar/dress/attachment_basics.h"

void LookOverride::Edit::SetMaterials(Renderer& renderer, MaterialList materials) {
  _materials.emplace_back(renderer, std::exchange(renderer.shared, std::move(materials)));
}

void LookOverride::Edit::SetEnabled(Component& component, bool enabled) {
  if (component.IsEnabled() == enabled) return;
  // The state before the change is the opposite of the new one, since equal states have returned
  // above.
  _states.emplace_back(component, !enabled);
  component.SetEnabled(enabled);
}

void LookOverride::Edit::SwitchOffWorn(Node& body, const std::function<bool(const Node&)>& kept) {
  for (Node* child : body.Children()) {
    if (kept && kept(*child)) continue;
    if (!Dress::IsRuntimeAttachment(*child)) {
      SwitchOffWorn(*child, kept);
    } else if (child->ActiveSelf()) {
      // Only nodes that were active are noted, so Undo doesn't show an attachment that something
      // else had hidden.
      _switchedOff.emplace_back(child);
      child->SetActive(false);
    }
  }
}

// Backwards, so that what two layers changed ends as it was before the first.
void LookOverride::Edit::Undo() {
  for (; !_materials.empty(); _materials.pop_back()) {
    auto& [renderer, materials] = _materials.back();
    if (renderer) renderer->shared = std::move(materials);
  }
  for (; !_states.empty(); _states.pop_back()) {
    const auto [component, enabled] = _states.back();
    if (component) component->SetEnabled(enabled);
  }
  for (const Ref<Node>& object : std::exchange(_switchedOff, {}))
    if (object) object->SetActive(true);
}

LookOverride::Lifted::Lifted(Node& body) : _looks(body.Get<LookOverride>()) {
  if (_looks && _looks->_lifts++ == 0) _looks->_edit.Undo();
}

LookOverride::Lifted::~Lifted() {
  if (_looks && --_looks->_lifts == 0) _looks->LayOn();
}

void LookOverride::Set(Node& body, Layer layer, Rule rule) {
  auto& looks = body.Need<LookOverride>();
  // Need comes first, so that Lifted finds the component even on a body that had none. Inside an
  // outer Lifted the new rule waits until that one ends.
  const Lifted lifted(body);
  looks._rules[size_t(layer)] = std::move(rule);
}

void LookOverride::Clear(Node& body, Layer layer) {
  const auto looks = body.Get<LookOverride>();
  if (looks && looks->_rules[size_t(layer)]) Set(body, layer, nullptr);
}

void LookOverride::Refresh(Node& body) { const Lifted lifted(body); }

// This runs in a destructor, so no rule may throw past it.
void LookOverride::LayOn() {
  // Each rule is guarded by itself, and changes it noted before failing stay in _edit for the next
  // Undo.
  for (const Rule& rule : _rules)
    if (rule) Guarded("[Look] Override failed", [&] { rule(_edit); });
}
