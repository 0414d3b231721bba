/*
 * Checks how assets are looked up in a package and what happens to packages and files that can't
 * be read. Most lookups run on packages built in memory by OpenPack, while the damaged ones are
 * written to a temporary folder and opened from there. Word is an asset kind made for these cases:
 * it can fail on purpose and can give several assets from one file. A log listener counts the
 * complaints, because one failure must give exactly one line.
 */
#include <doctest/doctest.h>

#include <fstream>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "support/pack_maker.h"
#include "support/temp_folder.h"

using namespace engine;

namespace {

struct Word : Asset {  // several in one file, split by blanks
  static constexpr std::string_view kEndings = ".txt .json";
  // The whole text becomes one name here, while LoadAll makes one asset of each piece. Text that
  // starts with "bad" throws, to show how a failed load is reported.
  static std::shared_ptr<Word> Load(const AssetSource& source) {
    if (source.Text().starts_with("bad")) throw std::runtime_error("no words");
    return Make(source.Text());
  }
  static std::vector<std::shared_ptr<Word>> LoadAll(const AssetSource& source) {
    std::vector<std::shared_ptr<Word>> all;
    for (auto& word : Split(source.Text(), " ")) all.push_back(Make(word));
    return all;
  }
  static std::shared_ptr<Word> Make(std::string_view name) {
    auto made = std::make_shared<Word>();
    made->name = name;
    return made;
  }
};

std::string NamesOf(const auto& assets) {
  std::string names;
  for (auto& asset : assets) names += asset->name + " ";
  return names;
}

}  // namespace

TEST_CASE("assets are found by name, kind and folder") {
  auto pack = OpenPack({{"Assets/Resources/UI/Hud/Bar.txt", "t"},
                        {"Assets/Resources/UI/Hud/Bar.json", "j"},
                        {"Assets/Resources/UI/Hud/ui_us.DXT.txt", "dxt"},
                        {"Assets/Resources/UI/HudArt/far.txt", "f"},
                        {"Assets/Resources/UI/Yüzük.txt", "ring"},
                        {"Zones/harbor.scene", "{}"},
                        {"Data/TABLE", "\xEF\xBB\xBFmarked"},
                        {"Data/table.png", ""},
                        {"words.txt", "one two"}});
  // A missing asset gives "-", which tells it from a file that is there but empty.
  auto text = [&](std::string_view name, std::string_view folder = "") {
    auto found = pack->Find<TextAsset>(name, folder);
    return found ? found->text : "-";
  };
  CHECK(text("UI/Hud/Bar", "Assets/Resources/") == "j");  // .json comes before .txt
  CHECK(text("assets\\resources\\ui\\hud\\BAR.TXT") == "t");
  // ".DXT" belongs to the name and is no ending, so ".txt" is still tried after it.
  CHECK(text("Assets/Resources/UI/Hud/ui_us.DXT") == "dxt");
  CHECK(text("Assets/Resources/ui/yÜZÜK") == "ring");
  // The file has no ending at all, and its byte order mark is not part of the text.
  CHECK(text("Data/table") == "marked");
  for (auto missing :
       {"", "UI", "Assets/Resources/UI/Hud/Bar.png", "Assets/Resources/UI/Hud/Bar.txt.txt", "Zones/harbor"})
    CHECK(text(missing) == "-");
  CHECK(text(std::string(2000, 'x')) == "-");
  // Both spellings lead to the same object, not to two copies.
  CHECK(pack->Find<TextAsset>("words") == pack->Find<TextAsset>("WORDS.txt"));
  // HudArt begins with the same letters but is another folder, so "far" is left out.
  CHECK(NamesOf(pack->All<TextAsset>("Assets/Resources/UI/Hud")) == "Bar Bar ui_us.DXT ");
  CHECK(NamesOf(pack->All<Word>("words")) == "one two ");
  CHECK(pack->Find<Word>("words#two")->name == "two");
  CHECK(pack->Scenes().front() == "Zones/harbor.scene");

  // A weak pointer doesn't keep the asset alive; from the next line on the pack is its only
  // holder. `used` does hold its Word, which must therefore outlast ReleaseUnused.
  std::weak_ptr<TextAsset> unused = pack->Find<TextAsset>("words");
  auto used = pack->Find<Word>("words");
  pack->ReleaseUnused();
  CHECK(unused.expired());
  CHECK(pack->Find<Word>("words") == used);
}

TEST_CASE("what can't be read is told once and reads as missing") {
  std::vector<std::string> lines;
  LogListener listener([&](LogLevel, std::string_view line) { lines.emplace_back(line); });
  auto pack = OpenPack({{"a.txt", "bad"}});
  CHECK_FALSE(pack->Find<Word>("a"));
  CHECK_FALSE(pack->Find<Word>("a"));
  // The second search fails without a second line.
  CHECK(lines == std::vector<std::string>{"[Pack] test: a.txt: no words"});

  TempFolder folder;
  const std::string whole = MakePack({{"UI/a.txt", "text"}, {"UI/b.txt", "text"}});
  auto opens = [&](std::string bytes) {
    // The stream is a temporary, so the file is written out and closed before Open reads it.
    std::ofstream(folder / "pack") << bytes;
    lines.clear();
    bool open = bool(PackFile::Open(folder / "pack"));
    CHECK(lines.size() == (open ? 0 : 1));
    return open;
  };
  CHECK(opens(whole));
  // Cuts the package at every ninth byte, from nothing at all up to nearly the whole.
  for (size_t size = 0; size < whole.size(); size += 9) CHECK_FALSE(opens(whole.substr(0, size)));
  // The same path twice makes a package unreadable; paths that differ in case alone do not.
  CHECK_FALSE(opens(MakePack({{"UI/a.txt", ""}, {"UI/a.txt", ""}})));
  CHECK(OpenPack({{"UI/a.txt", ""}, {"ui/A.txt", ""}})->Find<TextAsset>("UI/a"));
  std::string many = whole;
  many[many.size() - 12] = 0;  // the count has two bytes only, so that of 65,536 files is 0
  CHECK(PackFile(Archive::FromBytes(many), "many").Find<TextAsset>("UI/b"));
  std::string compressed = whole;
  // Sets the compression method in the first entry of the ZIP directory to 8, deflate. Such a
  // package is refused.
  compressed[compressed.find("PK\x01\x02") + 10] = 8;
  CHECK_FALSE(opens(compressed));
  CHECK_FALSE(PackFile::Open(folder / "missing"));
  CHECK_FALSE(PackFile::Open(folder.Path()));
}
