#include "ui/core/root/game_ui.h"

#include "boot/mobile_perf.h"
#include "boot/pack.h"
#include "boot/settings.h"
#include "engine/assets/template.h"
#include "engine/base/log.h"
#include "engine/ui/graphic.h"
#include "fx/npc_look_sound_db.h"
#include "fx/sound_db.h"
#include "kit/guarded.h"
#include "model/items/item_database.h"
#include "model/skills/skill_database.h"
#include "model/texts/ui_text.h"
#include "model/units/player_state.h"
#include "model/zones/enter_game_context.h"
#include "model/zones/warp_table.h"
#include "ui/core/kit/code_window.h"
#include "ui/core/safe_area.h"
#include "ui/core/ui_groups.h"
#include "world/ports.h"
#include "world/shader_bind.h"

namespace {

constexpr std::string_view kCanvas = "HudCanvas";
constexpr int kFewestGraphics = 5;  // a canvas with fewer is the remains of one

bool HasContent(Node& canvas) {
  int graphics = 0;
  canvas.Each<Graphic>([&](Graphic&) { ++graphics; });
  return graphics >= kFewestGraphics;
}

// What an older HUD may have left in the canvas. The windows make these anew.
bool IsStale(std::string_view name) {
  static constexpr std::string_view kNames[] = {"ChatHud",
                                                "ChatNew",
                                                "MsgOutput",
                                                "TargetBar",
                                                "Target",
                                                "LootHud",
                                                "MobileTouch",
                                                "MoveController",
                                                "HotkeyHud",
                                                "Controls",
                                                "QuestTracker",
                                                "BuffHud",
                                                "CameraControls",
                                                "CameraControlsOverlay",
                                                "ServerChannelHud",
                                                "GenieHud",
                                                "DeadConfirm",
                                                "NpcOpenOverlay",
                                                "ItemUpgradePanel",
                                                "ChaoticExchangePanel",
                                                "Group_Co_Dead",
                                                "Group_Ka_MessageBox",
                                                "Group_El_MessageBox"};
  static constexpr std::string_view kBeginnings[] = {"WarpOpen_", "WarpOpenWorld_", "NpcOpen_"};
  return std::ranges::count(kNames, name) ||
         std::ranges::any_of(kBeginnings, [&](auto start) { return name.starts_with(start); });
}

// Each step of each window stands for itself: one that fails leaves the others.
template <class F>
void EachScreen(const char* step, F run) {
  for (const GameScreen& screen : QelGameUi::Screens())
    Guarded(fmt::format("[GameUi] '{}' {} failed", screen.name, step), [&] { run(screen); });
}

void HideAll() {
  EachScreen("hide", [](const GameScreen& screen) {
    if (screen.hide) screen.hide();
  });
}

void LoadTables() {
  QelZarnTables::EnsureLoaded();
  QelText::AuditOnce();
  QelItemDatabase::EnsureLoaded();
  QelSkillDatabase::EnsureLoaded();
  QelSoundDb::EnsureLoaded();
  QelNpcLookSoundDb::EnsureLoaded();
  QelWarpTable::EnsureLoaded();
}

}  // namespace

void ShowGameUi(const QelEnterGameContext& context, const QelCharSelectInfo& character) {
  QelGameUi::Ensure().ShowForEnterGame(context, character);
}

void QelGameUi::ShowForEnterGame(const QelEnterGameContext& context, const QelCharSelectInfo& character) {
  _nation = context.NationId == 2 ? 2 : 1;
  LoadTables();
  auto& player = QelPlayerState::Current();
  player.SeedFromEnterGame(context, character);
  node().SetActive(true);
  if (EnsureHud()) {
    QelMobilePerf::DisableHudAnimators(*_canvas);
    _canvas->SetActive(true);
    hudCanvas = _canvas;
  }
  QelSettings::Load();
  QelSettings::ApplyAll();
  ApplyNationVisibility();
  HideAll();
  player.Changed();
  if (player.IsDead) ShowDeathBox();
}

void QelGameUi::Hide() {
  if (_canvas) _canvas->SetActive(false);
}

void QelGameUi::HideForCharacterSelect() {
  Hide();
  HideAll();
  hudCanvas = nullptr;
  node().SetActive(false);
}

// Once in a run; later entries find all in place.
bool QelGameUi::EnsureHud() {
  node().Need<QelSafeAreaDriver>();
  if (_ready && _canvas) return true;
  _canvas = LoadCanvas();
  if (!_canvas) {
    LogError("[GameUi] Missing HudCanvas prefab. Run Qel/Import UI/Bake HudCanvas Prefab (gameplay).");
    return false;
  }
  _canvas->SetActive(true);
  hudCanvas = _canvas;
  for (size_t i = _canvas->Children().size(); i-- > 0;)
    if (Node* child = _canvas->Children()[i]; IsStale(child->Name())) Destroy(*child);
  _hud = QelUifBuilder::CollectFromHierarchy(*_canvas);
  RepairGroups();
  QelUifBuilder::PolishReadableTexts(*_canvas);
  EachScreen("creation", [this](const GameScreen& screen) {
    if (screen.make) screen.make(node());
  });
  EachScreen("bind", [this](const GameScreen& screen) {
    if (screen.bind) screen.bind(*_canvas, _hud);
  });
  QelSafeArea::Refresh(node());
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
  SetGroupActive(GenieSub.Ka, _nation != 2);
  SetGroupActive(GenieSub.El, _nation == 2);
  EachScreen("ApplyNation", [this](const GameScreen& screen) {
    if (screen.applyNation) screen.applyNation(_nation);
  });
}

void QelGameUi::SetGroupActive(std::string_view id, bool active) {
  if (auto group = _hud.ById[id]) group->node().SetActive(active);
}
