/*
 * Brings the interface up for a character and takes it down again. ShowForEnterGame loads the
 * tables, seeds the player's state, has EnsureHud build the canvas and bind the rows of Screens(),
 * and then brings settings, nation and windows up to date. A finished HUD is kept, so a later
 * entry repeats only the parts around the building. Calls given to OnceShown wait until an entry
 * is complete, and CloseWindows uses the same table of rows to close what ends with a zone or a
 * connection.
 */
#include "ui/core/root/game_ui.h"

#include "boot/mobile_perf.h"
#include "boot/pack.h"
#include "boot/settings.h"
#include "engine/assets/template.h"
#include "engine/base/log.h"
#include "engine/base/threads.h"
#include "engine/ui/graphic.h"
#include "fx/npc_look_sound_db.h"
#include "fx/sound_db.h"
#include "kit/early_queue.h"
#include "kit/guarded.h"
#include "model/items/item_database.h"
#include "model/quests/quest_catalog.h"
#include "model/quests/quest_database.h"
#include "model/skills/skill_database.h"
#include "model/texts/ui_text.h"
#include "model/units/drop_file.h"
#include "model/units/player_state.h"
#include "model/zones/enter_game_context.h"
#include "model/zones/warp_table.h"
#include "ui/core/kit/code_window.h"
#include "ui/core/kit/escape_key.h"
#include "ui/core/root/game_screen.h"
#include "ui/core/root/hud_groups.h"
#include "ui/core/safe_area.h"
#include "ui/core/ui_groups.h"
#include "ui/mobile/mobile_game_play_preview.h"
#include "world/ports.h"
#include "world/shader_bind.h"

namespace {

constexpr std::string_view kCanvas = "HudCanvas";
constexpr int kFewestGraphics = 5;  // a canvas with fewer is the remains of one

// Tells a usable canvas from a leftover: with four graphics it is thrown away and loaded anew,
// with five it is kept.
bool HasContent(Node& canvas) {
  int graphics = 0;
  canvas.Each<Graphic>([&](Graphic&) { ++graphics; });
  return graphics >= kFewestGraphics;
}

std::string FailureText(const GameScreen& screen) {
  switch (screen.guard) {
    case Guard::NpcUi: return "[GameUi] NPC UI bind failed (HUD kept): ";
    case Guard::PartyHud: return "[GameUi] Party HUD bind failed: ";
    case Guard::PartyInvite: return "[GameUi] Party invite/board bind failed: ";
    case Guard::Warp: return "[GameUi] Warp UI bind failed: ";
    default: return fmt::format("[GameUi] Overlay '{}' bind failed: ", screen.name);
  }
}

// Binds in the order of the table. An exception from an unguarded row leaves EnsureHud before
// _ready is set; one from a guarded row is logged and the loop goes on.
void BindScreens(const Hud& hud) {
  std::set<Guard> skipped;
  for (const GameScreen& screen : QelGameUi::Screens()) {
    // Guard::None never enters the set, so unguarded rows are tried whatever failed before them.
    if (!screen.bind || skipped.contains(screen.guard)) continue;
    try {
      screen.bind(hud);
    } catch (const std::exception& error) {
      if (screen.guard == Guard::None) throw;
      LogError("{}{}", FailureText(screen), error.what());
      // The party's rows go down with the NPC windows: if "warehouse" fails, "inn", "party" and
      // "party-invite" are skipped, while "warp" and the overlays are still bound. A failure under
      // PartyHud, Warp or Overlay costs only its own row.
      if (screen.guard == Guard::NpcUi) skipped.insert({Guard::NpcUi, Guard::PartyHud, Guard::PartyInvite});
      if (screen.guard == Guard::PartyInvite) skipped.insert(Guard::PartyInvite);
    }
  }
}

constexpr size_t kMostWaiting = 400;
EarlyQueue<std::function<void()>> waiting{kMostWaiting};
bool shown = false;
// Drops what still waits, so that no call meant for one connection runs in the next.
const EndsWith connection{GameScope::Connection, [] {
                            shown = false;
                            waiting.Clear();
                          }};

void LoadTables() {
  QelZarnTables::EnsureLoaded();
  QelText::AuditOnce();
  QelItemDatabase::EnsureLoaded();
  QelSkillDatabase::EnsureLoaded();
  QelQuestDatabase::EnsureLoaded();
  QelQuestCatalog::EnsureLoaded();
  QelSoundDb::EnsureLoaded();
  QelNpcLookSoundDb::EnsureLoaded();
  QelWarpTable::EnsureLoaded();
  EnsureDropFileLoaded();
}

}  // namespace

void ShowGameUi(const QelEnterGameContext& context, const QelCharSelectInfo& character) {
  QelGameUi::Ensure().ShowForEnterGame(context, character);
}

void QelGameUi::ShowForEnterGame(const QelEnterGameContext& context, const QelCharSelectInfo& character) {
  // Anything but 2 counts as 1, so the rest of the class has just two values to deal with.
  _nation = context.NationId == 2 ? 2 : 1;
  LoadTables();
  auto& player = QelPlayerState::Current();
  // Has to come before the windows are bound and refreshed, as RefreshAll reads this state.
  player.SeedFromEnterGame(context, character);
  node().SetActive(true);
  // Without a canvas the entry still goes on, which is why the canvas is checked again further
  // down.
  if (EnsureHud()) {
    QelMobilePerf::DisableHudAnimators(*_canvas);
    _canvas->SetActive(true);
    hudCanvas = _canvas;
  }
  QelSettings::Load();
  QelSettings::ApplyAll();
  ApplyNationVisibility();
  if (_canvas) QelMobileGamePlayPreview::SuppressClassic(*_canvas);
  PrepareWindowsForEntry();
  if (player.IsDead) ShowDeathBox();
  player.Changed.Set(*this, RefreshAll);
  // Set before the delivery, so that a delivered call which itself uses OnceShown runs at once and
  // doesn't join the queue being emptied.
  shown = true;
  waiting.Deliver([](const auto& call) { Guarded("[GameUi] A message that came early failed", call); });
}

void QelGameUi::OnceShown(std::function<void()> call) {
  if (shown) return call();
  waiting.Push(std::move(call));
}

// Relies on the order of GameScope, in which a wider scope compares greater. The end of the
// connection closes the rows of the zone as well; the end of a zone leaves those of the connection
// open.
void QelGameUi::CloseWindows(GameScope ended) {
  for (const GameScreen& screen : Screens())
    if (screen.hide && ended >= screen.closesWith) screen.hide();
}

// It gets an interface of its own, in which nobody has typed, folded or chosen anything. In this frame its parts still
// hear that the last one's time is over.
void QelGameUi::MakeRoomForNextCharacter() {
  // Posted instead of done here, because this object is still in the middle of handling the end of
  // the scope. The reference may have become empty by the time the call runs, hence the check.
  Main::Post([old = Ref<QelGameUi>(*this)] {
    if (old) Destroy(old->node());
  });
}

void QelGameUi::Hide() {
  if (_canvas) _canvas->SetActive(false);
}

// Canvas, index and _ready stay, so the same character's next entry needs no new binding. With
// shown cleared, calls to OnceShown wait for that entry.
void QelGameUi::HideForCharacterSelect() {
  shown = false;
  Hide();
  CloseWindows(GameScope::Connection);
  hudCanvas = nullptr;
  node().SetActive(false);
}

// Once for each character; later entries find all in place.
bool QelGameUi::EnsureHud() {
  node().Need<QelSafeAreaDriver>();
  node().Need<EscapeKey>();
  // Both are asked, because _ready alone says nothing about whether the canvas still exists.
  if (_ready && _canvas) return true;
  _canvas = LoadCanvas();
  if (!_canvas) {
    LogError("[GameUi] Missing HudCanvas prefab. Run Qel/Import UI/Bake HudCanvas Prefab (gameplay).");
    return false;
  }
  _canvas->SetActive(true);
  hudCanvas = _canvas;
  _index = QelUifBuilder::CollectFromHierarchy(*_canvas);
  const Hud hud{.canvas = *_canvas, .index = _index, .nation = _nation};
  HudGroups::RepairStateBarsIfNeeded(hud);
  HudGroups::EnsureSkillTreeGroups(hud);
  HudGroups::EnsureNpcUiGroups(hud);
  HudGroups::EnsurePersonalTradeGroups(hud);
  QelUifBuilder::PolishReadableTexts(*_canvas);
  HudGroups::FixVariousFramePageOrder(hud);
  // All screens are made before the first is bound, so a bind can reach another screen's
  // Instance() wherever that one stands in the table.
  for (const GameScreen& screen : Screens())
    if (screen.make) screen.make(node());
  BindScreens(hud);
  CloseWindows(GameScope::Connection);  // some are open in their layouts
  QelSafeArea::Refresh(node());
  // Comes last: after an exception above it stays false, and the next entry binds everything again
  // on the canvas that LoadCanvas finds in place.
  _ready = true;
  LogInfo("[GameUi] HudCanvas prefab ready (+ target/chat/msgoutput/loot/dead/touch/hotkeys)");
  return true;
}

Ref<Node> QelGameUi::LoadCanvas() {
  if (auto there = node().Child(kCanvas)) {
    if (HasContent(*there)) return there;
    Destroy(*there);
  }
  auto source = QelPack::Load<Template>("UI/HudCanvas");
  if (!source) return nullptr;
  Node& canvas = source->Make(&node());
  // LoadCanvas looks for its child by this name, so a canvas named otherwise would be loaded a
  // second time.
  canvas.SetName(kCanvas);
  QelShaderBind::Apply(canvas);
  return canvas;
}

// Both nations play with the second one's bars. Windows begin hidden.
void QelGameUi::ApplyNationVisibility() {
  using namespace QelUiGroups;
  for (const OfNation& bar : {StateBar, Cmd}) {
    SetGroupActive(bar.Ka, false);
    SetGroupActive(bar.El, true);
  }
  for (const OfNation& window : {Inventory, VariousFrame, SkillTree, Chat, MsgOutput, Zever, MaintopNotice}) {
    SetGroupActive(window.Ka, false);
    SetGroupActive(window.El, false);
  }
  // Here the nation does decide: 1 shows the Ka group, 2 the El group.
  SetGroupActive(GenieSub.Ka, _nation != 2);
  SetGroupActive(GenieSub.El, _nation == 2);
  for (const GameScreen& screen : Screens()) {
    if (!screen.applyNation) continue;
    // Only the auto-hunt's panel is guarded: the HUD is of use without it.
    if (std::string_view(screen.name) == "genie")
      Guarded("[GameUi] Zever ApplyNation failed (HUD kept)", [&] { screen.applyNation(_nation); });
    else
      screen.applyNation(_nation);
  }
}

void QelGameUi::SetGroupActive(std::string_view id, bool active) {
  if (auto group = _index.Element(id)) group->SetActive(active);
}
