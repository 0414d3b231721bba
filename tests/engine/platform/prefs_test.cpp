/*
 * Runs preferences and secrets against a real file in a temporary folder. The cases use Close as a
 * restart: what is read after it has to come from the disk, not from memory. Secrets are stored as
 * text preferences whose key starts with "secret.", while their key file lies beside the
 * preferences, so the last case can tamper with both.
 */
#include "engine/platform/prefs.h"

#include <doctest/doctest.h>

#include "engine/base/text.h"
#include "engine/platform/files.h"
#include "engine/platform/secrets.h"
#include "support/temp_folder.h"

using namespace engine;

namespace {

/// Preferences in a folder of their own.
struct Fixture {
  Fixture() { Files::SetFolders({folder.Path()}); }
  // Runs before the members are destroyed, so the preferences are closed while their folder still
  // exists.
  ~Fixture() { Prefs::Close(); }

  TempFolder folder;
  // Built from `folder`, which therefore has to be declared first.
  const std::string file = folder / "preferences.txt";
};

}  // namespace

TEST_CASE_FIXTURE(Fixture, "Preferences survive a restart, whatever their key and text") {
  // Tab and newline separate fields and lines in the file, and a backslash before an n looks like
  // an escaped newline; all of them have to come back unchanged.
  const std::string odd = "Kılıç\t\\n\n1";
  Prefs::SetInt(odd, int(0xFFFFFFFEu));
  Prefs::SetFloat("volume", 0.1f);
  Prefs::SetText("text", odd);
  Prefs::SetText("empty", "");
  Prefs::SetInt("gone", 1);
  Prefs::Delete("gone");
  Prefs::Close();
  CHECK(unsigned(Prefs::Int(odd)) == 0xFFFFFFFEu);
  CHECK(Prefs::Float("volume") == 0.1f);
  CHECK(Prefs::Text("text") == odd);
  CHECK(Prefs::Has("empty"));
  CHECK(!Prefs::Has("gone"));
  CHECK(Prefs::Int("volume", 7) == 7);  // another type
}

TEST_CASE_FIXTURE(Fixture, "Save writes in the background; a failed write is made up for") {
  Prefs::SetInt("a", 1);
  Prefs::Save();
  // Waits for the background write, 500 times 10 ms or about 5 s at most.
  for (int i = 0; i < 500 && !Files::Exists(file); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
  CHECK(Files::Read(file) == "i\ta\t1\n");

  // A folder with something in it at the ".new" path makes the write fail, and the old file has to
  // stay whole. The second Flush follows no new Set, so the value 2 must still count as unsaved.
  Files::MakeFolder(file + ".new/in the way");
  Prefs::SetInt("a", 2);
  Prefs::Flush();
  CHECK(Files::Read(file) == "i\ta\t1\n");
  std::filesystem::remove_all(file + ".new");
  Prefs::Flush();
  CHECK(Files::Read(file) == "i\ta\t2\n");
}

TEST_CASE_FIXTURE(Fixture, "A torn or damaged file loses only what is damaged") {
  // One fault each: an unknown type, a number that isn't one, an empty line, and a last line
  // without its newline.
  Files::Write(file, "i\ta\t1\nx\tb\t1\ni\tc\tmany\n\nf\td\t2.5\ni\tcut\t10");  // the last number may have been 100
  CHECK(Prefs::Int("a") == 1);
  CHECK(Prefs::Float("d") == 2.5f);
  for (const char* key : {"b", "c", "cut"}) CHECK(!Prefs::Has(key));
}

TEST_CASE_FIXTURE(Fixture, "Secrets can't be read from the files, nor swapped") {
  const std::string password = "pa55word-ş";
  Secrets::Set("QelLogin.Password", password);
  Secrets::Set("other", "");
  Prefs::Close();
  CHECK(Secrets::Get("QelLogin.Password") == password);
  CHECK(Secrets::Get("other") == "");
  CHECK(!Secrets::Get("none"));
  const std::string stored = Files::Read(file).value();
  CHECK(!ContainsFold(stored, password));
  CHECK(!ContainsFold(stored, Hex(password)));
  const auto mode = std::filesystem::status(folder / "secrets.key").permissions();
  CHECK(mode == (std::filesystem::perms::owner_read | std::filesystem::perms::owner_write));

  // A stored secret copied to another name has to be refused, so what is stored depends on the
  // name too.
  Prefs::SetText("secret.other", Prefs::Text("secret.QelLogin.Password"));
  CHECK(!Secrets::Get("other"));
  Prefs::SetText("secret.other", "00ff");
  CHECK(!Secrets::Get("other"));
  // Without the key file the old secret is lost, but a new Set has to work again.
  Files::Delete(folder / "secrets.key");
  CHECK(!Secrets::Get("QelLogin.Password"));
  Secrets::Set("QelLogin.Password", "new");
  CHECK(Secrets::Get("QelLogin.Password") == "new");
  Secrets::Delete("QelLogin.Password");
  CHECK(!Secrets::Get("QelLogin.Password"));
}
