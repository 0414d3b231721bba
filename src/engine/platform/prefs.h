// The player's preferences: small values that survive a restart. Any text can be a key.
//   Prefs::SetInt("QelHotkey2_" + name, skill);  Prefs::Save();
#pragma once

namespace engine::Prefs {

// A missing value, or one of another type, reads as the default.
int Int(std::string_view key, int otherwise = 0);
float Float(std::string_view key, float otherwise = 0);
std::string Text(std::string_view key, std::string_view otherwise = "");
bool Has(std::string_view key);

void SetInt(std::string_view key, int value);
void SetFloat(std::string_view key, float value);
void SetText(std::string_view key, std::string_view value);
void Delete(std::string_view key);
/// Takes the place of what was there; nothing when there is no such key.
void Rename(std::string_view key, std::string_view to);

/// Costs nothing: a background thread writes the file soon after, at most twice a second.
void Save();

void Flush();  // the loop calls it when the program is paused: writes at once what has changed, saved or not
void Close();  // the same at the end of the program; whoever asks again reads the file anew

}  // namespace engine::Prefs
