/*
 * Makes the texts and framed icons that the shop's pages and buy panel share.
 */
#include "ui/screens/store/zur_look.h"

#include "model/texts/zarn_tables.h"
#include "ui/core/ui_icons.h"

namespace zur_look {

Text& AddRichText(const Panel& panel, std::string_view name, const Place& place, std::string_view text,
                  const Look& look) {
  Text& label = panel.AddParagraph(name, place, QelZarnTables::ToRichText(text), look);
  label.rich = true;
  return label;
}

TexImage& AddIcon(const Panel& panel, const Place& frame, uint32_t itemId) {
  const Panel slot = panel.AddBox("Slot", frame, look::kSlot);
  TexImage& icon = slot.AddImage("Icon", Stretched(kIconRim, kIconRim, kIconRim, kIconRim));
  // An id of 0 leaves the frame empty, as for the buy panel, whose icon is put in by Open.
  if (itemId != 0) QelUiIcons::Put(icon, QelUiIcons::OfItem(itemId));
  return icon;
}

}  // namespace zur_look
