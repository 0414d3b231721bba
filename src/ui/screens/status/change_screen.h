// QelChangeScreen: chooses race, face and hair for a change of gender, nation or job. An item asks the server, whose
// answer opens the window; it stays open until the result comes.
//
//   if (QelChangeScreen::IsGenderChangeItem(itemId)) return QelChangeScreen::BeginGender(bagSlot, itemId);
#pragma once
#include "kit/singleton.h"
#include "net/records/in_flight.h"
#include "net/records/nation_transfer_packet.h"
#include "ui/core/kit/code_window.h"

struct QelGenderResult;

class QelChangeScreen : public CodeWindow, public Singleton<QelChangeScreen> {
 public:
  using Base = CodeWindow;
  QelChangeScreen();

  // ---- The items (change_screen_items.cpp)
  static std::string ItemName(uint32_t itemId);
  static bool IsGenderChangeItem(uint32_t itemId);
  static bool IsNationTransferItem(uint32_t itemId);
  static bool IsJobChangeItem(uint32_t itemId);
  static bool IsBreakableExchangeItem(uint32_t itemId);   // it opens as a package of the cash shop does
  static bool BeginGender(int bagSlot, uint32_t itemId);  // false when nothing was asked
  static bool BeginNation();

  // ---- The server's answers
  void HandleStore(uint8_t sub, uint8_t result);  // the cash shop's, which tells what an item is for
  void HandleGender(const QelGenderResult& result);
  void HandleNation(const QelNationTransferPacket& answer);
  void HandleJob(const QelNationTransferPacket& answer);

  void Hide() { Close(); }

 private:
  enum class Mode : uint8_t { None, Gender, Nation, Job };

  void OpenGenderFromPlayer();
  void OpenRoster(Mode mode, const std::vector<QelNationCharInfo>& characters);
  void Show(std::string_view title, std::string_view info);
  void Confirm();
  void Cancel();
  void ApplyRosterLook();
  size_t OwnEntry() const;

  // ---- The window (change_screen_view.cpp)
  void Build(Panel window) override;
  void Dismiss() override { Cancel(); }
  void BuildStyle(const Panel& window);
  void Paint();
  void SelectChar(size_t index);
  void SelectRace(uint8_t race);
  void StepFace(int step);
  void StepHair(int step);
  void PickColor(size_t index);
  QelNationCharInfo& Edited();  // the chosen one of the roster, or else the own character

  static inline InFlight<> _opening;  // by an item
  InFlight<> _change;
  Mode _mode = Mode::None;
  std::vector<QelNationCharInfo> _chars;
  size_t _charIndex = 0;
  QelNationCharInfo _own;
  std::vector<uint8_t> _races;  // that the edited character may choose

  Ref<Text> _title, _info, _style;
  Panel _charRow, _raceRow;
  std::vector<Ref<Node>> _swatchMarks;
};
