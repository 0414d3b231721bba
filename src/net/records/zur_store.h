#pragma once
#include "engine/scene/event.h"
#include "kit/engine.h"
#include "net/wire/byte_buffer.h"

struct QelZurItemInfo {
  static constexpr size_t LeastSize = 30;  // on the wire

  uint32_t Id = 0;      // in the shop
  uint32_t ItemId = 0;  // in the game
  uint32_t Price = 0;
  uint8_t Category = 0;
  uint32_t BuyCount = 0;
  uint8_t PriceType = 0, WirePriceType = 0;
  int32_t Durability = 0;
  uint16_t Flag = 0;
  uint32_t Expiration = 0, ListPrice = 0, Discount = 0;
  std::string Description;
  bool Featured = false;

  bool operator==(const QelZurItemInfo&) const = default;
  void Fields(QelRecordIo& io);
};

struct QelZurCategoryInfo {
  static constexpr size_t LeastSize = 3;

  uint32_t Id = 0;
  std::string Name;
  uint8_t Status = 0;

  bool operator==(const QelZurCategoryInfo&) const = default;
  void Fields(QelRecordIo& io);
};

struct QelZurRefundItem {
  static constexpr size_t LeastSize = 31;

  uint64_t Serial = 0;
  uint32_t ItemId = 0, Price = 0, ExpiredTime = 0;
  uint16_t Count = 0, Duration = 0;
  uint32_t BuyingTime = 0;
  uint8_t BuyType = 0, Category = 0;
  uint32_t ListPrice = 0, Discount = 0;
  std::string Description;

  bool operator==(const QelZurRefundItem&) const = default;
  void Fields(QelRecordIo& io);
};

struct QelZurBalanceOffer {
  static constexpr size_t LeastSize = 12;

  uint32_t Index = 0;
  int32_t Balance = 0, GameCash = 0;

  bool operator==(const QelZurBalanceOffer&) const = default;
  void Fields(QelRecordIo& io) { io(Index, Balance, GameCash); }
};

struct QelZurBasketLine {
  uint32_t StoreItemId = 0, ItemId = 0;
  int32_t Count = 0;
};

// What the cash shop sells, what the player put into the basket, and what can still be given back.
class QelZurStore {
 public:
  static inline std::vector<QelZurItemInfo> Items;
  static inline std::vector<QelZurCategoryInfo> Categories;
  static inline std::vector<QelZurRefundItem> Refunds;
  static inline std::vector<QelZurBalanceOffer> Offers;
  static inline std::vector<QelZurBasketLine> Basket;
  static inline bool CatalogReady = false;

  static inline Event<> CatalogChanged, RefundChanged, OffersChanged, BasketChanged;

  // Each opening of the shop asks for these anew. The same once more changes nothing, or the shop would replace its
  // buttons under the player's finger.
  static void SetCatalog(std::vector<QelZurItemInfo> items);
  static void SetCategories(std::vector<QelZurCategoryInfo> categories);
  static void SetRefundList(std::vector<QelZurRefundItem> items);
  static void SetOffers(std::vector<QelZurBalanceOffer> offers);

  static void AddRefund(const QelZurRefundItem& item);  // takes the place of the one with its serial
  static void RemoveRefund(uint64_t serial, uint32_t itemId = 0);
  static void ClearRefunds();

  static void AddBasket(uint32_t storeItemId, uint32_t itemId, int32_t count);
  static void RemoveBasket(uint32_t storeItemId);
  static void ClearBasket();

  static void Clear();
};
