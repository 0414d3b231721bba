#pragma once

/// Loose files of the installed program, by their project path with or without "Assets/".
namespace QelContentFiles {

std::optional<std::string> Find(std::string_view relativeToAssets);  // the full path
std::optional<std::string> Read(std::string_view relativeToAssets);  // the content
// Project paths, also of folders below. In the pattern for their names "*" is any text and "?" any letter.
std::vector<std::string> CollectFiles(std::string_view assetFolder, const std::string& searchPattern = "*");

}  // namespace QelContentFiles
