// ZUR: the older cash shop, on an exported layout that names these classes and fills their public fields. It sells to
// the player alone: there are no gifts, refunds or basket.
//
//   layout.Get<ZUR>()->ShowMall();
#pragma once
#include "engine/base/text.h"
#include "engine/ui/controls.h"
#include "kit/timing.h"
#include "ui/screens/store/zur_wares.h"

class ZurItem;
class ZurSatinAl;

// Another icon for the item of that name.
struct ZurIcons {
  std::string name;
  std::shared_ptr<Sprite> esyaIcon;
  static void Fields(FieldList&);
};

class ZUR : public Component {
 public:
  Ref<Text> TCText;
  std::shared_ptr<Sprite> NoItemIcon;
  Ref<Node> ItemsParent, itemOrginal;  // of the cards; the one that they are copies of
  Ref<Node> satinAlPanel;              // the buy panel, with these in it:
  Ref<Image> satinAlIcon;
  Ref<Text> satinAlIsim, satinAlAciklama;                // name, description
  Ref<Text> satinAlFiyat, satinAlMiktar, satinAlToplam;  // price, quantity, total
  std::vector<ZurIcons> zurIcons;
  Ref<Node> ePinButton;
  Ref<InputField> searchBar;

  TextMap<Ref<ZurItem>> ItemList;  // the cards by their store ids

  void ShowMall();
  void ZurYukle();  // loads it
  void SearchItem() { RebuildList(); }
  void Close();
  void ItemSatinAlShow(const std::string& name, const std::string& description, const std::string& id,
                       const std::string& price, const std::string& quantity, std::shared_ptr<Sprite> icon);
  void TryPurchase();

  void Enabled();
  void Disabled();
  void Update();
  static void Fields(FieldList&);

 private:
  void Wire();
  void WireBuyPanel();
  void WireEpinPanel();
  void EnsureCategoryRow();

  void OnCatalogChanged();
  void RebuildCategories();
  void AddCategoryButton(const ZurCategory& category);
  void RebuildList();
  std::shared_ptr<Sprite> IconOf(uint32_t itemId, std::string_view name);
  std::shared_ptr<Sprite> SpriteFromItem(uint32_t iconId);
  void RefreshCash();

  void HideBuy();
  void ChangeQty(int step);
  void RefreshBuyTotals();
  bool Buying() const { return _order.Busy() || _justBought.Running(); }
  void ShowBuyError(std::string_view message);

  void ToggleEpin();
  void RedeemEpin();
  void OnPpCardResult(uint8_t result);

  bool _wired = false;
  uint32_t _filterCat = 0;
  QelZurItemInfo _selected;  // as the buy panel shows it
  Ref<ZurSatinAl> _satinAl;
  Ref<Node> _catRow;
  ZurOrder _order;
  Countdown _justBought;  // the second half of a double tap must not buy again
  std::vector<Ref<Node>> _spawned, _catButtons;
  std::unordered_map<uint32_t, std::shared_ptr<Sprite>> _iconCache;
};

// The state of the buy panel.
class ZurSatinAl : public Component {
 public:
  std::string id;  // in the store
  int32_t amount = 1;
  Ref<Node> hata;   // the error's panel
  Ref<Text> cikti;  // and its text
  Ref<Node> loadingBlock;
  Ref<Button> buton;

  void satinAl();        // buys
  void AktifEtButonu();  // ready for a purchase
  void ShowError(std::string_view message);
  static void Fields(FieldList&);
};

// The card of one offer.
class ZurItem : public Component {
 public:
  Ref<ZUR> owner;
  std::string id;  // in the store
  uint32_t ItemId = 0, Price = 0, BuyCount = 0;
  uint8_t PriceType = 0, Category = 0;
  std::string isim, aciklama, miktar, fiyat;  // name, description, quantity, price
  std::shared_ptr<Sprite> Icon;

  void Bind(ZUR& shop, const QelZurItemInfo& offer, std::shared_ptr<Sprite> icon);
  void ButtonBas();  // opens the buy panel
  static void Fields(FieldList&);

 private:
  void ApplyVisuals();
};
