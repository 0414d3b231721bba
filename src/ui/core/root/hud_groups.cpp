/*
 * Loads, mounts, pins and hides the window groups of the HUD canvas, driven by one table that
 * gives each group its stage, id, layout file and resting spot. The steps share the canvas and the
 * index of its elements, both reached through Hud. A step first changes the canvas from layout
 * files or mounted exports, then gathers the index anew with Recollect, and only then looks groups
 * up to pin and hide them. That order matters, since placing reads the index and not the canvas.
 * The page steps at the end only move elements that the index already holds.
 */
#include "ui/core/root/hud_groups.h"

#include "boot/pack.h"
#include "engine/base/log.h"
#include "engine/ui/graphic.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/root/game_screen.h"
#include "ui/core/safe_area.h"
#include "ui/core/ui_groups.h"
#include "ui/core/uif/ui_progress.h"
#include "ui/core/uif/uif_json.h"
#include "ui/mobile/export_npc_dialogue.h"
#include "ui/mobile/export_overlay.h"
#include "ui/mobile/export_repair_menu.h"
#include "ui/mobile/export_window.h"
#include "ui/screens/social/party_hud.h"

using namespace QelUiGroups;

namespace {

// When a group comes into the canvas, in this order.
enum class Stage : uint8_t { StateBars, SkillTrees, Npcs, Windows, Baked, Trade, Genie };

// The corner is given in fractions of the parent with y pointing up, so {0, 1} is the top left,
// and pos is the offset from it. kSide with {-10, -10} thus lies ten units left of the top right
// corner and ten below it. Unless shown is set, Place switches the group off.
struct Spot {
  Vec2 corner, pos;
  bool shown = false;
};
constexpr Vec2 kTopLeft{0, 1}, kTopRight{1, 1}, kBottomRight{1, 0};
// The notice and the genie bar share a corner and are both left on, so their heights keep them
// apart: -6 and -36 put 30 units between their pins.
constexpr Spot kMiddle{{0.5f, 0.5f}, {0, 0}}, kSide{kTopRight, {-10, -10}}, kParty{kTopLeft, QelPartyHud::kHome},
    kCommands{kBottomRight, {-8, 96}}, kNotice{kTopRight, {-8, -6}, true}, kGenieBar{kTopRight, {-8, -36}, true};

// A group with a path can be built here from its file. One without can only be placed, or reported
// when it is missing.
struct LayoutGroup {
  Stage stage;
  std::string_view id;
  std::string_view path = "";               // its layout file; none: it comes with the canvas alone
  std::optional<Spot> spot = std::nullopt;  // none: it stays where its window puts it
};

constexpr std::string_view kCommonMessageBox = "Group_Co_MessageBox";

// All groups that are brought in or placed here, in their order.
constexpr LayoutGroup kGroups[] = {
    {Stage::StateBars, StateBar.Ka, "UI/KaStateBar/ka_statebar"},
    {Stage::StateBars, StateBar.El, "UI/ElStateBar/el_statebar"},

    {Stage::SkillTrees, SkillTree.Ka, "UI/KaSkillTree/ka_skilltree", kSide},
    {Stage::SkillTrees, SkillTree.El, "UI/ElSkillTree/el_skilltree", kSide},

    {Stage::Npcs, QuestNpcMenu, "UI/CoQuestNpcMenu/co_quest_npc_menu", kMiddle},
    {Stage::Npcs, QuestNpcTalk, "UI/CoQuestNpcTalk/co_quest_npc_talk", kMiddle},
    {Stage::Npcs, QuestMenu, "UI/CoQuestMenu/co_questmenu", kMiddle},
    {Stage::Npcs, QuestTalk, "UI/CoQuestTalk/co_questtalk", kMiddle},
    {Stage::Npcs, NpcMenu, "UI/CoNpcMenu/co_npcmenu", kMiddle},
    {Stage::Npcs, Inn, "UI/CoInn/co_inn", kMiddle},
    {Stage::Npcs, CreateClanName, "UI/CoCreatClan/co_creat_clan_us", kMiddle},
    {Stage::Npcs, Warp.Ka, "UI/KaWarp/ka_warp", kMiddle},
    {Stage::Npcs, Warp.El, "UI/ElWarp/el_warp", kMiddle},

    {Stage::Windows, MessageBox.Ka, "UI/KaMessageBox/ka_messagebox", kMiddle},
    {Stage::Windows, MessageBox.El, "UI/ElMessageBox/el_messagebox", kMiddle},
    {Stage::Windows, kCommonMessageBox, "UI/CoMessageBox/co_messagebox", kMiddle},
    {Stage::Windows, PersonalTradeEdit.Ka, "UI/KaPersonalTradeEdit/ka_personaltradeedit", kMiddle},
    {Stage::Windows, PersonalTradeEdit.El, "UI/ElPersonalTradeEdit/el_personaltradeedit", kMiddle},
    {Stage::Windows, Transaction.Ka, "UI/KaTransaction/ka_transaction", kMiddle},
    {Stage::Windows, Transaction.El, "UI/ElTransaction/el_transaction", kMiddle},
    {Stage::Windows, Warehouse.Ka, "UI/KaWarehouse/ka_warehouse", kMiddle},
    {Stage::Windows, Warehouse.El, "UI/ElWarehouse/el_warehouse", kMiddle},
    {Stage::Windows, PageQuest.Ka, "UI/KaPageQuest/ka_page_quest"},
    {Stage::Windows, PageQuest.El, "UI/ElPageQuest/el_page_quest"},
    {Stage::Windows, PageTovriks.Ka, "UI/KaPageTovriks/ka_page_tovriks"},
    {Stage::Windows, PageTovriks.El, "UI/ElPageTovriks/el_page_tovriks"},
    {Stage::Windows, PageFriends.Ka, "UI/KaPageFriends/ka_page_friends"},
    {Stage::Windows, PageFriends.El, "UI/ElPageFriends/el_page_friends"},
    {Stage::Windows, CmdList.Ka, "UI/KaCmdList/ka_cmdlist", kCommands},
    {Stage::Windows, CmdList.El, "UI/ElCmdList/el_cmdlist", kCommands},
    {Stage::Windows, Party.Ka, "UI/KaParty/re_ka_party", kParty},
    {Stage::Windows, Party.El, "UI/ElParty/re_el_party", kParty},
    {Stage::Windows, PartyAccess, "UI/CoPartyAccess/re_party_access_open", kMiddle},
    {Stage::Windows, PartyBoard.Ka, "UI/KaPartyBoard/ka_partyboard", kMiddle},
    {Stage::Windows, PartyBoard.El, "UI/ElPartyBoard/el_partyboard", kMiddle},
    {Stage::Windows, WhisperOpen, "UI/CoWhisperOpen/re_whisper_open"},
    {Stage::Windows, WhisperClose, "UI/CoWhisperClose/re_whisper_close"},

    {Stage::Baked, ItemUpgrade, "", kMiddle},
    {Stage::Baked, UpgradeSelect, "", kMiddle},
    {Stage::Baked, RingUpgrade, "", kMiddle},
    {Stage::Baked, PieceChange, "", kMiddle},

    {Stage::Trade, PersonalTrade.Ka, "UI/KaPersonalTrade/re_ka_personaltrade", kMiddle},
    {Stage::Trade, PersonalTrade.El, "UI/ElPersonalTrade/re_el_personaltrade", kMiddle},
    {Stage::Trade, TradeMessage, "UI/CoTradeMessage/re_trademessage", kMiddle},

    {Stage::Genie, GenieSub.Ka, "UI/KaGenieSub/re_ka_genie_sub", kGenieBar},
    {Stage::Genie, GenieSub.El, "UI/ElGenieSub/re_el_genie_sub", kGenieBar},
    {Stage::Genie, Zever.Ka, "UI/KaGenie/re_ka_genie", kMiddle},
    {Stage::Genie, Zever.El, "UI/ElGenie/re_el_genie", kMiddle},
    {Stage::Genie, MaintopNotice.Ka, "UI/KaMaintopNotice/re_ka_maintopnotice", kNotice},
    {Stage::Genie, MaintopNotice.El, "UI/ElMaintopNotice/re_el_maintopnotice", kNotice},
};

using Groups = std::span<const LayoutGroup>;

// Finds the run of rows from the first stage to the last, both included, by binary search.
// GroupsOf(Stage::Npcs, Stage::Trade) gives the Npcs, Windows, Baked and Trade rows as one span
// into the table, with nothing copied.
constexpr Groups GroupsOf(Stage first, Stage last) {
  const auto begin = std::ranges::lower_bound(kGroups, first, {}, &LayoutGroup::stage);
  return {begin, std::ranges::upper_bound(kGroups, last, {}, &LayoutGroup::stage)};
}
constexpr Groups GroupsOf(Stage stage) { return GroupsOf(stage, stage); }
// The binary searches need the rows sorted by stage. A row put among those of another stage stops
// the build here instead of giving a wrong span at run time.
static_assert(std::ranges::is_sorted(kGroups, {}, &LayoutGroup::stage));

// Asks the index and not the canvas, so the answer is only as fresh as the index.
bool MissingGroup(const Hud& hud, std::string_view id) { return !hud.index.ById[id]; }

bool AnyMissing(const Hud& hud, Groups groups) {
  return std::ranges::any_of(groups, [&](const LayoutGroup& group) { return MissingGroup(hud, group.id); });
}

std::optional<QelUifFile> LoadLayout(std::string_view path) {
  return QelUifJson::Load(path, fmt::format("[GameUi] Missing {}", path),
                          fmt::format("[GameUi] Failed to parse {}: ", path));
}

// A group whose file can't be had stays as it was baked.
void ReplaceUiGroups(const Hud& hud, Groups groups) {
  // Reads the file of each row whether or not the group is present, unlike AppendMissingGroups.
  // The rows need a path, so the Baked stage must not be passed here.
  for (const LayoutGroup& group : groups) {
    const auto file = LoadLayout(group.path);
    if (file && file->root) QelUifBuilder::ReplaceScreenGroup(*file, hud.canvas, hud.index, group.id, true);
  }
}

void AppendMissingGroups(const Hud& hud, Groups groups) {
  // A file is read only for a group that the index lacks, so a run over a complete set loads
  // nothing. These rows need a path as well.
  for (const LayoutGroup& group : groups) {
    const auto file = MissingGroup(hud, group.id) ? LoadLayout(group.path) : std::nullopt;
    if (file) QelUifBuilder::AppendScreenGroup(*file, hud.canvas, hud.index, group.id, true);
  }
}

// Meant for groups that have no layout file to fall back on, so all it can do is log how to bake
// them.
void WarnIfMissingBakedGroup(const Hud& hud, std::string_view id) {
  if (!MissingGroup(hud, id)) return;
  LogError("[GameUi] {} missing from HudCanvas prefab. Run Qel → Import UI → Bake HudCanvas + Refresh Game Scene.", id);
}

// The textures that were loaded stay with the index.
void Recollect(const Hud& hud) {
  // The textures are taken out first because the next line overwrites the whole index, its texture
  // store included. They go back in before the defaults are ensured, so that this works on the
  // full store.
  auto textures = std::move(hud.index.Textures);
  hud.index = QelUifBuilder::CollectFromHierarchy(hud.canvas);
  hud.index.Textures = std::move(textures);
  QelUifBuilder::EnsureDefaultTextures(hud.index.Textures);
}

// The corner is set before the offset, as pos is measured from that corner.
void Pin(UiRect& rect, Vec2 corner, Vec2 pos) { rect.SetScale(Vec2(1)).PinTo(corner).SetPos(pos); }

// Needs an index gathered after the last change to the canvas, or a new group would be passed
// over. A row without a spot keeps both its place and its visibility. A row whose group is missing
// is skipped.
void Place(const Hud& hud, Groups groups) {
  for (const LayoutGroup& group : groups) {
    const auto rect = group.spot ? hud.index.ById[group.id] : nullptr;
    if (rect) Pin(*rect, group.spot->corner, group.spot->pos);
    if (group.spot && !group.spot->shown)
      if (auto element = hud.index.Element(group.id)) element->SetActive(false);
  }
}

// Puts a rebuilt state bar into the top left corner and enlarges it until it holds its active
// direct children. It never shrinks the bar.
void PinTopLeftRuntime(UiRect& bar) {
  // This comes before the measuring, which passes over inactive children, so a part hidden here
  // does not stretch the bar.
  for (std::string_view id : {"Progress_HP_slow", "Progress_HP_drop", "Progress_HP_lasting", "Group_MiniMap"})
    EachElement(bar.node(), id, [](Node& element) { element.SetActive(false); });
  Pin(bar, kTopLeft, {8, -8});
  Vec2 size = bar.Size();
  for (const Node* child : bar.node().Children()) {
    if (!child->ActiveSelf() || !child->rect) continue;
    // Children hang down from the top, so their y is negative and is turned round to give a depth.
    // A child of 200 by 40 at {10, -50} reaches to 210 by 90, and a bar of 180 by 100 grows to 210
    // by 100.
    size = glm::max(size, child->rect->Size() + child->rect->Pos() * Vec2(1, -1));
  }
  bar.SetSize(size);
}

// A bake can lose the sprite of the health bar's filling.
bool HasBrokenHealthBar(Node& stateBar) {
  // The first telling element decides: one with a QelUiProgress gives false, a filled image
  // without a sprite gives true. Elements that are neither are passed over, and a bar with no
  // Progress_HP at all does not count as broken.
  for (const auto& element : FindElements(stateBar, "Progress_HP")) {
    if (element->Get<QelUiProgress>()) return false;
    const auto image = element->Below<Image>();
    if (image && image->kind == Image::Kind::Filled && !image->sprite) return true;
  }
  return false;
}

bool StateBarProgressNeedsRepair(const Hud& hud) {
  // One broken bar is enough. A bar that is missing from the index is no reason for a repair.
  return std::ranges::any_of(GroupsOf(Stage::StateBars), [&](const LayoutGroup& group) {
    const auto bar = hud.index.ById[group.id];
    return bar && HasBrokenHealthBar(bar->node());
  });
}

void MountAnvils(Node& canvas) {
  QelQelmExportAnvil::Ensure(canvas);
  QelQelmExportAnvilTaki::Ensure(canvas);
}

void MountExportedScreens(Node& canvas) {
  QelQelmExportNpcTrading::Ensure(canvas);
  QelQelmExportNpcDialogue::Ensure(canvas);
  QelQelmExportNpcQuestLook::Ensure(canvas);
  QelQelmExportRepairMenu::Ensure(canvas);
  QelQelmExportBankUi::Ensure(canvas);
  QelQelmExportNationChange::Ensure(canvas);
  QelQelmExportNameChange::Ensure(canvas);
  QelQelmExportClassChange::Ensure(canvas);
  QelQelmExportMoveController::Ensure(canvas);
}

// A standard exception from one mount is logged and ends here, so the overlays after it still get
// their turn and the caller goes on with its later steps. Anything thrown that is not a
// std::exception passes through.
void MountOverlay(std::string_view name, const std::function<void()>& mount) {
  try {
    mount();
  } catch (const std::exception& error) {
    LogError("[GameUi] {} overlay failed (HUD kept): {}", name, error.what());
  }
}

void MountOverlays(Node& canvas) {
  MountOverlay("Target", [&] { QelQelmExportTarget::Ensure(canvas); });
  MountOverlay("Controls", [&] { QelQelmExportControls::Ensure(canvas); });
  MountOverlay("CameraControls", [&] { QelQelmExportCameraControls::Ensure(canvas); });
}

void EnsureBakedUpgradeGroups(const Hud& hud) {
  // This searches the canvas itself, not the index. With a MagicAnvilNpc there, the absence of
  // ItemUpgrade and RingUpgrade brings no warning.
  if (!QelSafeArea::Find(hud.canvas, "MagicAnvilNpc")) {
    WarnIfMissingBakedGroup(hud, ItemUpgrade);
    WarnIfMissingBakedGroup(hud, RingUpgrade);
  }
  WarnIfMissingBakedGroup(hud, UpgradeSelect);
  WarnIfMissingBakedGroup(hud, PieceChange);
}

}  // namespace

// Both bars are rebuilt even if only one is broken. If neither is, nothing is touched, their
// places included.
void HudGroups::RepairStateBarsIfNeeded(const Hud& hud) {
  if (!StateBarProgressNeedsRepair(hud)) return;
  LogWarning("[GameUi] Rebuilding StateBar from JSON (broken progress fills in prefab).");
  ReplaceUiGroups(hud, GroupsOf(Stage::StateBars));
  Recollect(hud);
  // The bars are looked up again after Recollect, since a rect found before the replacement may
  // belong to an element that is gone.
  for (const LayoutGroup& group : GroupsOf(Stage::StateBars))
    if (auto bar = hud.index.ById[group.id]) PinTopLeftRuntime(*bar);
}

void HudGroups::EnsureSkillTreeGroups(const Hud& hud) {
  const Groups trees = GroupsOf(Stage::SkillTrees);
  // With both trees present the step ends here and they stay as they were baked. If one is
  // missing, Place pins and hides both.
  if (!AnyMissing(hud, trees)) return;
  LogWarning("[GameUi] Appending SkillTree from JSON (missing from HudCanvas bake).");
  AppendMissingGroups(hud, trees);
  Recollect(hud);
  Place(hud, trees);
}

// Has no early way out: the Npcs and Windows rows are built from their files on each call, even
// when the canvas has them.
void HudGroups::EnsureNpcUiGroups(const Hud& hud) {
  QelUifBuilder::EnsureDefaultTextures(hud.index.Textures);
  ReplaceUiGroups(hud, GroupsOf(Stage::Npcs));
  MountAnvils(hud.canvas);
  MountExportedScreens(hud.canvas);
  MountOverlays(hud.canvas);
  ReplaceUiGroups(hud, GroupsOf(Stage::Windows));
  // Comes after the mounting, so that its search of the canvas covers what was mounted above.
  EnsureBakedUpgradeGroups(hud);
  Recollect(hud);
  // The range takes in the Baked and Trade rows too, which this step does not load. Those that are
  // already present are centred and hidden.
  Place(hud, GroupsOf(Stage::Npcs, Stage::Trade));
}

void HudGroups::EnsurePersonalTradeGroups(const Hud& hud) {
  // The exported message window takes the place of the last layout.
  const bool exported = bool(QelQelmExportTradeMessage::Ensure(hud.canvas));
  // Relies on TradeMessage being the last Trade row. With the exported window there, the span
  // shrinks from three rows to two, so the message layout is neither missed nor loaded. Place
  // still gets all three.
  const Groups trade = GroupsOf(Stage::Trade), wanted = trade.first(trade.size() - (exported ? 1 : 0));
  if (AnyMissing(hud, wanted))
    LogWarning("[GameUi] Appending PersonalTrade/TradeMessage from JSON (missing from HudCanvas).");
  else if (!exported)
    return;
  AppendMissingGroups(hud, wanted);
  // Also reached when no layout is missing but the exported window is there, so that the index
  // takes in that window.
  Recollect(hud);
  Place(hud, trade);
  const auto present = [&](std::string_view id) { return MissingGroup(hud, id) ? "False" : "True"; };
  LogInfo("[GameUi] PersonalTrade groups: Ka={} El={} TradeMessage={}", present(PersonalTrade.Ka),
          present(PersonalTrade.El), present(TradeMessage));
}

void HudGroups::EnsureGenieNoticeGroups(const Hud& hud) {
  const Groups groups = GroupsOf(Stage::Genie);
  // A complete set is left as it is. Otherwise all six rows are pinned, and of these only the two
  // Zever windows are switched off.
  if (!AnyMissing(hud, groups)) return;
  LogWarning("[GameUi] Appending Zever/MaintopNotice from JSON (missing from HudCanvas bake).");
  AppendMissingGroups(hud, groups);
  Recollect(hud);
  Place(hud, groups);
}

void HudGroups::FixVariousFramePageOrder(const Hud& hud) {
  // FixOne puts a page first in its frame, so the last one fixed ends up lowest. With all pages
  // present the order becomes PageFriends, PageTovriks, PageQuest, PageState, then the frame's own
  // elements.
  for (const OfNation& page : {PageState, PageQuest, PageTovriks, PageFriends}) {
    FixOne(hud.index, VariousFrame.Ka, page.Ka);
    FixOne(hud.index, VariousFrame.El, page.El);
  }
}

void HudGroups::FixOne(const QelUifBuilder::BuildResult& index, std::string_view frameId, std::string_view pageId) {
  const auto frame = index.ById[frameId];
  const auto page = index.ById[pageId];
  if (!frame || !page) return;
  // The parent is changed only where it is wrong, and before the index is set, since the index
  // counts among the children of the current parent.
  if (page->node().Parent() != &frame->node()) page->node().SetParent(&frame->node());
  page->node().SetIndex(0);
  Pin(*page, kTopLeft, {0, 0});
}
