// QelLocalCommandScreens: the exported windows that change a character's name, nation and class, and the lines that
// tell how a change has ended. Only the first opens in play: the other two changes are made in QelChangeScreen.
//
//   if (auto* commands = QelLocalCommandScreens::Instance()) commands->RequestName();
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "kit/singleton.h"
#include "net/records/in_flight.h"
#include "net/records/nation_transfer_packet.h"

namespace engine {
class InputField;
class Text;
}  // namespace engine

class QelLocalCommandScreens : public Component, public Singleton<QelLocalCommandScreens> {
 public:
  void Bind(Node& canvas);
  bool IsVisible() const;
  void Hide();  // all three

  // The services of NPCs.
  void RequestName();
  void RequestNation();

  void OpenName(std::string_view message = "");
  void OpenNation(const std::vector<QelNationCharInfo>& roster, bool jobChange);
  void OpenClass();

  void HandleNameChange(uint8_t code, const std::string& newName);
  void HandleNationTransfer(const QelNationTransferPacket& answer);
  void HandleJobChange(const QelNationTransferPacket& answer);
  void HandleJobResult(uint8_t result);

  static int RankOf(uint16_t classId);                                          // 1 a novice, 2 a master, else 0
  static int JobNumberFromClass(uint16_t classId);                              // 1 to 4, else 0
  static uint16_t MapJobClass(uint8_t nation, uint16_t currentClass, int job);  // of the same rank; 0 for no job

 private:
  Ref<Node> Adopt(Ref<Node> window, std::string_view what, void (QelLocalCommandScreens::*confirm)());
  void ShowOnly(const Ref<Node>& window);
  void ConfirmName();
  void ConfirmNation();
  void ConfirmClass();
  void TakeName(const std::string& newName);
  std::string_view TargetNationName() const;

  Ref<Node> _nationRoot, _nameRoot, _classRoot;
  Ref<Text> _nationBody, _nameBody, _classChoice;
  Ref<InputField> _nameInput;
  std::vector<QelNationCharInfo> _nationChars;
  bool _isJobChange = false;
  InFlight<> _naming;
};
