// The HUD canvas is a baked copy of the layout files and may lag behind them. These steps bring in what it lacks, build
// some groups anew in any case, and pin each to its place. Every step leaves the index matching the canvas.
#pragma once
#include "ui/core/uif/uif_builder.h"

struct Hud;

namespace HudGroups {

void RepairStateBarsIfNeeded(const Hud&);
void EnsureSkillTreeGroups(const Hud&);
void EnsureNpcUiGroups(const Hud&);
void EnsurePersonalTradeGroups(const Hud&);
void EnsureGenieNoticeGroups(const Hud&);

// The pages of the character frame lie inside it, below its own elements.
void FixVariousFramePageOrder(const Hud&);
void FixOne(const QelUifBuilder::BuildResult&, std::string_view frameId, std::string_view pageId);

}  // namespace HudGroups
