// QelQuestSelectMsgScreen: a menu of the server or of the client on one of the HUD's two menu layouts: the classic one
// with the NPC's portrait, or the quest menu.
//
//   menu.Open(packet, "Old Bram");
//   menu.OpenLocal("Old Bram", "Well?", {"Yes", "No"}, [](uint8_t row) { ... }, false);
#pragma once
#include "kit/singleton.h"
#include "kit/timing.h"
#include "net/records/select_msg_packet.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/uif/uif_builder.h"

class QelQuestSelectMsgScreen : public Component, public Singleton<QelQuestSelectMsgScreen> {
 public:
  static constexpr int ClassicBuiltIn = 7;

  void Bind(const QelUifBuilder::BuildResult& hud);
  void Open(const QelSelectMsgPacket& menu, std::string_view npcName);
  void OpenLocal(std::string_view npcName, std::string_view header, const std::vector<std::string>& options,
                 std::function<void(uint8_t)> onSelect, bool preferQuestList);
  void Select(uint8_t index);
  void Hide();
  bool IsVisible() const { return _root && _root->ActiveSelf(); }
  bool IsLocalMenu() const { return _localSelect && IsVisible(); }

  void Update();

 private:
  void BindMissingGroups();
  void WireRow(Node& group, int row, std::string_view prefix);
  void AddCloseButton();
  bool UseGroup(bool preferQuestList);
  void CloneRows();
  void Fill(std::string_view npcName, std::string_view header);
  void LayOutBottomBar();
  void Show();
  void SetPressable(int row, bool pressable);

  const QelUifBuilder::BuildResult* _build = nullptr;
  Ref<Node> _classic, _quest, _root;
  std::optional<QelSelectMsgPacket> _pkt;
  std::function<void(uint8_t)> _localSelect;
  std::vector<std::string> _labels;  // by row; empty for one that isn't used
  std::vector<Ref<Node>> _clonedRows;
  Countdown _debounce;  // the tap that opened the menu must not choose in it
  bool _locked = false;
};
