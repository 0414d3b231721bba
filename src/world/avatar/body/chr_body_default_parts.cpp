/*
 * Leaves one variant of each body part visible and disables the renderers of the others. The first
 * pass settles a name for each slot and the second switches the renderers by it, because a default
 * may come after other variants. Renderers that fit no slot and aren't marked to be skipped keep
 * their state.
 */
#include "engine/base/text.h"
#include "engine/render/renderer.h"
#include "world/avatar/body/chr_body.h"

namespace {

std::string PartName(const Renderer& part) {
  const std::string name = Trim(part.node().Name());
  return TrimEnd(TrimStart(name, "'"), "'");
}

std::string_view PartSlot(std::string_view name) {
  for (std::string_view slot : {"FACE", "HAIR"})
    if (BeginsFold(name, slot)) return slot;
  for (std::string_view slot : {"_UPPER", "_LOWER", "_HANDS", "_FEET", "_HELMET"})
    if (ContainsFold(name, slot)) return slot.substr(1);
  // Slots come without the underscore: "0_UPPER_0" yields "UPPER", from which IsDefault builds
  // "0_UPPER_0" again.
  return "";
}

bool IsDefault(std::string_view slot, std::string_view name) {
  return EqualFold(name, slot == "FACE" || slot == "HAIR" ? fmt::format("{}_0", slot) : fmt::format("0_{}_0", slot));
}

bool IsSkipped(std::string_view name) { return ContainsFold(name, "[skip]"); }

}  // namespace

void QelChrBody::ShowDefaultParts(Node& root) {
  std::map<std::string_view, std::string> chosen;  // by slot; without its default the first one
  root.Each<Renderer>([&](Renderer& part) {
    const std::string name = PartName(part);
    const auto slot = PartSlot(name);
    if (slot.empty() || IsSkipped(name)) return;
    std::string& choice = chosen[slot];
    if (choice.empty() || (IsDefault(slot, name) && !IsDefault(slot, choice))) choice = name;
  });
  root.Each<Renderer>([&](Renderer& part) {
    const std::string name = PartName(part);
    const auto slot = PartSlot(name);
    if (IsSkipped(name))
      part.SetEnabled(false);
    else if (!slot.empty())
      part.SetEnabled(slot != "HELMET" && name == chosen[slot]);
  });
}
