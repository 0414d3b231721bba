/*
 * Works out what an item shows from its variant first and its base second: a zero icon or model id
 * falls through to the base, and DisplayName joins header, name and the level from ResolvePlus.
 */
#include "model/items/item_resolved.h"

#include "engine/base/text.h"
#include "kit/engine.h"

uint32_t QelItemResolved::IconId() const { return Ext && Ext->DwIDIcon ? Ext->DwIDIcon : Basic ? Basic->DwIDIcon : 0; }
uint32_t QelItemResolved::ResrcId() const {
  return Ext && Ext->DwIDResrc ? Ext->DwIDResrc : Basic ? Basic->DwIDResrc : 0;
}

std::string QelItemResolved::DisplayName() const {
  if (!Basic) return "";
  const std::string name = Trim(Basic->SzName);
  const std::string header = Ext ? Trim(Ext->SzHeader) : "";
  if (!header.empty() && !EqualFold(header, "Upgrade")) {
    if (QelItemGrade::IsReverse(Ext->ByMagicOrRare))
      return name.empty() || ContainsFold(header, name) ? header : header + " " + name;
    if (QelItemGrade::IsUnique(Ext->ByMagicOrRare)) return header;
  }
  const int32_t plus = ResolvePlus();
  // A name that already has "(+" stays as it is, so the level isn't shown twice.
  return plus < 1 || name.empty() || name.find("(+") != name.npos ? name : fmt::format("{}(+{})", name, plus);
}

// The names say it, as in "Sword(+7)"; else the last digits of the variant do.
int32_t QelItemResolved::ResolvePlus() const {
  for (std::string_view name : {Ext ? Ext->SzHeader : "", Basic ? Basic->SzName : ""})
    if (const int32_t plus = ParsePlusFromName(name); plus > 0) return plus;
  const int32_t digits = Ext ? static_cast<int32_t>(Ext->DwID % 1000) : 0;
  if (digits == 0) return 0;
  // Levels repeat every 10 variants here and every 30 for Reverse: digits 10 give 10, 11 give 1.
  if (Ext->ByMagicOrRare == QelItemAttrib::Upgrade) return (digits - 1) % 10 + 1;
  return Ext->ByMagicOrRare == QelItemAttrib::Reverse ? (digits - 1) % 30 + 1 : 0;
}

// The last "(+" counts: "Sword(+7)" gives 7, and without a closing bracket it is 0.
int32_t QelItemResolved::ParsePlusFromName(std::string_view name) {
  const size_t start = name.rfind("(+");
  if (start == name.npos) return 0;
  name.remove_prefix(start + 2);
  const size_t end = name.find(')');
  return end == name.npos ? 0 : Parse<int32_t>(name.substr(0, end)).value_or(0);
}
