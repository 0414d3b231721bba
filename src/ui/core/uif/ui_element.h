// QelUiElement: the id by which screens find an element, and its kind as the layout names it.
#pragma once
#include "engine/scene/component.h"
#include "kit/engine.h"

class QelUiElement : public Component {
 public:
  std::string id, uiType;

  void Set(std::string_view elementId, std::string_view type);
  static void Fields(FieldList&);
};
