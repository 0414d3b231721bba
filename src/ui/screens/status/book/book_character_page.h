// BookCharacterPage: the first tab of the character book. It only shows the player's state; what is spent or reset here
// comes back from the server.
//
//   _character.Build(page, {.ask = ..., .openSetPoints = ...});
//   _character.Refresh();
#pragma once
#include "ui/core/kit/panel.h"

struct QelPlayerState;

class BookCharacterPage {
 public:
  struct Dialogs {
    std::function<void(std::string_view question, std::function<void()> yes)> ask;
    std::function<void()> openSetPoints;
  };

  void Build(const Panel& page, Dialogs dialogs);
  void Refresh();

  static std::string StatText(int base, int fromItems);  // "60 (+12)"
  static std::string_view RaceName(uint8_t race);

 private:
  enum Stat : uint8_t { Str = 1, Hp, Dex, Int, Mp };  // as the server numbers them
  using Source = std::function<std::string(const QelPlayerState&)>;
  struct Value {
    Ref<Text> text;
    Source source;
  };
  struct Entry {
    const char* caption;
    Source source;
  };
  struct SubPage {
    Ref<Button> tab;
    Panel page;
  };

  void AddPair(const Panel&, float y, Entry left, Entry right);
  void AddFull(const Panel&, float y, Entry);
  void BuildIdentity(const Panel& page);
  void BuildStats(const Panel& page);
  void AddStat(const Panel& page, float y, Stat, Entry);
  void BuildSubPages(const Panel& page);
  void BuildResistances(const Panel& page);
  void BuildRebirth(const Panel& page);
  void BuildStatReset(const Panel& page);

  void SelectSub(size_t sub);
  void Spend(Stat);

  Dialogs _dialogs;
  std::vector<Value> _values;
  std::map<Stat, Ref<Button>> _statButtons;
  std::array<SubPage, 3> _subPages;
  size_t _sub = 0;
  Stat _statFocus = Str;
};
