// QelVipWarehouseScreen: the premium warehouse, which a key opens for some days and a password may close.
//
//   QelVipWarehouseScreen::RequestOpenSmart();      // the window opens when the server agrees
//   if (QelVipWarehouseScreen::TryUseKeyFromBag(bagIndex, itemId)) return;
//
// The server decides everything. Its answers, the key and the password are in vip_warehouse_screen.cpp, the window and
// its prompts in vip_warehouse_screen_window.cpp, the items in vip_warehouse_screen_moves.cpp.
#pragma once
#include "engine/ui/input_field.h"
#include "kit/singleton.h"
#include "net/records/game_scope.h"
#include "net/records/vip_warehouse_packet.h"
#include "ui/core/kit/slot_cell.h"
#include "ui/core/kit/storage_request.h"

class QelVipWarehouseScreen : public Component, public Singleton<QelVipWarehouseScreen>, public SlotHost {
 public:
  static void RequestOpen(int16_t npcSid, const std::string& password = "");
  static void RequestOpenSmart(const std::string& password = "");
  static int16_t ResolveWarehouseNpcSid();                      // 0 when none is near
  static bool TryUseKeyFromBag(int bagIndex, uint32_t itemId);  // true: the use ends here
  static bool AcceptNewPassword(std::string_view password, std::string_view& error);

  void HandlePacket(const QelVipWarehousePacket& packet);
  void Hide();
  bool IsVisible() const { return _panel && _panel.node().ActiveSelf(); }
  std::span<const QelItemData> Items() const { return _items; }

  void Update();

 private:
  using Sub = QelVipWarehousePacket::Sub;
  enum SlotKind { kWare, kBag };
  struct Move {
    Sub op;
    int from = 0;
    int to = 0;
    uint32_t itemId = 0;
    int count = 0;  // only between the bag and the storage
  };
  struct Key {
    int bagIndex = 0;
    uint32_t itemId = 0;
    bool breakAfterOpen = false;
  };

  // ---- Answers, key and password
  void OnOpened(const QelVipWarehousePacket&);
  void OnKeyUsed(const QelVipWarehousePacket&);
  void OnExpired();
  void OnPasswordSaved(const QelVipWarehousePacket&);
  void OnPasswordAsked(const QelVipWarehousePacket&);
  void BreakKeyFromWindow();
  void ConfirmBreakKey();
  void CancelBreakKey();
  void SendPendingKey();
  void SubmitPassword();
  void CancelPasswordPrompt();

  // ---- The window
  void ResetSession();  // nothing is open
  void EnsureUi();
  void BuildGrid(SlotKind kind, int columns, int rows, Vec2 origin);
  void BuildKeyPrompt();
  void BuildPasswordPrompt();
  void Present();
  void Refresh();
  void RefreshHeader();
  std::string ExpiryText() const;
  void PromptBreakKey(int bagIndex, uint32_t itemId);
  void ShowPasswordPrompt(Sub opcode);
  void HidePasswordPrompt();
  void HideKeyPrompt();

  // ---- Moves
  std::span<QelItemData> Side(int kind);
  QelItemData& ItemIn(const SlotCell& slot) { return Side(slot.kind)[slot.index]; }
  void ShowTip(const QelItemData&);
  void MoveAcross(const SlotCell& from, std::optional<int> to);
  void AskMoveCount(std::string_view title, const QelItemData&, Move move);
  void Send(const Move&);
  void ApplyMoveAck(const QelVipWarehousePacket&);

  void OnTap(SlotCell&, PointerEvent&) override;
  std::shared_ptr<Texture> IconOf(const SlotCell&) override;
  GhostLook Ghost() const override;
  void OnLift(SlotCell&) override;
  void OnPut(SlotCell& from, SlotCell* to) override;
  void OnDragOver() override;

  static constexpr int kOrder = 8410;

  Panel _canvas;
  Panel _panel;
  Panel _keyPanel;
  Panel _pwPanel;
  Ref<Text> _status;
  Ref<InputField> _pwInput;
  std::vector<Ref<SlotCell>> _slots;

  std::array<QelItemData, QelVipWarehousePacket::SlotMax> _items;
  int16_t _npcSid = 0;
  uint32_t _expiration = 0;
  bool _passwordSet = false;
  bool _storageOpen = false;  // the server has opened it in this session
  Sub _pwOpcode = Sub::CheckPassword;
  std::optional<Key> _pendingKey;
  StorageRequest<Move> _move;
  InFlight<> _opening, _savingPassword;

  Ref<SlotCell> _dragSlot;
  uint32_t _dragItemId = 0;
  Countdown _ignoreClicks;
  EndsWith _connection{GameScope::Connection, [this] { ResetSession(); }};
};
