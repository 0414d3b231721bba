/*
 * Opens a ZIP pack of uncompressed files and finds them by name, whatever the case of ASCII
 * letters or the kind of slash. Open and FromBytes set _bytes, ReadDirectory collects views into
 * them in _files, and MakeIndex sorts the files and builds a hash table whose slots name ranges of
 * that order. Find folds its text through the same Name and returns the ranges of one slot. The
 * views live only as long as the archive, which holds the mapping or the bytes.
 */
#include "engine/archive.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include "engine/text.h"

namespace engine {
namespace {

constexpr size_t kLongest = 500, kDeepest = 20;  // bytes of a name, folders above it

// ASCII letters in lower case, "\" as "/".
constexpr auto kFolded = [] {
  std::array<char, 256> folded{};
  for (int c = 0; c < 256; ++c) folded[size_t(c)] = char(c >= 'A' && c <= 'Z' ? c + 32 : c == '\\' ? '/' : c);
  return folded;
}();

// The bit of a known ending by its place in kEndings, or 0. The last "." counts only behind the
// last "/", so "a.b/c" has no ending.
uint32_t EndingOf(std::string_view name) {
  auto dot = name.find_last_of("./");
  if (dot == name.npos || dot == 0 || name[dot] == '/') return 0;
  auto ending = name.substr(dot);
  for (size_t i = 0; i < std::size(Archive::kEndings); ++i)
    if (ending.size() == Archive::kEndings[i].size() && EqualFold(ending, Archive::kEndings[i])) return 1u << i;
  return 0;
}

uint32_t Hash(std::string_view text) {
  // Starting from the size tells apart texts that differ only in zero bytes at the end, since the
  // last word is filled up with zeros.
  uint64_t hash = text.size();
  while (!text.empty()) {
    uint64_t word = 0;
    size_t n = std::min<size_t>(text.size(), 8);
    std::memcpy(&word, text.data(), n);
    hash = (hash ^ word) * 0x9E3779B97F4A7C15;
    hash ^= hash >> 32;
    text.remove_prefix(n);
  }
  return uint32_t(hash);
}

std::span<const std::byte> Piece(std::span<const std::byte> bytes, size_t at, size_t size) {
  // Subtracting avoids the overflow that at + size could have. Of 100 bytes, 20 from 90 on fail
  // because only 10 are left.
  if (at > bytes.size() || size > bytes.size() - at) throw std::runtime_error("it is cut short or no pack");
  return bytes.subspan(at, size);
}

template <class T>
T Number(std::span<const std::byte> bytes, size_t at) {
  T value;
  // Copied because fields in a pack stand at any address. The bytes keep their order, so this
  // needs a little-endian machine, as ZIP is.
  std::memcpy(&value, Piece(bytes, at, sizeof(T)).data(), sizeof(T));
  return value;
}

// The end of a ZIP file's list of names says where that list begins. Remarks may follow it.
size_t FindEnd(std::span<const std::byte> bytes) {
  constexpr size_t kSize = 22, kLongestRemark = 65535;
  // Goes backwards from the last place where the record fits, so the match nearest the end wins.
  // Fewer than 22 bytes skip the loop and throw.
  for (size_t back = kSize; back <= std::min(bytes.size(), kSize + kLongestRemark); ++back)
    if (Number<uint32_t>(bytes, bytes.size() - back) == 0x06054b50) return bytes.size() - back;
  throw std::runtime_error("it is cut short or no pack");
}

}  // namespace

// A name as the index knows it: folded, its known ending taken off.
struct Archive::Name {
  Name(std::string_view folder, std::string_view name) {
    Add(folder), Add(name);
    // Folder and name are folded as one text, and the result has to fit into kLongest again.
    if (!ascii) {
      std::string folded = FoldKey(Text());
      size = 0;
      Add(folded);
    }
    // The ending leaves the key but stays as a bit, so files that differ only in known endings
    // share a slot.
    if ((ending = EndingOf(Text()))) size = Text().rfind('.');
  }
  void Add(std::string_view part) {
    // size stays within kLongest, so the subtraction can't wrap. Once false, valid stays false.
    valid &= part.size() <= kLongest - size;
    if (!valid) return;
    for (char c : part) {
      text[size++] = kFolded[uint8_t(c)];
      ascii &= c >= 0;
    }
  }
  std::string_view Text() const { return {text, size}; }

  char text[kLongest];
  size_t size = 0;
  uint32_t ending = 0;
  bool ascii = true, valid = true;
};

std::shared_ptr<const Archive> Archive::Open(const std::string& path) {
  std::shared_ptr<Archive> made(new Archive);
  int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  if (file < 0) throw std::runtime_error(std::strerror(errno));
  struct stat info {};
  void* mapping = MAP_FAILED;
  if (fstat(file, &info) == 0 && info.st_size > 0) mapping = mmap(nullptr, size_t(info.st_size), PROT_READ, MAP_SHARED, file, 0);
  // The mapping outlives the descriptor.
  close(file);
  if (mapping == MAP_FAILED) throw std::runtime_error("it is empty or can't be mapped");
  // Both members are set before ReadDirectory, which may throw; the destructor then unmaps with
  // the right length.
  made->_mapping = mapping;
  made->_bytes = {static_cast<const std::byte*>(mapping), size_t(info.st_size)};
  made->ReadDirectory();
  return made;
}

std::shared_ptr<const Archive> Archive::FromBytes(std::string bytes) {
  std::shared_ptr<Archive> made(new Archive);
  made->_owned = std::move(bytes);
  // Taken after the move, since a short string keeps its bytes inside the object itself.
  made->_bytes = std::as_bytes(std::span(made->_owned));
  made->ReadDirectory();
  return made;
}

std::shared_ptr<const Archive> Archive::Empty() {
  std::shared_ptr<Archive> made(new Archive);
  // Needed without files too: Look reads a slot at once, and this makes a single free one.
  made->MakeIndex();
  return made;
}

Archive::~Archive() {
  if (_mapping) munmap(_mapping, _bytes.size());
}

void Archive::ReadDirectory() {
  size_t end = FindEnd(_bytes), count = Number<uint16_t>(_bytes, end + 10), at = Number<uint32_t>(_bytes, end + 16);
  for (size_t i = 0; i < count; ++i) {
    auto entry = Piece(_bytes, at, 46);
    if (Number<uint32_t>(entry, 0) != 0x02014b50) throw std::runtime_error("its list of names is broken");
    auto name = Piece(_bytes, at + 46, Number<uint16_t>(entry, 28));
    // Steps over the name and the two fields of varying length behind it to the next entry.
    at += 46 + name.size() + Number<uint16_t>(entry, 30) + Number<uint16_t>(entry, 32);
    std::string_view path(reinterpret_cast<const char*>(name.data()), name.size());
    if (path.empty() || path.ends_with('/')) continue;  // a folder
    size_t size = Number<uint32_t>(entry, 24), data = Number<uint32_t>(entry, 42);
    if (Number<uint16_t>(entry, 10) || Number<uint32_t>(entry, 20) != size)
      throw std::runtime_error(fmt::format("\"{}\" is compressed; packs hold files as they are", path));
    auto header = Piece(_bytes, data, 30);  // has fields of its own before the data
    // With a header at 1000, a name of 10 bytes and 4 extra ones, the data begins at 1044.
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
  // Sorting puts equal keys side by side, and also all keys that begin with the same folder, so
  // one start and one count describe either group. Subtracting 1 turns ending 0 into the largest
  // number.
  std::ranges::sort(named, [](const Named& a, const Named& b) {
    int order = a.key.compare(b.key);
    return order ? order < 0 : a.file.ending - 1 < b.file.ending - 1;  // an unknown ending comes last
  });

  size_t folders = 0;
  for (auto& n : named) {
    auto depth = size_t(std::ranges::count(n.key, '/'));
    if (depth > kDeepest) throw std::runtime_error("its folders are too deep");
    folders += depth;
  }
  // Room for every file and every folder above it, doubled, so a free slot is left to end each
  // search in Look. Three files two folders deep need 2 * 9 + 1 = 19, which becomes 32; the mask
  // in Look needs a power of two.
  _slots.resize(std::bit_ceil(2 * (named.size() + folders) + 1));
  for (uint32_t i = 0; i < named.size(); ++i) {
    auto& [key, file] = named[i];
    // Equal pairs are neighbours after sorting. Names that differ only in case count as the same.
    if (i && named[i - 1].key == key && named[i - 1].file.ending == file.ending)
      throw std::runtime_error(fmt::format("\"{}\" stands in it twice", file.path));
    _files[i] = file;
    Slot& own = Take(key);
    if (own.count++ == 0) own.first = i;
    // "a/b/c" counts below "a" and "a/b". Starting at 1 keeps a leading slash from making an empty
    // key, whose length would mark a free slot.
    for (size_t slash = key.find('/', 1); slash != key.npos; slash = key.find('/', slash + 1)) {
      Slot& above = Take(std::string_view(key).substr(0, slash));
      if (above.countBelow++ == 0) above.firstBelow = i;
    }
  }
}

// The key's slot, or the free one where it belongs.
size_t Archive::Look(std::string_view key, uint32_t hash) const {
  size_t at = hash & (_slots.size() - 1);
  // Comparing hashes first spares most text comparisons. A taken slot with another key sends the
  // search to the next one, around the end if need be.
  while (_slots[at].length && (_slots[at].hash != hash || std::string_view(_keys).substr(_slots[at].key, _slots[at].length) != key))
    at = (at + 1) & (_slots.size() - 1);
  return at;
}

Archive::Slot& Archive::Take(std::string_view key) {
  uint32_t hash = Hash(key);
  Slot& slot = _slots[Look(key, hash)];
  if (!slot.length) {
    // The key is kept as an offset because _keys may move while it grows.
    slot.hash = hash, slot.key = uint32_t(_keys.size()), slot.length = uint32_t(key.size());
    _keys += key;
  }
  return slot;
}

Archive::Found Archive::Find(std::string_view text, std::string_view folder) const {
  Name name(folder, text);
  if (!name.valid || !name.size) return {};
  // An unknown name ends at a free slot, whose counts of 0 make both ranges empty.
  const Slot& slot = _slots[Look(name.Text(), Hash(name.Text()))];
  std::span<const File> files(_files);
  return {files.subspan(slot.first, slot.count), files.subspan(slot.firstBelow, slot.countBelow), name.ending};
}

}  // namespace engine
