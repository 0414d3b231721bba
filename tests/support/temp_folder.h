/*
 * Makes a uniquely named folder and ties its life to one object.
 */
#pragma once

#include <cstdlib>
#include <filesystem>

/// A folder of its own for a test, removed with everything in it.
class TempFolder {
 public:
  TempFolder() {
    std::string pattern = (std::filesystem::temp_directory_path() / "qel-test-XXXXXX").native();
    // mkdtemp writes the real name over the X's, so pattern is the path afterwards.
    if (!mkdtemp(pattern.data())) throw std::runtime_error("no folder for the test");
    _path = pattern;
  }
  ~TempFolder() {
    // With an error code, a failed removal does not throw from the destructor.
    std::error_code ignored;
    std::filesystem::remove_all(_path, ignored);
  }
  TempFolder(const TempFolder&) = delete;
  TempFolder& operator=(const TempFolder&) = delete;

  std::string operator/(const std::string& name) const { return _path + "/" + name; }
  const std::string& Path() const { return _path; }

 private:
  std::string _path;
};
