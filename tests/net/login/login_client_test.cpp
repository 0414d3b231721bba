/*
 * Pins the digest of a password under a known key, and the splitting of a login notice into pairs.
 * The hash reads its key from the shared Config(), so the case fills the key before hashing and
 * clears it at the end.
 */
#include "net/login/login_client.h"

#include <doctest/doctest.h>

#include "boot/client_config.h"
#include "net/login/password_hash.h"

TEST_CASE("a password's digest") {
  auto& key = Config().passwordKey;
  for (size_t bit = 0; bit < key.size(); ++bit) key[bit] = static_cast<uint8_t>(bit);
  CHECK(QelPasswordHash::Hash("") == "");
  // The digits are base 36, lowest first and padded with 0: 17 is H, 30 is U.
  CHECK(QelPasswordHash::Hash("a") == "HU00000");  // 97 + 1000 = 17 + 30 * 36
  CHECK(QelPasswordHash::Hash("abcde").size() == 14);
  const std::string longest(36, '\xff');
  CHECK(QelPasswordHash::Hash(longest) == QelPasswordHash::Hash(longest + "more"));
  std::ranges::rotate(key, key.begin() + 1);
  CHECK(QelPasswordHash::Hash("a") == "YO10000");  // each bit counts one place higher: 2194
  key = {};
}

TEST_CASE("news are pairs of title and text") {
  const auto read = [](std::string_view notice) {
    std::string text;
    for (const auto& item : QelLoginClient::ParseLoginNotice(notice)) text += item.Title + "=" + item.Message + ";";
    return text;
  };
  CHECK(read("") == "");
  CHECK(read(" Title # One\\ntwo #extra") == "Title=One\ntwo;");
  CHECK(read("#only text") == "=only text;");
  // The empty first pair yields nothing, and the list ends before D.
  CHECK(read("##A#1#B#2#C#3#D#4") == "A=1;B=2;C=3;");
}
