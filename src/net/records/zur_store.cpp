#include "net/records/zur_store.h"

#include "net/records/game_scope.h"

namespace {

uint32_t EffectivePrice(uint32_t listPrice, uint32_t discount) {
  return discount != 0 ? std::min(discount, listPrice) : listPrice;
}

template <class Row>
void Replace(std::vector<Row>& rows, std::vector<Row> told, Event<>& changed) {
  if (rows == told) return;
  rows = std::move(told);
  changed();
}

}  // namespace

void QelZurItemInfo::Fields(QelRecordIo& io) {
  io(Id, Category, ItemId, Durability, Flag, Expiration, WirePriceType, ListPrice, Discount, Description);
  PriceType = WirePriceType == 1 ? 1 : 0;
  BuyCount = 1;
  Price = EffectivePrice(ListPrice, Discount);
}

void QelZurCategoryInfo::Fields(QelRecordIo& io) {
  io.As<uint8_t>(Id);
  io(Name);
  Status = 1;
}

void QelZurRefundItem::Fields(QelRecordIo& io) {
  io.As<uint32_t>(Serial);
  io(Category);
  io.Skip(1);
  io(ItemId);
  io.As<int32_t>(Duration);
  io.Skip(2);
  io(ExpiredTime, BuyType, ListPrice, Discount, Description);
  Count = 1;
  Price = EffectivePrice(ListPrice, Discount);
}

static const EndsWith connection{GameScope::Connection,
                                 QelZurStore::Clear};  // also when the connection ended without a prompt

void QelZurStore::SetCatalog(std::vector<QelZurItemInfo> items) {
  CatalogReady = true;
  Replace(Items, std::move(items), CatalogChanged);
}

void QelZurStore::SetCategories(std::vector<QelZurCategoryInfo> categories) {
  Replace(Categories, std::move(categories), CatalogChanged);
}

void QelZurStore::SetRefundList(std::vector<QelZurRefundItem> items) {
  Replace(Refunds, std::move(items), RefundChanged);
}

void QelZurStore::SetOffers(std::vector<QelZurBalanceOffer> offers) {
  Replace(Offers, std::move(offers), OffersChanged);
}

void QelZurStore::AddRefund(const QelZurRefundItem& item) {
  if (item.Serial == 0) return;
  const auto same = std::ranges::find(Refunds, item.Serial, &QelZurRefundItem::Serial);
  same == Refunds.end() ? Refunds.push_back(item) : void(*same = item);
  RefundChanged();
}

void QelZurStore::RemoveRefund(uint64_t serial, uint32_t itemId) {
  std::erase_if(Refunds,
                [&](const auto& item) { return item.Serial == serial && (itemId == 0 || item.ItemId == itemId); });
  RefundChanged();
}

void QelZurStore::ClearRefunds() {
  if (!Refunds.empty()) SetRefundList({});
}

void QelZurStore::AddBasket(uint32_t storeItemId, uint32_t itemId, int32_t count) {
  if (storeItemId == 0 || count < 1) return;
  const auto line = std::ranges::find(Basket, storeItemId, &QelZurBasketLine::StoreItemId);
  if (line == Basket.end()) {
    Basket.push_back({storeItemId, itemId, count});
  } else {
    line->Count = wire::Nearest<int32_t>(int64_t{line->Count} + count);
  }
  BasketChanged();
}

void QelZurStore::RemoveBasket(uint32_t storeItemId) {
  std::erase_if(Basket, [&](const auto& line) { return line.StoreItemId == storeItemId; });
  BasketChanged();
}

void QelZurStore::ClearBasket() {
  if (Basket.empty()) return;
  Basket.clear();
  BasketChanged();
}

void QelZurStore::Clear() {
  Items.clear();
  Categories.clear();
  Refunds.clear();
  Offers.clear();
  Basket.clear();
  CatalogReady = false;
  CatalogChanged();
  RefundChanged();
  OffersChanged();
  BasketChanged();
}
