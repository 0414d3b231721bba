/*
 * Reads, lists, hashes and replaces files through plain system calls. Changing the disk throws
 * FileError on failure, while questions and reads answer with false, zero or nothing. Whole files
 * are written to a neighbour ending in ".new" and then renamed over the target. The folder getters
 * return references into one shared set, which SetFolders replaces.
 */
#include "engine/files.h"

#include <fcntl.h>
#include <openssl/evp.h>
#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>

#include "engine/text.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

Files::Folders folders{"data", ".", ""};

[[noreturn]] void Fail(const std::string& file, int reason) { throw FileError(file + ": " + std::generic_category().message(reason)); }

/// An open file that closes itself. Opening throws.
class Handle {
 public:
  Handle(const std::string& file, int flags, int mode = 0666) : _file(file), _handle(::open(file.c_str(), flags | O_CLOEXEC, mode)) {
    if (_handle < 0) Fail(_file, errno);
  }
  ~Handle() {
    if (_handle >= 0) ::close(_handle);
  }
  Handle(const Handle&) = delete;
  Handle& operator=(const Handle&) = delete;

  // May return fewer bytes than asked for; 0 means the end of the file, or an empty `into`.
  std::size_t Read(std::span<char> into) {
    const ssize_t n = ::read(_handle, into.data(), into.size());
    if (n < 0) Fail(_file, errno);
    return std::size_t(n);
  }
  void Write(std::string_view text) {
    while (!text.empty()) {
      // The system may take only part of the text, so the loop sends what is left.
      const ssize_t n = ::write(_handle, text.data(), text.size());
      if (n < 0) Fail(_file, errno);
      text.remove_prefix(std::size_t(n));
    }
  }
  void Finish() {  // a full disk may show only here
    if (::fsync(_handle) != 0) Fail(_file, errno);
  }

 private:
  std::string _file;
  int _handle;
};

bool Stat(const std::string& path, struct stat& result) { return ::stat(path.c_str(), &result) == 0; }

// The target keeps its old content until the new one is complete and on the disk; a failure before
// the rename leaves it untouched.
void WriteWhole(const std::string& file, std::string_view content, int mode) {
  const std::string unfinished = file + ".new";
  // A leftover from an interrupted write would make O_EXCL fail. Creating the file anew also makes
  // `mode` apply.
  Files::Delete(unfinished);
  {
    Handle handle(unfinished, O_WRONLY | O_CREAT | O_EXCL, mode);
    handle.Write(content);
    handle.Finish();
  }
  // The handle is closed by now. The rename replaces the target in one step, so a reader meets the
  // old or the new content, never a mixture.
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
  // Exactly one slash joins the two: "a/" and "/b" give "a/b", and "/" and "b" give "/b".
  return folder.empty() ? std::string(name) : TrimEnd(folder, "/") + "/" + TrimStart(name, "/");
}

std::optional<std::string> Files::Inside(std::string_view folder, std::string_view name) {
  const std::string slashes = Replace(name, "\\", "/");
  // A zero byte would end the path early in the system calls.
  if (Blank(slashes) || slashes.front() == '/' || slashes.find('\0') != slashes.npos) return {};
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
  // Nanoseconds since 1970; 0 when the file can't be looked up.
  return Stat(file, info) ? info.st_mtim.tv_sec * 1'000'000'000 + info.st_mtim.tv_nsec : 0;
}

std::vector<std::string> Files::List(const std::string& folder, std::string_view ending) {
  std::vector<std::string> found;
  std::error_code error;
  // An error while walking ends the walk, and what was found until then is still returned.
  for (fs::recursive_directory_iterator it(folder, fs::directory_options::skip_permission_denied, error), end; !error && it != end;
       it.increment(error)) {
    // Kept apart from `error`, so an entry that vanishes meanwhile is passed over without ending
    // the walk.
    std::error_code ignored;
    if (it->is_regular_file(ignored) && EndsFold(it->path().native(), ending)) found.push_back(it->path().native());
  }
  std::ranges::sort(found);
  return found;
}

std::optional<std::string> Files::Read(const std::string& file) try {
  if (!Exists(file)) return {};
  Handle handle(file, O_RDONLY);
  std::string content(std::size_t(Size(file)) + 1, '\0');  // one more, so that the last read meets the end
  std::size_t length = 0;
  // A file of 10 bytes gets room for 11: the first read brings 10, the next 0. A file that has
  // grown fills the buffer, which must then be enlarged, as a read into no room also returns 0 and
  // would pass for the end.
  while (const std::size_t n = handle.Read(std::span(content).subspan(length))) {
    length += n;
    if (length == content.size()) content.resize(length * 2);
  }
  content.resize(length);
  return content;
} catch (const FileError&) {
  return {};
}

std::string Files::Sha256(const std::string& file) try {
  Handle handle(file, O_RDONLY);
  const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> hash(EVP_MD_CTX_new(), EVP_MD_CTX_free);
  EVP_DigestInit_ex(hash.get(), EVP_sha256(), nullptr);
  // Hashed in blocks, so memory use doesn't depend on the file's size.
  std::vector<char> block(256 * 1024);
  while (const std::size_t n = handle.Read(block)) EVP_DigestUpdate(hash.get(), block.data(), n);
  std::string digest(32, '\0');
  EVP_DigestFinal_ex(hash.get(), reinterpret_cast<unsigned char*>(digest.data()), nullptr);
  return Hex(digest);
} catch (const FileError&) {
  return {};
}

void Files::Write(const std::string& file, std::string_view content) { WriteWhole(file, content, 0666); }
// The rename puts the new file in place with its own mode, so an older file's wider permissions
// don't survive.
void Files::WritePrivate(const std::string& file, std::string_view content) { WriteWhole(file, content, 0600); }
// O_APPEND puts each write at the current end, also when others append.
void Files::Append(const std::string& file, std::string_view text) { Handle(file, O_WRONLY | O_CREAT | O_APPEND).Write(text); }

void Files::MakeFolder(const std::string& folder) {
  std::error_code error;
  fs::create_directories(folder, error);
  // The error doesn't matter if the folder is there after all, perhaps made by someone else
  // meanwhile.
  if (error && !FolderExists(folder)) Fail(folder, error.value());
}

void Files::MakeFolderFor(const std::string& file) {
  // A bare name such as "a.txt" has no parent, so there is nothing to make.
  if (const fs::path folder = fs::path(file).parent_path(); !folder.empty()) MakeFolder(folder.native());
}

void Files::Move(const std::string& from, const std::string& to) {
  // Replaces an existing target, but can't cross file systems.
  if (::rename(from.c_str(), to.c_str()) != 0) Fail(from, errno);
}

void Files::Delete(const std::string& file) {
  // A file that is already gone counts as deleted; WriteWhole needs this for its first step.
  if (::unlink(file.c_str()) != 0 && errno != ENOENT) Fail(file, errno);
}

}  // namespace engine
