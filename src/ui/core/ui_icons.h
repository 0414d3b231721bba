// The icons of items, skills, soul gems and coin piles. Each is looked for once in a run.
//
//   QelUiIcons::Put(*_icon, QelUiIcons::GetSkillIcon(QelUiIcons::SkillIconId(skillId)));
#pragma once
#include "engine/gpu/texture.h"
#include "kit/engine.h"

namespace engine {
class TexImage;
}

namespace QelUiIcons {

using Icon = std::shared_ptr<Texture>;

std::string ItemIconResourceName(uint32_t iconId);
std::string SoulIconResourceName(uint32_t iconId);  // empty for 0
std::string SkillIconResourceName(uint32_t skillId);
uint32_t SkillIconId(uint32_t skillId);        // as the skill's row names it
uint32_t ResolveSkillIconId(uint32_t iconId);  // the second nation borrows the icons that it lacks

Icon Load(std::string_view resourceName);
Icon GetItemIcon(uint32_t iconId);  // these two fall back to a blank icon
Icon GetSkillIcon(uint32_t iconId);
Icon OfItem(uint32_t itemId);  // its variant's, else its own
Icon GetSoulIcon(uint32_t iconId);
Icon CoinIcon(int64_t amount);
Icon ItemFallback();
Icon SkillFallback();

Rect UvFor(const Icon&);     // the part that holds the image
Rect CenterUv(const Icon&);  // without its rim
void Put(TexImage&, Icon);   // hides the image without one

}  // namespace QelUiIcons
