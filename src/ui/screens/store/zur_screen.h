// QelZurScreen: the cash shop. It shows what QelZurStore holds, and asks the server for all of it anew when it opens.
//
//   QelZurScreen::Toggle();
#pragma once
#include "kit/singleton.h"
#include "kit/timing.h"
#include "ui/core/kit/code_window.h"
#include "ui/screens/store/zur_wares.h"

class ZurBuyPanel;

class QelZurScreen : public CodeWindow, public Singleton<QelZurScreen> {
 public:
  using Base = CodeWindow;
  enum Page : uint8_t { Store, Refund, Esn, Exchange, Basket, PageCount };
  QelZurScreen();

  static void Toggle() { Ensure().ToggleOpen(); }
  static void Show() { Ensure().Open(); }
  static void Hide();
  static void ApplyVisualScale();

  void ShowPage(Page page);
  void OpenBuy(uint32_t storeId);

 private:
  void Build(Panel window) override;
  void BuildTabs(const Panel& window);
  void BuildStorePage(const Panel& page);
  void BuildEsnPage(const Panel& page);
  void BuildExchangePage(const Panel& page);
  void BuildBasketPage(const Panel& page);
  void Listen();
  void Opened() override;

  void Rebuild(Page page);  // if it is the one that is seen
  void RebuildCategories();
  void RebuildStore();
  void AddCard(const ZurWare& ware);
  void RebuildRefunds();
  void RebuildOffers();
  void RebuildBasket();
  void AddBasketRow(const QelZurBasketLine& line);
  void RefreshBasketBadge();
  void RefreshCash();
  void ShowCash(uint32_t cash, uint32_t balance);

  void CheckPromo();
  void BuyBasket();
  bool MayOrder(uint8_t sub) const { return !_order.Busy() && (sub != _answered || !_justAnswered.Running()); }
  void AskToExchange(const QelZurBalanceOffer&);
  void ExchangeBalance(const QelZurBalanceOffer& offer);
  void ReturnItem(uint64_t serial);

  void OnCatalog();
  void OnStoreResult(uint8_t sub, uint8_t result);

  std::array<Panel, PageCount> _pages;
  std::array<Ref<Button>, PageCount> _tabs;
  Panel _cats, _grid, _refunds, _offers, _basket, _badge;
  Ref<Text> _cash, _basketBadge, _basketTotal;
  Ref<InputField> _search, _esn, _promo;
  Ref<ZurBuyPanel> _buy;
  Page _page = Store;
  uint32_t _filter = 0;  // the category
  ZurOrder _order;
  uint8_t _answered = 0;    // the last one
  Countdown _justAnswered;  // the second half of a double tap must not order that again
};
