// Files and folders. Paths are UTF-8 with "/". Questions never fail: what can't be read reads as missing.
// Actions throw FileError, whose text names the file and the reason.
#pragma once

namespace engine {

struct FileError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

namespace Files {

/// Where this run keeps and finds things. Copies of the program that run side by side have a data folder each.
struct Folders {
  std::string data;         // written by the program: preferences, packs, logs
  std::string application;  // what was installed with it
  std::string streaming;    // loose files of the package: a folder, an address, or empty
};
void SetFolders(Folders folders);  // the program calls it at its start; makes the data folder
const std::string& DataFolder();
const std::string& ApplicationFolder();
const std::string& StreamingFolder();

std::string Join(std::string_view folder, std::string_view name);  // exactly one "/" between them
/// The same for a name that comes from outside: none when it would lead out of the folder.
std::optional<std::string> Inside(std::string_view folder, std::string_view name);

bool Exists(const std::string& file);  // false for a folder
bool FolderExists(const std::string& folder);
std::int64_t Size(const std::string& file);       // 0 when missing
std::int64_t WriteTime(const std::string& file);  // nanoseconds: good for "has it changed?"; 0 when missing
/// The files whose names end so (any case; "" = all), in this folder and below, as full paths sorted by name.
std::vector<std::string> List(const std::string& folder, std::string_view ending = "");

std::optional<std::string> Read(const std::string& file);  // the whole content
/// SHA-256 in lower-case hex, read in blocks, so that a file of any size will do. Empty when it can't be read.
std::string Sha256(const std::string& file);

/// Whole or not at all: a cut-off write leaves the old file.
void Write(const std::string& file, std::string_view content);
void WritePrivate(const std::string& file, std::string_view content);  // the same, readable by this user alone
void Append(const std::string& file, std::string_view text);           // makes the file when missing
void MakeFolder(const std::string& folder);                            // with those above it
void MakeFolderFor(const std::string& file);
void Move(const std::string& from, const std::string& to);  // takes the place of an older file at once
void Delete(const std::string& file);                       // nothing to do when missing

}  // namespace Files

/// A file written piece by piece. It is always a new one: whoever still reads or writes an older file of that name
/// keeps that.
class FileWriter {
 public:
  explicit FileWriter(std::string file, int mode = 0666);
  ~FileWriter();
  FileWriter(const FileWriter&) = delete;
  FileWriter& operator=(const FileWriter&) = delete;

  void Write(std::string_view bytes);
  void Finish();  // makes sure that the device has it all; a full disk may show only here

 private:
  std::string _file;
  int _handle;
};

}  // namespace engine
