/*
 * Reads a ZIP file whose entries are stored uncompressed and builds a hash index of their names;
 * paths and contents are views into the archive's bytes, not copies. Open and FromBytes supply the
 * bytes, ReadDirectory collects the files, and MakeIndex sorts them and enters each one, with the
 * folders above it, through Take. Find folds the name asked for as the keys were folded, then Look
 * probes the table. Sorting puts files that share a key, and files below one folder, side by side,
 * so a start and a count describe either.
 */
#include "engine/assets/archive.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include "engine/base/log.h"
#include "engine/base/text.h"

namespace engine {
namespace {

constexpr size_t kLongest = 500, kDeepest = 20;  // bytes of a name, folders above it
constexpr size_t kMostNames = 2'000'000;         // files and folders: their index has to fit into a phone's memory
constexpr uint32_t kName = 0x02014b50;           // begins each entry of the list of names

// The last characters, when they are a known ending: its bit.
uint32_t EndingOf(std::string_view name) {
  constexpr size_t kLongestEnding = 20;
  auto tail = name.substr(name.size() - std::min(name.size(), kLongestEnding));
  auto* dot = static_cast<const char*>(memrchr(tail.data(), '.', tail.size()));
  // A name that is nothing but an ending, such as "UI/.png", counts as having none. The second
  // test keeps dot[-1] inside the string.
  if (!dot || dot == name.data() || dot[-1] == '/') return 0;
  std::string_view ending(dot, size_t(name.data() + name.size() - dot));
  for (size_t i = 0; i < std::size(Archive::kEndings); ++i)
    if (ending.size() == Archive::kEndings[i].size() && EqualFold(ending, Archive::kEndings[i])) return 1u << i;
  return 0;
}

// Checks offsets and lengths that come from the file. It subtracts because at + size could
// overflow.
std::span<const std::byte> Piece(std::span<const std::byte> bytes, size_t at, size_t size) {
  if (at > bytes.size() || size > bytes.size() - at) throw std::runtime_error("it is cut short or no pack");
  return bytes.subspan(at, size);
}

template <class T>
T Number(std::span<const std::byte> bytes, size_t at) {
  T value;
  std::memcpy(&value, Piece(bytes, at, sizeof(T)).data(), sizeof(T));
  return value;
}

// The end of a ZIP file's list of names says where that list begins. Remarks may follow it.
size_t FindEnd(std::span<const std::byte> bytes) {
  // The end record has 22 bytes and its remark at most 65535, so the search goes back no more than
  // 65557 bytes. Fewer than 22 bytes in all skip the loop and throw.
  constexpr size_t kSize = 22, kLongestRemark = 65535;
  for (size_t back = kSize; back <= std::min(bytes.size(), kSize + kLongestRemark); ++back)
    if (Number<uint32_t>(bytes, bytes.size() - back) == 0x06054b50) return bytes.size() - back;
  throw std::runtime_error("it is cut short or no pack");
}

}  // namespace

// A name as the index knows it: in lower case, with "/", its known ending taken off. Eight bytes at a time: names that
// miss are searched again by the hundred.
struct Archive::Name {
  Name(std::string_view folder, std::string_view name) {
    if (!folder.empty()) Add(folder);
    Add(name);
    ending = EndingOf(Text());
    if (ending) size = Text().rfind('.');
    // Fold alone can't handle "\" or letters beyond ASCII. The slow way may change the length, so
    // the text is added afresh and its limit checked again; the second Fold is needed for the
    // hash.
    if (!Fold()) {
      std::string folded = Replace(FoldKey(Text()), "\\", "/");
      size = 0;
      Add(folded);
      Fold();
    }
  }
  // Must not take an ending off: the file "a.txt.png" has the key "a.txt", which would shrink to
  // "a" here.
  explicit Name(std::string_view key) {
    Add(key);
    Fold();
  }  // one that was folded before
  void Add(std::string_view part) {
    valid &= part.size() <= kLongest - size;
    if (!valid) return;
    std::memcpy(text + size, part.data(), part.size());
    size += part.size();
  }
  std::string_view Text() const { return {text, size}; }

  // Fold works in whole words, so it needs up to eight bytes after the end.
  char text[kLongest + 8];
  size_t size = 0;
  uint32_t ending = 0, hash = 0;
  bool valid = true;

 private:
  // False: not all of it is ASCII, or there is a "\".
  bool Fold() {
    constexpr uint64_t kEach = 0x0101010101010101, kHigh = 0x80 * kEach, kMix = 0x9E3779B97F4A7C15;
    std::memset(text + size, 0, 8);
    uint64_t others = 0, mixed = size;
    for (size_t at = 0; at < size; at += 8) {
      uint64_t word;
      std::memcpy(&word, text + at, 8);
      uint64_t unlike = word ^ '\\' * kEach, low = word & ~kHigh;
      others |= (word | ((unlike - kEach) & ~unlike)) & kHigh;
      // Adding 0x80 - 'A' sets a byte's high bit from 'A' on, adding 0x7F - 'Z' only beyond 'Z'.
      // Capitals are left with 0x80, which shifted by 2 is 0x20: 'A' (0x41) becomes 'a' (0x61).
      // Seven-bit values can't carry into the next byte.
      word |= ((low + (0x80 - 'A') * kEach) & ~(low + (0x7F - 'Z') * kEach) & ~word & kHigh) >> 2;
      std::memcpy(text + at, &word, 8);
      mixed = std::rotl(mixed, 23) ^ word * kMix;
    }
    hash = uint32_t(mixed * kMix >> 32) | 1u << 31;  // never 0
    return !others;
  }
};

std::shared_ptr<const Archive> Archive::Open(const std::string& path) {
  std::shared_ptr<Archive> made(new Archive);
  int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  if (file < 0) throw std::runtime_error(std::strerror(errno));
  struct stat info {};
  void* mapping = MAP_FAILED;
  if (fstat(file, &info) == 0 && info.st_size > 0)
    mapping = mmap(nullptr, size_t(info.st_size), PROT_READ, MAP_SHARED, file, 0);
  close(file);
  if (mapping == MAP_FAILED) throw std::runtime_error("it is empty or can't be mapped");
  // Set before ReadDirectory, which may throw: the destructor then unmaps the file.
  made->_mapping = mapping;
  made->_bytes = {static_cast<const std::byte*>(mapping), size_t(info.st_size)};
  made->ReadDirectory();
  return made;
}

std::shared_ptr<const Archive> Archive::FromBytes(std::string bytes) {
  std::shared_ptr<Archive> made(new Archive);
  // Moved before it is viewed: a short string may keep its characters inside the object, where
  // moving leaves them behind.
  made->_owned = std::move(bytes);
  made->_bytes = std::as_bytes(std::span(made->_owned));
  made->ReadDirectory();
  return made;
}

std::shared_ptr<const Archive> Archive::Empty() {
  std::shared_ptr<Archive> made(new Archive);
  // Needed even without files: bit_ceil(0 * 2 + 1) makes one free slot, at which Look stops.
  made->MakeIndex();
  return made;
}

Archive::~Archive() {
  if (_mapping) munmap(_mapping, _bytes.size());
}

void Archive::ReadDirectory() {
  // Offsets 10 and 16 of the end record hold the number of names and the start of their list.
  // 70000 cut to two bytes reads as 4464, so the loop goes on while entries follow.
  size_t end = FindEnd(_bytes), count = Number<uint16_t>(_bytes, end + 10), at = Number<uint32_t>(_bytes, end + 16);
  // The count has two bytes only, so a large pack has more names than it says.
  for (size_t i = 0; i < count || Number<uint32_t>(_bytes, at) == kName; ++i) {
    auto entry = Piece(_bytes, at, 46);
    if (Number<uint32_t>(entry, 0) != kName) throw std::runtime_error("its list of names is broken");
    auto name = Piece(_bytes, at + 46, Number<uint16_t>(entry, 28));
    at += 46 + name.size() + Number<uint16_t>(entry, 30) + Number<uint16_t>(entry, 32);
    std::string_view path(reinterpret_cast<const char*>(name.data()), name.size());
    if (path.empty() || path.ends_with('/')) continue;  // a folder
    size_t size = Number<uint32_t>(entry, 24), data = Number<uint32_t>(entry, 42);
    if (Number<uint16_t>(entry, 10) || Number<uint32_t>(entry, 20) != size)
      throw std::runtime_error(fmt::format("\"{}\" is compressed; packs hold files as they are", path));
    auto header = Piece(_bytes, data, 30);  // has fields of its own before the data
    data += 30 + Number<uint16_t>(header, 26) + Number<uint16_t>(header, 28);
    _files.push_back({path, Piece(_bytes, data, size), 0});
  }
  MakeIndex();
}

void Archive::MakeIndex() {
  struct Named {
    std::string key;
    File file;
  };
  std::vector<Named> named;
  named.reserve(_files.size());
  for (File& file : _files) {
    Name name("", file.path);
    if (!name.valid) throw std::runtime_error("a name in it is too long");
    file.ending = name.ending;
    named.push_back({std::string(name.Text()), file});
  }
  std::ranges::sort(named, [](const Named& a, const Named& b) {
    if (int order = a.key.compare(b.key)) return order < 0;
    // The bits rise in the order of kEndings, so a key's first file is the preferred one. For 0
    // the subtraction wraps to 4294967295.
    if (a.file.ending != b.file.ending) return a.file.ending - 1 < b.file.ending - 1;  // an unknown ending comes last
    return a.file.path < b.file.path;
  });

  // Counted beforehand because the table never grows. "ui/login/kit" after "ui/icons/sword" shares
  // "ui/", and the slash left in "login/kit" adds one folder.
  size_t names = named.size();
  std::string_view last;
  for (auto& [key, file] : named) {
    if (size_t(std::ranges::count(key, '/')) > kDeepest) throw std::runtime_error("its folders are too deep");
    auto other = std::ranges::mismatch(key, last).in1;
    names += size_t(std::count(other, key.end(), '/'));  // folders that the file before isn't in
    last = key;
  }
  if (names > kMostNames) throw std::runtime_error("it has too many files and folders");
  // More than twice as many slots as names, so Look always meets a free one. Three names:
  // bit_ceil(7) = 8 slots.
  _hashes.resize(std::bit_ceil(names * 2 + 1));
  _known.resize(_hashes.size());
  std::string_view hidden;
  for (uint32_t i = 0; i < named.size(); ++i) {
    auto& [key, file] = named[i];
    if (i && named[i - 1].file.path == file.path)
      throw std::runtime_error(fmt::format("\"{}\" stands in it twice", file.path));
    if (i && named[i - 1].key == key && named[i - 1].file.ending == file.ending) hidden = file.path;
    _files[i] = file;
    Found& own = Take(key);
    if (own.count++ == 0) own.first = i;
    // "ui/login/kit" is counted below "ui" and "ui/login". Starting at 1 keeps a leading "/" from
    // making a nameless folder.
    for (size_t slash = key.find('/', 1); slash != key.npos; slash = key.find('/', slash + 1)) {
      Found& above = Take(std::string_view(key).substr(0, slash));
      if (above.countBelow++ == 0) above.firstBelow = i;
    }
  }
  if (!hidden.empty()) LogWarning("[Pack] \"{}\" is hidden by a name that differs only in case", hidden);
}

// The name's place in the tables, or the free one where it belongs.
size_t Archive::Look(const Name& name) const {
  // A power of two lets "& last" wrap around. Names are not removed, so the first free slot proves
  // that a name is absent. _known is read only when the whole hash agrees.
  size_t last = _hashes.size() - 1, at = name.hash & last;
  for (; _hashes[at]; at = (at + 1) & last)
    if (_hashes[at] == name.hash && _known[at].length == name.size &&
        !std::memcmp(&_keys[_known[at].key], name.text, name.size))
      break;
  return at;
}

Archive::Found& Archive::Take(std::string_view key) {
  Name name(key);
  size_t at = Look(name);
  if (!_hashes[at]) {
    _hashes[at] = name.hash;
    // An offset, not a pointer, because _keys moves as it grows.
    _known[at].key = uint32_t(_keys.size());
    _known[at].length = uint32_t(key.size());
    _keys += key;
  }
  return _known[at].found;
}

Archive::Found Archive::Find(std::string_view text, std::string_view folder) const {
  Name name(folder, text);
  size_t at = name.valid ? Look(name) : 0;
  if (!name.valid || !_hashes[at]) return {};
  Found found = _known[at].found;
  found.ending = name.ending;
  return found;
}

}  // namespace engine
