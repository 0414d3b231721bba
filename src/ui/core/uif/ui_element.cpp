/*
 * Stores an element's id and kind and lists both as its fields.
 */
#include "ui/core/uif/ui_element.h"

#include "engine/assets/fields.h"

void QelUiElement::Set(std::string_view elementId, std::string_view type) {
  id = elementId;
  uiType = type;
}
void QelUiElement::Fields(FieldList& f) { f("id", &QelUiElement::id)("uiType", &QelUiElement::uiType); }
