// QelBuyingPazarHud: a buying stall in one window, which asks for more of what the bag holds. It stays up while the
// stall is open, and reports in a line of its own.
//
//   QelBuyingPazarHud::Ensure().BeginOpen();
#pragma once
#include "kit/singleton.h"
#include "net/records/in_flight.h"
#include "net/records/merchant_records.h"
#include "ui/core/kit/code_window.h"

class QelBuyingPazarHud : public CodeWindow, public Singleton<QelBuyingPazarHud> {
 public:
  using Base = CodeWindow;
  QelBuyingPazarHud();

  void BeginOpen();
  void Abandon();  // the server has forgotten the stall: it ends here too, without a word
  bool IsLive() const { return _phase == Phase::Live; }

 private:
  enum class Phase : uint8_t { Idle, Preparing, Live };

  void Build(Panel window) override;
  void BuildControls(const Panel& window);
  void Show();
  void RefreshButtons();
  void RebuildPick();
  void RebuildRows();
  void Log(std::string_view line);

  void OnAddRow();
  void RemoveRow(size_t row);
  void CycleBuyingPrice();
  void OnInsert();
  void OnClose();

  void HandleOpenResult(int16_t result);
  void HandleInsertResult(int8_t result);
  void HandleBrought(uint8_t slot, int32_t sold, const std::string& seller);
  void HandleClosed();

  Phase _phase = Phase::Idle;
  InFlight<> _opening, _inserting;            // the list is on its way, and stays as it was sent
  std::vector<QelBuyingMerchantEntry> _rows;  // they get their price type when they are sent
  uint32_t _pickedItem = 0;
  uint8_t _priceType;

  Ref<Text> _title, _log, _priceTypeLabel;
  Panel _pickRoot, _rowsRoot;
  Ref<InputField> _countInput, _priceInput;
  Ref<Button> _insertButton;
  Ref<Toggle> _slaveToggle;
};
