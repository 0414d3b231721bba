/*
 * Reads item records whose middle part depends on the class of the item: none for a sword, one
 * block for a familiar, another for a cypher ring. The record doesn't name its class, so the
 * reader asks ItemClassOf, which the fixture replaces for the case.
 */
#include "net/records/item_data.h"

#include "support/record_bytes.h"

namespace {

struct KnownItems {
  KnownItems() {
    ItemClassOf = [](uint32_t id) -> uint8_t { return id == 5 ? kFamiliarClass : id == 6 ? kCypherRingClass : 0; };
  }
  ~KnownItems() { ItemClassOf = before; }
  // The initializer runs before the constructor's body, so this holds the former function, which
  // the destructor puts back.
  decltype(ItemClassOf) before = ItemClassOf;
};

}  // namespace

TEST_CASE_FIXTURE(KnownItems, "an item record carries what its class has") {
  const auto sword = ThereAndBack<QelItemData>(
      "04030201 ffffffff 03000000 0700 00000000"                  // item, durability -1, three of them, flag, no block
      "09000000 0100 0200 0300 0400 0500 02 08070605 04030201");  // expiration, souls, obtained, serial
  CHECK(sword.ItemId == 0x01020304);
  CHECK(sword.Durability == -1);
  CHECK(sword.Soul[4] == 5);
  CHECK(sword.Serial == 0x0102030405060708);

  const auto familiar = ThereAndBack<QelItemData>(
      "05000000 00000000 01000000 0000 01000000"
      "0200 4162 03 10 2c01 e803"  // "Ab", type 3, level 16, 3.00%, satisfaction 1000
      "00000000 0000 0000 0000 0000 0000 00 0000000000000000");
  REQUIRE(familiar.Special);
  CHECK(familiar.Special->Name == "Ab");
  CHECK(familiar.Special->Satisfaction == 1000);

  // The ring has race and nation in the two bytes where the familiar has its satisfaction.
  const auto ring = ThereAndBack<QelItemData>(
      "06000000 00000000 01000000 0000 01000000"
      "0000 03 10 2c01 0d 02"
      "00000000 0000 0000 0000 0000 0000 00 0000000000000000");
  REQUIRE(ring.Special);
  CHECK(ring.Special->Race == 13);
  CHECK(ring.Special->Nation == 2);

  // A block is announced, but class 0 doesn't tell its length. Everything behind it would be
  // misread, so reading throws.
  QelByteBuffer unknown = Body("7b000000 00000000 01000000 0000 01000000 0000");
  CHECK_THROWS_WITH(unknown.Get<QelItemData>(), "MyInfo special block class unknown item=123 class=0");
}
