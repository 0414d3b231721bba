/*
 * Turns an NPC's shown name into the stem of a picture, looks for that picture in two resource
 * folders and puts it on the image nodes of a window. Apply runs the chain from ResolveStem
 * through Load to the nodes, with the caller's stem as second choice.
 */
#include "ui/screens/npc/npc_portrait.h"

#include "boot/pack.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "ui/core/kit/find_element.h"

std::string QelNpcPortrait::ResolveStem(std::string_view displayName) {
  std::string name = Trim(displayName);
  // A leading tag is cut off: "[Guard] Ann" gives "Ann". Without a closing bracket the name stays
  // whole.
  if (const size_t end = name.find(']'); name.starts_with('[') && end != name.npos) name = Trim(name.substr(end + 1));
  if (BeginsFold(name, "Npc_") || BeginsFold(name, "Mob_")) return std::string(kDefault);
  std::string stem = Lower(Replace(name, " ", "_"));
  // "Ann-Lee 2" ends as "annlee_2". A name with no such characters at all gets the default.
  std::erase_if(stem, [](char c) { return !(c >= 'a' && c <= 'z') && !(c >= '0' && c <= '9') && c != '_'; });
  return stem.empty() ? std::string(kDefault) : AliasStem(stem);
}

std::string QelNpcPortrait::AliasStem(std::string_view stem) {
  if (stem == "shozin" || stem == "shojin") return "hepa";
  return stem == "billbor" ? "bilbor" : std::string(stem);
}

std::shared_ptr<Texture> QelNpcPortrait::Load(std::string_view stem) {
  if (stem.empty()) return nullptr;
  const std::string alias = AliasStem(Lower(stem));
  // "inn_maid" is tried in both folders before "innmaid" is.
  for (const std::string& candidate : {alias, Replace(alias, "_", "")})
    for (const char* folder : {"NpcImg/", "UI/CoNpcMenu/textures/"})
      if (auto texture = QelPack::Load<Texture>(folder + candidate)) return texture;
  return nullptr;
}

void QelNpcPortrait::Apply(Node& root, std::string_view npcDisplayName, std::string_view fallbackStem) {
  const std::string stem = ResolveStem(npcDisplayName);
  auto texture = Load(stem);
  if (!texture) texture = Load(fallbackStem);
  if (!texture)
    return LogWarning("[NpcPortrait] missing NpcImg/{} (and {}) for '{}'", stem, fallbackStem, npcDisplayName);
  const auto places = FindElements(root, "img_npc");
  if (places.empty()) return LogWarning("[NpcPortrait] img_npc not found under SelectMsg root");
  for (const Ref<Node>& place : places) {
    place->SetActive(true);
    auto& image = place->Need<TexImage>();
    image.SetEnabled(true);
    image.texture = texture;
    image.color = kWhite;
    image.uv = {{0, 0}, {1, 1}};
    image.hit = false;
  }
  LogInfo("[NpcPortrait] applied '{}' → {}", stem, texture->name);
}
