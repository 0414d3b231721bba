// QelSessionPrompts: one small window in which the player answers what the game server wants to know, and what comes of
// it.
//
//   if (auto* prompts = QelSessionPrompts::Ensure()) prompts->OpenClan();
#pragma once
#include "net/records/in_flight.h"
#include "ui/core/kit/code_window.h"

class QelSessionPrompts : public CodeWindow {
 public:
  using Base = CodeWindow;
  QelSessionPrompts();

  static QelSessionPrompts* Ensure();  // none without a canvas to stand on

  void OpenPassword();
  void OpenTag();
  void OpenClan();
  void OpenHair(std::string name, uint8_t face, uint8_t r, uint8_t g, uint8_t b, uint8_t hair, bool inGame);
  void OpenPlayersHair();  // of the character who is in the game
  void OpenArrange(std::span<const std::string> names);
  static void RequestArrange();  // which the server answers with the names

  // The server's answers.
  void OnSecondPassword(uint8_t result);
  void OnHairResult(uint8_t result);
  void OnArrangeResult(uint8_t result);

  void Cancel();  // closes it without an answer

 private:
  enum class Mode : uint8_t { Password, Tag, Clan, Hair, Arrange };
  struct Looks {
    uint8_t face, r, g, b, hair;
  };
  static constexpr size_t kRows = 6;

  void Build(Panel window) override;
  void Dismiss() override { Cancel(); }
  void Show(Mode, std::string_view title, std::string_view info, std::initializer_list<std::string_view> labels);
  void Fill(std::initializer_list<int> numbers, size_t firstRow = 0);
  void Hide() { CodeWindow::Close(); }
  void Confirm();
  void ConfirmPassword();
  void ConfirmTag();
  void ConfirmClan();
  void ConfirmHair();
  void ConfirmArrange();
  void TakeLooks();

  std::string Field(size_t row) const;
  int Number(size_t row, int least, int most) const;
  uint8_t Byte(size_t row) const { return static_cast<uint8_t>(Number(row, 0, 255)); }
  int8_t Slot(size_t row) const { return static_cast<int8_t>(Number(row, -128, 127)); }

  Ref<UiRect> _window, _rows;
  Ref<Text> _title, _info;
  std::array<Ref<Text>, kRows> _labels;
  std::array<Ref<InputField>, kRows> _fields;
  static inline InFlight<> _names;
  InFlight<> _answer;  // the player's, to the server
  Mode _mode = Mode::Password;
  bool _hairInGame = false;
  std::string _hairName;
  Looks _looks{};
};
