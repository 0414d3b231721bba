/*
 * Ties a new component to the node that Lifecycle::AddLoose is just building on, and passes
 * changes of its enabled flag to Lifecycle::Refresh.
 */
#include "engine/scene/component.h"

#include "engine/scene/lifecycle.h"

namespace engine {

Component::Component() : _node(Lifecycle::_constructing) {
  if (!_node) throw std::logic_error("components are made by Node::Add");
}

bool Component::Listed() const { return Alive() && !_dying && !_node->_dying; }

void Component::SetEnabled(bool enabled) {
  if (_enabled == enabled) return;
  _enabled = enabled;
  Lifecycle::Refresh(*this);
}

}  // namespace engine
