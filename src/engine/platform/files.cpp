/*
 * Carries out the file questions and actions with POSIX calls and std::filesystem. Questions turn
 * a failed call into false, zero or an empty result, while actions end in Fail, which throws.
 * Writing a whole file goes through a FileWriter on a neighbouring ".new" file and then a rename,
 * and reading and hashing share one block reader. The folders are plain shared state without a
 * lock, so SetFolders belongs before any other thread asks for them.
 */
#include "engine/platform/files.h"

#include <fcntl.h>
#include <openssl/evp.h>
#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>

#include "engine/base/text.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

Files::Folders folders{"data", ".", ""};

// Takes errno by value, so that building the text can't change the reason on the way.
[[noreturn]] void Fail(const std::string& file, int reason) {
  throw FileError(file + ": " + std::generic_category().message(reason));
}

struct Closer {
  int handle;
  ~Closer() { ::close(handle); }
};

// O_CLOEXEC keeps the handle from programs started later. The mode counts only when the call makes
// the file, and the umask still takes bits away.
int Open(const std::string& file, int flags, int mode = 0666) {
  const int handle = ::open(file.c_str(), flags | O_CLOEXEC, mode);
  if (handle < 0) Fail(file, errno);
  return handle;
}

void WriteAll(const std::string& file, int handle, std::string_view bytes) {
  // The system may take less than it was offered: of 1000 bytes perhaps 600, and the next round
  // offers the other 400.
  while (!bytes.empty()) {
    const ssize_t n = ::write(handle, bytes.data(), bytes.size());
    if (n < 0) Fail(file, errno);
    bytes.remove_prefix(std::size_t(n));
  }
}

/// Gives the file's content to `take` in blocks.
void ReadBlocks(const std::string& file, const std::function<void(std::string_view)>& take) {
  const int handle = Open(file, O_RDONLY);
  const Closer closer{handle};
  // One block serves all rounds, so a view given to `take` holds only during that call.
  std::vector<char> block(256 * 1024);
  ssize_t n;
  while ((n = ::read(handle, block.data(), block.size())) > 0) take({block.data(), std::size_t(n)});
  // Zero is the end of the file, below zero a failure. A folder can be opened for reading and
  // fails only here.
  if (n < 0) Fail(file, errno);
}

bool Stat(const std::string& path, struct stat& result) { return ::stat(path.c_str(), &result) == 0; }

// The new content must be on the device and its handle closed before the rename, or a crash could
// leave the name on an incomplete file. Being in the same folder keeps both names on one file
// system, which rename needs.
void WriteWhole(const std::string& file, std::string_view content, int mode) {
  const std::string unfinished = file + ".new";
  {
    FileWriter writer(unfinished, mode);
    writer.Write(content);
    writer.Finish();
  }
  Files::Move(unfinished, file);
}

}  // namespace

void Files::SetFolders(Folders newFolders) {
  folders = std::move(newFolders);
  MakeFolder(folders.data);
}
const std::string& Files::DataFolder() { return folders.data; }
const std::string& Files::ApplicationFolder() { return folders.application; }
const std::string& Files::StreamingFolder() { return folders.streaming; }

std::string Files::Join(std::string_view folder, std::string_view name) {
  return folder.empty() ? std::string(name) : TrimEnd(folder, "/") + "/" + TrimStart(name, "/");
}

std::optional<std::string> Files::Inside(std::string_view folder, std::string_view name) {
  const std::string slashes = Replace(name, "\\", "/");
  // A zero byte would end the path early once it is passed on as a C string.
  if (Blank(slashes) || slashes.front() == '/' || slashes.find('\0') != slashes.npos) return {};
  // Compares whole parts: "a..b" passes, while "a/../b" is refused even though it would stay
  // inside.
  for (const std::string& part : Split(slashes, "/"))
    if (part == "..") return {};
  return Join(folder, slashes);
}

bool Files::Exists(const std::string& file) {
  struct stat info;
  return Stat(file, info) && S_ISREG(info.st_mode);
}

bool Files::FolderExists(const std::string& folder) {
  struct stat info;
  return Stat(folder, info) && S_ISDIR(info.st_mode);
}

std::int64_t Files::Size(const std::string& file) {
  struct stat info;
  return Stat(file, info) ? info.st_size : 0;
}

std::int64_t Files::WriteTime(const std::string& file) {
  struct stat info;
  return Stat(file, info) ? info.st_mtim.tv_sec * 1'000'000'000 + info.st_mtim.tv_nsec : 0;
}

std::vector<std::string> Files::List(const std::string& folder, std::string_view ending) {
  std::vector<std::string> found;
  std::error_code error;
  for (fs::recursive_directory_iterator it(folder, fs::directory_options::skip_permission_denied, error), end;
       !error && it != end; it.increment(error)) {
    // A file that vanishes during the walk merely counts as no regular file. An error of the walk
    // itself ends the loop and keeps what was found so far.
    std::error_code ignored;
    if (it->is_regular_file(ignored) && EndsFold(it->path().native(), ending)) found.push_back(it->path().native());
  }
  std::ranges::sort(found);
  return found;
}

std::optional<std::string> Files::Read(const std::string& file) try {
  std::string content;
  // Only a hint that saves reallocations; the content is whatever the blocks bring, even if the
  // size has changed since.
  content.reserve(std::size_t(Size(file)));
  ReadBlocks(file, [&](std::string_view block) { content += block; });
  return content;
} catch (const FileError&) {
  return {};
}

std::string Files::Sha256(const std::string& file) try {
  const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> hash(EVP_MD_CTX_new(), EVP_MD_CTX_free);
  EVP_DigestInit_ex(hash.get(), EVP_sha256(), nullptr);
  ReadBlocks(file, [&](std::string_view block) { EVP_DigestUpdate(hash.get(), block.data(), block.size()); });
  std::string digest(32, '\0');
  EVP_DigestFinal_ex(hash.get(), reinterpret_cast<unsigned char*>(digest.data()), nullptr);
  return Hex(digest);
} catch (const FileError&) {
  return {};
}

void Files::Write(const std::string& file, std::string_view content) { WriteWhole(file, content, 0666); }
void Files::WritePrivate(const std::string& file, std::string_view content) { WriteWhole(file, content, 0600); }

void Files::Append(const std::string& file, std::string_view text) {
  const Closer closer{Open(file, O_WRONLY | O_CREAT | O_APPEND)};
  WriteAll(file, closer.handle, text);
}

void Files::MakeFolder(const std::string& folder) {
  std::error_code error;
  fs::create_directories(folder, error);
  // An error doesn't matter if the folder is there after all, for instance because another process
  // has just made it.
  if (error && !FolderExists(folder)) Fail(folder, error.value());
}

void Files::MakeFolderFor(const std::string& file) {
  if (const fs::path folder = fs::path(file).parent_path(); !folder.empty()) MakeFolder(folder.native());
}

void Files::Move(const std::string& from, const std::string& to) {
  if (::rename(from.c_str(), to.c_str()) != 0) Fail(from, errno);
}

void Files::Delete(const std::string& file) {
  if (::unlink(file.c_str()) != 0 && errno != ENOENT) Fail(file, errno);
}

FileWriter::FileWriter(std::string file, int mode) : _file(std::move(file)) {
  // Removing the old name instead of emptying the file leaves its content to those who have it
  // open. It also lets `mode` take effect, which open ignores for an existing file.
  if (Files::Exists(_file)) Files::Delete(_file);
  _handle = Open(_file, O_WRONLY | O_CREAT | O_TRUNC, mode);
}

FileWriter::~FileWriter() { ::close(_handle); }

void FileWriter::Write(std::string_view bytes) { WriteAll(_file, _handle, bytes); }

void FileWriter::Finish() {
  if (::fsync(_handle) != 0) Fail(_file, errno);
}

}  // namespace engine
