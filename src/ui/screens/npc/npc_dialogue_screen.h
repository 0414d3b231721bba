// QelNpcDialogueScreen: the window of a talk. Below what the NPC says stand its services, or a list of choices.
//
//   dialogue.Open(npcSid, QelNpcServiceKind::Shop | QelNpcServiceKind::Repair, 0);
//   dialogue.OpenList("Old Bram", "Well?", {"Yes", "No"}, [](uint8_t row) { ... });
#pragma once
#include "kit/singleton.h"
#include "net/records/in_flight.h"
#include "ui/core/kit/panel.h"

enum class QelNpcServiceKind : uint32_t;

class QelNpcDialogueScreen : public Component, public Singleton<QelNpcDialogueScreen> {
 public:
  void Bind(Node& canvas);
  void Open(int16_t npcSid, QelNpcServiceKind kind, uint32_t sellingGroup);
  void OpenList(std::string_view npcName, std::string_view header, const std::vector<std::string>& options,
                std::function<void(uint8_t)> onSelect, bool hideOnSelect = true);
  void Hide();
  bool IsVisible() const { return _root && _root->ActiveSelf(); }

  void SetTalk(std::string_view text);
  void ApplyKind(QelNpcServiceKind kind);
  void RememberTrade(uint32_t sellingGroup, bool repair);
  uint32_t SellingGroup() const { return _sellingGroup; }

  // The player has asked for the shop, and the server's list is awaited. Who closes the talk meanwhile wants neither.
  enum class Shop : uint8_t { Wares, Repair };
  InFlight<Shop> ShopRequest;

 private:
  struct Service;
  using Words = std::array<std::string_view, 3>;  // of which an item's name has one
  static std::span<const Service> Services();

  bool EnsureBuilt();
  void AddServiceButtons();
  void BuildCrackMenu(Node& canvas);
  Node& AddRow(Node& parent, std::string_view name, std::string_view caption, std::function<void()> action);
  void Press(const Service& service);
  void AskForShop(uint32_t sellingGroup, bool repair);
  void TryCrack(const Words& words);
  void ShowCrackMenu(bool shown);
  void Show();
  void FitWell();
  void SizeWell(float height, bool scrolls);

  Ref<Node> _root, _well, _panel, _crackMenu;
  Ref<Text> _welcome;
  std::vector<Ref<Node>> _buttons;  // one for each service
  std::vector<Ref<Node>> _listRows;
  int16_t _npcSid = 0;
  uint32_t _sellingGroup = 0;
  QelNpcServiceKind _kind{};
};
