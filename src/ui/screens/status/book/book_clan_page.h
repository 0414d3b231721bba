// BookClanPage: the clan tab of the character book: a table of members, donors or allies, or the box that founds a
// clan. All buttons are for everybody; the server knows who may do what.
//
//   _clan.Build(page);
//   _clan.Enter();      // when its tab is chosen
//   _clan.Refresh();
#pragma once
#include "kit/name_selection.h"
#include "kit/paged.h"
#include "ui/core/kit/panel.h"

class BookClanPage {
 public:
  void Build(const Panel& page);
  void Enter();
  void Refresh();

 private:
  enum class View { Members, ClanPoint, Contributions, Alliance };
  struct Entry {
    std::string position;
    std::string Name;
    std::string level;
    std::string job;
    Color color;
  };
  struct ClanLine {
    Ref<Image> back;
    std::array<Ref<Text>, 4> columns;

    void Show(const Entry&, bool selected) const;
  };

  void BuildHeader(const Panel& page);
  void BuildTable(const Panel& page);
  ClanLine BuildLine(size_t slot);
  void BuildActions(const Panel& page);

  void RefreshHeader();
  void RefreshMark();
  void RefreshTable();
  std::vector<Entry> Entries() const;

  void ClanMode(View);
  std::string SelectedName() const;
  void ForSelected(void (*action)(const std::string& name)) const;

  Ref<Image> _mark;
  Ref<Text> _grade;
  Ref<Text> _name;
  Ref<Text> _leader;
  Ref<Text> _race;
  Ref<Text> _note;
  Ref<Text> _pageNumber;
  Panel _table;
  Panel _create;
  Ref<InputField> _input;
  std::array<ClanLine, 6> _lines;

  View _view = View::Members;
  int16_t _clan = 0;  // the one that was last shown
  Paged _pages{.size = 6};
  NameSelection _selection;
};
