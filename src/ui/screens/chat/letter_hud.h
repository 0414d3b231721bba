// QelLetterHud: the player's letters, and the alarm that tells of new ones. It shows what the server sent last: every
// action is a request, and the answer changes the window.
//
//   QelLetterHud::Accept(message);
//   if (auto* letters = QelLetterHud::Instance()) letters->ToggleInbox();
#pragma once
#include "kit/paged.h"
#include "kit/singleton.h"
#include "net/records/in_flight.h"
#include "net/records/letter_message.h"
#include "ui/core/kit/code_window.h"

// What is written on the window's form.
struct QelLetterDraft {
  std::string To, Subject, Message;
  bool operator==(const QelLetterDraft&) const = default;
};

class QelLetterHud : public CodeWindow, public Singleton<QelLetterHud> {
 public:
  using Base = CodeWindow;
  static constexpr int Sort = 500;
  static constexpr float WindowW = 400, WindowH = 508;
  static constexpr size_t PageSize = 5;
  QelLetterHud();

  static void Accept(const QelLetterMessage& message);
  void ShowInbox();
  void ToggleInbox();

  void Created();
  void Destroyed();

 private:
  enum Tab : uint8_t { TabNew, TabRead, TabWrite };

  // ---- What happens (letter_hud.cpp)
  void Apply(const QelLetterMessage&);
  void TakeList(const QelLetterMessage&);
  void TakeBody(const QelLetterMessage&);
  void TakeSent(bool ok);
  void Forget(uint32_t letterId);
  void Opened() override;
  void Closed() override;
  void Choose(Tab);
  void Filter(bool account);
  void RequestList();
  void LookAgainIfEmpty();
  void Read(uint32_t letterId);
  void TakeItem();
  void Delete(std::span<const uint32_t> ids);
  void DeletePicked();
  void Send();
  void Pick(uint32_t letterId, bool picked);
  void ClearForm();
  QelLetterDraft Form() const;

  // ---- What is seen (letter_hud_view.cpp)
  void Build(Panel window) override;
  void BuildListPage(const Panel& sheet);
  void BuildOpenPage(const Panel& sheet);
  void BuildWritePage(const Panel& sheet);
  void BuildFooters(const Panel& window);
  Text& AddPager(const Panel& foot, float shift);
  void ShowAlarm(std::string_view text);
  void HideAlarm();
  void Refresh();
  void PaintList();
  void AddRow(const QelLetterMail&, float y);
  void PaintOpen();

  std::vector<QelLetterMail> _mails;
  std::optional<QelLetterMail> _open;
  std::set<uint32_t> _picked;
  Paged _pages{.size = PageSize};
  Tab _tab = TabNew;
  bool _account = false;
  InFlight<QelLetterKind> _list;
  InFlight<uint32_t> _reading, _taking;
  InFlight<> _deleting;
  InFlight<QelLetterDraft> _sending;  // goes on when the window is closed

  Panel _alarm, _listPage, _rows, _openPage, _writePage, _footList, _footRead, _footWrite;
  std::array<Ref<Button>, 3> _tabs;
  Ref<Button> _userFilter, _accountFilter, _takeBtn, _deleteBtn;
  Ref<Text> _alarmText, _openText, _titleCount, _postage, _pageLabel, _pageLabelRead;
  Ref<InputField> _toField, _titleField, _bodyField;
  Ref<TexImage> _openIcon;
  Ref<Toggle> _selectAll;
  Ref<UiRect> _thumb;
};
