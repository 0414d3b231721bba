// Script commands for the exported screens of events and rankings, which nothing in the game opens.
#include "engine/script/script.h"
#include "net/game_client/game_client.h"
#include "net/records/rank_records.h"
#include "net/session/net_session.h"
#include "ui/core/kit/template_mount.h"
#include "ui/core/root/game_ui.h"
#include "ui/screens/events/collection_race_ui.h"
#include "ui/screens/events/live_ranking.h"

namespace {

constexpr int kAboveTheHud = 8400;

Node& ShowExported(const std::string& name) {
  const std::string path = fmt::format("UI/QelmExport/{0}/{0}", name);
  const std::string layerName = name + "Layer";
  const auto window =
      MountTemplate(QelGameUi::Ensure().node(), {.path = path,
                                                 .layerName = layerName,
                                                 .windowName = name,
                                                 .layer = {.order = kAboveTheHud, .reference = {1280, 720}}});
  if (!window) throw ScriptError("there is no such template");
  window->SetActive(true);
  return *window;
}

void ShowLiveRanking(Script& script, ScriptWords words) {
  QelGameClient* game = GameClient(Gate::Gameplay);
  if (!game) throw ScriptError("there is no game");
  LiveRanking& panel = ShowExported("LiveRanking").Need<LiveRanking>();
  GameEvents().OnRankList.Set(panel, [&panel](const QelRankList& list) { panel.Apply(&list); });
  game->SendRank(int8_t(words[0].Number()));
  script.Frame();
}

// With the race that the server has announced.
void ShowExportedRace(Script&, ScriptWords) {
  const QelGameClient* game = GameClient(Gate::Gameplay);
  if (!game || !game->LastCrEvent) throw ScriptError("there is no race");
  const QelCrEventData& race = *game->LastCrEvent;
  const auto numbers = [](const auto& values) { return std::vector<int>(values.begin(), values.end()); };
  CollectionRaceUI& panel = ShowExported("CollectionRace").Need<CollectionRaceUI>();
  panel.LoadCollectionRace({.name = race.Name,
                            .units = numbers(race.Protos),
                            .targets = numbers(race.Needs),
                            .kills = numbers(race.MyKills),
                            .rewardItems = numbers(race.RewardIds),
                            .rewardCounts = numbers(race.RewardCounts),
                            .remainTime = float(race.RemainSeconds),
                            .playerLimit = race.Limit,
                            .playerCount = race.Completed});
}

const ScriptCommand kCommands[] = {
    {"exported-schedule", "", [](Script&, ScriptWords) { ShowExported("Events"); }},
    {"exported-ranking", "TYPE", ShowLiveRanking},
    {"exported-race", "", ShowExportedRace},
};

}  // namespace
