// QelMerchantScrollScreen: all that the stalls sell, to be searched and sorted. A tap on a row leads to its stall.
//
//   if (auto* search = QelMerchantScrollScreen::Instance()) search->Open();
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "kit/singleton.h"
#include "net/records/in_flight.h"

namespace engine {
class InputField;
class Template;
}  // namespace engine
struct QelMerchantOfficialEntry;

class QelMerchantScrollScreen : public Component, public Singleton<QelMerchantScrollScreen> {
 public:
  static constexpr uint32_t ScrollItemId = 810166000;

  void Open();
  void Close();
  void HandleList(const std::vector<QelMerchantOfficialEntry>& found);
  void HandleFail(uint8_t code);

 private:
  struct Row {
    int16_t Sid = 0;
    std::string_view Merchant;
    uint32_t ItemId = 0;
    uint32_t Price = 0;
    uint8_t PriceType = 0;
    std::string_view ItemName;
  };

  void Build();
  void WireControls();
  void SortBy(bool price);
  void Refresh();
  std::vector<const Row*> BestRows() const;
  void AddLine();
  void Show(const Row&, Node& line);
  void MoveToMerchant(int16_t sid, const std::string& merchant);

  Ref<Node> _root;
  Ref<Node> _content;
  Ref<InputField> _search;
  InFlight<> _listing;  // which costs coins
  std::shared_ptr<Template> _rowTemplate;
  std::vector<Row> _data;  // its texts are kept by the next two
  std::vector<std::string> _merchants;
  std::unordered_map<uint32_t, std::string> _itemNames;
  std::vector<Ref<Node>> _lines;
  bool _sortByPrice = false;
};
