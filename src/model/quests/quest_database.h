#pragma once

// The words of NPCs: by their ids in the tables, as they stand there. Empty for an unknown id.
namespace QelQuestDatabase {
std::string_view GetMenu(int32_t id);        // a line of a menu
std::string_view GetTalk(int32_t id);        // what the NPC says
std::string_view ResolveHeader(int32_t id);  // what it says, else the line

void EnsureLoaded();  // waits for the tables, and tells the log once what they have
void Invalidate();
void ForceReload();
}  // namespace QelQuestDatabase
