// BookListPage: the page of the character book that lists friends or titles. It can list a clan's members too, though
// no tab leads there.
//
//   _list.Build(page);
//   _list.Enter(BookListPage::Mode::Friends);      // when its tab is chosen
//   _list.Refresh();
#pragma once
#include "kit/name_selection.h"
#include "kit/paged.h"
#include "ui/core/kit/panel.h"

class CGameDatabase;

class BookListPage {
 public:
  enum class Mode { Friends, Titles, Clan };

  void Build(const Panel& page);
  void Enter(Mode);
  void Refresh();

 private:
  struct Entry {
    std::string Name;
    std::string details;
    Color color;
    bool worn = false;
  };
  struct Line {
    Ref<Image> back;
    Ref<Text> label;
  };
  struct Title {
    uint16_t id;
    std::string name;
  };

  void BuildButtons(const Panel& page);
  void ShowControls();
  void WriteHeading();
  std::vector<Entry> Entries() const;

  void OnLine(size_t slot);
  void RequestList();
  void OnInputAction();
  void RemoveSelected();

  void EnsureTitles();
  std::string TitleName(uint16_t id) const;
  void EquipTitle(uint16_t id);

  Ref<Text> _heading;
  Ref<Text> _countLine;
  Ref<Text> _pageNumber;
  Panel _entry;
  Ref<InputField> _input;
  Ref<Text> _inputAction;
  std::array<Line, 8> _lines;
  std::array<Ref<Button>, 3> _aboutPeople;
  Ref<Button> _leave;
  Ref<Button> _remove;
  Ref<Button> _none;

  Mode _mode = Mode::Friends;
  Paged _pages{.size = 8};
  NameSelection _selection;
  std::vector<Title> _titles;                // by id
  const CGameDatabase* _titlesOf = nullptr;  // another server has other tables
};
