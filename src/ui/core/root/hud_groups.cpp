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

struct LayoutGroup {
  std::string_view id, path;
};

constexpr LayoutGroup kStateBars[] = {
    {StateBar.Ka, "UI/KaStateBar/ka_statebar"},
    {StateBar.El, "UI/ElStateBar/el_statebar"},
};
constexpr LayoutGroup kSkillTrees[] = {
    {SkillTree.Ka, "UI/KaSkillTree/ka_skilltree"},
    {SkillTree.El, "UI/ElSkillTree/el_skilltree"},
};
constexpr LayoutGroup kNpcGroups[] = {
    {QuestNpcMenu, "UI/CoQuestNpcMenu/co_quest_npc_menu"},
    {QuestNpcTalk, "UI/CoQuestNpcTalk/co_quest_npc_talk"},
    {QuestMenu, "UI/CoQuestMenu/co_questmenu"},
    {QuestTalk, "UI/CoQuestTalk/co_questtalk"},
    {NpcMenu, "UI/CoNpcMenu/co_npcmenu"},
    {Inn, "UI/CoInn/co_inn"},
    {CreateClanName, "UI/CoCreatClan/co_creat_clan_us"},
    {Warp.Ka, "UI/KaWarp/ka_warp"},
    {Warp.El, "UI/ElWarp/el_warp"},
};
constexpr std::string_view kCommonMessageBox = "Group_Co_MessageBox";
constexpr LayoutGroup kWindowGroups[] = {
    {MessageBox.Ka, "UI/KaMessageBox/ka_messagebox"},
    {MessageBox.El, "UI/ElMessageBox/el_messagebox"},
    {kCommonMessageBox, "UI/CoMessageBox/co_messagebox"},
    {PersonalTradeEdit.Ka, "UI/KaPersonalTradeEdit/ka_personaltradeedit"},
    {PersonalTradeEdit.El, "UI/ElPersonalTradeEdit/el_personaltradeedit"},
    {Transaction.Ka, "UI/KaTransaction/ka_transaction"},
    {Transaction.El, "UI/ElTransaction/el_transaction"},
    {Warehouse.Ka, "UI/KaWarehouse/ka_warehouse"},
    {Warehouse.El, "UI/ElWarehouse/el_warehouse"},
    {PageQuest.Ka, "UI/KaPageQuest/ka_page_quest"},
    {PageQuest.El, "UI/ElPageQuest/el_page_quest"},
    {PageTovriks.Ka, "UI/KaPageTovriks/ka_page_tovriks"},
    {PageTovriks.El, "UI/ElPageTovriks/el_page_tovriks"},
    {PageFriends.Ka, "UI/KaPageFriends/ka_page_friends"},
    {PageFriends.El, "UI/ElPageFriends/el_page_friends"},
    {CmdList.Ka, "UI/KaCmdList/ka_cmdlist"},
    {CmdList.El, "UI/ElCmdList/el_cmdlist"},
    {Party.Ka, "UI/KaParty/re_ka_party"},
    {Party.El, "UI/ElParty/re_el_party"},
    {PartyAccess, "UI/CoPartyAccess/re_party_access_open"},
    {PartyBoard.Ka, "UI/KaPartyBoard/ka_partyboard"},
    {PartyBoard.El, "UI/ElPartyBoard/el_partyboard"},
    {WhisperOpen, "UI/CoWhisperOpen/re_whisper_open"},
    {WhisperClose, "UI/CoWhisperClose/re_whisper_close"},
};
constexpr std::string_view kModals[] = {QuestNpcMenu,
                                        QuestNpcTalk,
                                        QuestMenu,
                                        QuestTalk,
                                        NpcMenu,
                                        MessageBox.Ka,
                                        MessageBox.El,
                                        kCommonMessageBox,
                                        PersonalTradeEdit.Ka,
                                        PersonalTradeEdit.El,
                                        PersonalTrade.Ka,
                                        PersonalTrade.El,
                                        TradeMessage,
                                        PartyBoard.Ka,
                                        PartyBoard.El,
                                        Inn,
                                        CreateClanName,
                                        Warp.Ka,
                                        Warp.El,
                                        Transaction.Ka,
                                        Transaction.El,
                                        Warehouse.Ka,
                                        Warehouse.El,
                                        PartyAccess,
                                        ItemUpgrade,
                                        UpgradeSelect,
                                        RingUpgrade,
                                        PieceChange};
constexpr LayoutGroup kPersonalTrade[] = {
    {PersonalTrade.Ka, "UI/KaPersonalTrade/re_ka_personaltrade"},
    {PersonalTrade.El, "UI/ElPersonalTrade/re_el_personaltrade"},
    {TradeMessage, "UI/CoTradeMessage/re_trademessage"},
};
constexpr LayoutGroup kGenieAndNotice[] = {
    {GenieSub.Ka, "UI/KaGenieSub/re_ka_genie_sub"},
    {GenieSub.El, "UI/ElGenieSub/re_el_genie_sub"},
    {Zever.Ka, "UI/KaGenie/re_ka_genie"},
    {Zever.El, "UI/ElGenie/re_el_genie"},
    {MaintopNotice.Ka, "UI/KaMaintopNotice/re_ka_maintopnotice"},
    {MaintopNotice.El, "UI/ElMaintopNotice/re_el_maintopnotice"},
};

constexpr Vec2 kTopLeft{0, 1}, kTopRight{1, 1}, kBottomRight{1, 0}, kCentre{0.5f, 0.5f};

bool MissingGroup(const Hud& hud, std::string_view id) { return !hud.index.ById[id]; }

bool AnyMissing(const Hud& hud, std::span<const LayoutGroup> groups) {
  return std::ranges::any_of(groups, [&](const LayoutGroup& group) { return MissingGroup(hud, group.id); });
}

std::optional<QelUifFile> LoadLayout(std::string_view path) {
  return QelUifJson::Load(path, fmt::format("[GameUi] Missing {}", path),
                          fmt::format("[GameUi] Failed to parse {}: ", path));
}

// A group whose file can't be had stays as it was baked.
void ReplaceUiGroups(const Hud& hud, std::span<const LayoutGroup> groups) {
  for (const LayoutGroup& group : groups) {
    const auto file = LoadLayout(group.path);
    if (file && file->root) QelUifBuilder::ReplaceScreenGroup(*file, hud.canvas, hud.index, group.id, true);
  }
}

void AppendMissingGroups(const Hud& hud, std::span<const LayoutGroup> groups) {
  for (const LayoutGroup& group : groups) {
    const auto file = MissingGroup(hud, group.id) ? LoadLayout(group.path) : std::nullopt;
    if (file) QelUifBuilder::AppendScreenGroup(*file, hud.canvas, hud.index, group.id, true);
  }
}

void WarnIfMissingBakedGroup(const Hud& hud, std::string_view id) {
  if (!MissingGroup(hud, id)) return;
  LogError("[GameUi] {} missing from HudCanvas prefab. Run Qel → Import UI → Bake HudCanvas + Refresh Game Scene.", id);
}

// The textures that were loaded stay with the index.
void Recollect(const Hud& hud) {
  auto textures = std::move(hud.index.Textures);
  hud.index = QelUifBuilder::CollectFromHierarchy(hud.canvas);
  hud.index.Textures = std::move(textures);
  QelUifBuilder::EnsureDefaultTextures(hud.index.Textures);
}

void Pin(UiRect& rect, Vec2 corner, Vec2 pos) { rect.SetScale(Vec2(1)).PinTo(corner).SetPos(pos); }

void Pin(const Hud& hud, std::string_view id, Vec2 corner, Vec2 pos) {
  if (auto rect = hud.index.ById[id]) Pin(*rect, corner, pos);
}

void PinHidden(const Hud& hud, std::string_view id, Vec2 corner = kCentre, Vec2 pos = {0, 0}) {
  Pin(hud, id, corner, pos);
  if (auto group = hud.index.Element(id)) group->SetActive(false);
}

void PinTopLeftRuntime(UiRect& bar) {
  for (std::string_view id : {"Progress_HP_slow", "Progress_HP_drop", "Progress_HP_lasting", "Group_MiniMap"})
    EachElement(bar.node(), id, [](Node& element) { element.SetActive(false); });
  Pin(bar, kTopLeft, {8, -8});
  Vec2 size = bar.Size();
  for (const Node* child : bar.node().Children()) {
    if (!child->ActiveSelf() || !child->rect) continue;
    size = glm::max(size, child->rect->Size() + child->rect->Pos() * Vec2(1, -1));
  }
  bar.SetSize(size);
}

// A bake can lose the sprite of the health bar's filling.
bool HasBrokenHealthBar(Node& stateBar) {
  for (const auto& element : FindElements(stateBar, "Progress_HP")) {
    if (element->Get<QelUiProgress>()) return false;
    const auto image = element->Below<Image>();
    if (image && image->kind == Image::Kind::Filled && !image->sprite) return true;
  }
  return false;
}

bool StateBarProgressNeedsRepair(const Hud& hud) {
  return std::ranges::any_of(kStateBars, [&](const LayoutGroup& group) {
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
  if (!QelSafeArea::Find(hud.canvas, "MagicAnvilNpc")) {
    WarnIfMissingBakedGroup(hud, ItemUpgrade);
    WarnIfMissingBakedGroup(hud, RingUpgrade);
  }
  WarnIfMissingBakedGroup(hud, UpgradeSelect);
  WarnIfMissingBakedGroup(hud, PieceChange);
}

}  // namespace

void HudGroups::RepairStateBarsIfNeeded(const Hud& hud) {
  if (!StateBarProgressNeedsRepair(hud)) return;
  LogWarning("[GameUi] Rebuilding StateBar from JSON (broken progress fills in prefab).");
  ReplaceUiGroups(hud, kStateBars);
  Recollect(hud);
  for (const LayoutGroup& group : kStateBars)
    if (auto bar = hud.index.ById[group.id]) PinTopLeftRuntime(*bar);
}

void HudGroups::EnsureSkillTreeGroups(const Hud& hud) {
  if (!AnyMissing(hud, kSkillTrees)) return;
  LogWarning("[GameUi] Appending SkillTree from JSON (missing from HudCanvas bake).");
  AppendMissingGroups(hud, kSkillTrees);
  Recollect(hud);
  for (const LayoutGroup& group : kSkillTrees) PinHidden(hud, group.id, kTopRight, {-10, -10});
}

void HudGroups::EnsureNpcUiGroups(const Hud& hud) {
  QelUifBuilder::EnsureDefaultTextures(hud.index.Textures);
  ReplaceUiGroups(hud, kNpcGroups);
  MountAnvils(hud.canvas);
  MountExportedScreens(hud.canvas);
  MountOverlays(hud.canvas);
  ReplaceUiGroups(hud, kWindowGroups);
  EnsureBakedUpgradeGroups(hud);
  Recollect(hud);
  for (std::string_view id : kModals) PinHidden(hud, id);
  for (std::string_view id : {Party.Ka, Party.El}) PinHidden(hud, id, kTopLeft, QelPartyHud::kHome);
  for (std::string_view id : {CmdList.Ka, CmdList.El}) PinHidden(hud, id, kBottomRight, {-8, 96});
}

void HudGroups::EnsurePersonalTradeGroups(const Hud& hud) {
  // The exported message window takes the place of the last layout.
  const bool exported = bool(QelQelmExportTradeMessage::Ensure(hud.canvas));
  const auto wanted = std::span(kPersonalTrade).first(std::size(kPersonalTrade) - (exported ? 1 : 0));
  if (AnyMissing(hud, wanted))
    LogWarning("[GameUi] Appending PersonalTrade/TradeMessage from JSON (missing from HudCanvas).");
  else if (!exported)
    return;
  AppendMissingGroups(hud, wanted);
  Recollect(hud);
  for (const LayoutGroup& group : kPersonalTrade) PinHidden(hud, group.id);
  const auto present = [&](std::string_view id) { return MissingGroup(hud, id) ? "False" : "True"; };
  LogInfo("[GameUi] PersonalTrade groups: Ka={} El={} TradeMessage={}", present(PersonalTrade.Ka),
          present(PersonalTrade.El), present(TradeMessage));
}

void HudGroups::EnsureGenieNoticeGroups(const Hud& hud) {
  if (!AnyMissing(hud, kGenieAndNotice)) return;
  LogWarning("[GameUi] Appending Zever/MaintopNotice from JSON (missing from HudCanvas bake).");
  AppendMissingGroups(hud, kGenieAndNotice);
  Recollect(hud);
  for (std::string_view id : {MaintopNotice.Ka, MaintopNotice.El}) Pin(hud, id, kTopRight, {-8, -6});
  for (std::string_view id : {GenieSub.Ka, GenieSub.El}) Pin(hud, id, kTopRight, {-8, -36});
  for (std::string_view id : {Zever.Ka, Zever.El}) PinHidden(hud, id);
}

void HudGroups::FixVariousFramePageOrder(const Hud& hud) {
  for (const OfNation& page : {PageState, PageQuest, PageTovriks, PageFriends}) {
    FixOne(hud.index, VariousFrame.Ka, page.Ka);
    FixOne(hud.index, VariousFrame.El, page.El);
  }
}

void HudGroups::FixOne(const QelUifBuilder::BuildResult& index, std::string_view frameId, std::string_view pageId) {
  const auto frame = index.ById[frameId];
  const auto page = index.ById[pageId];
  if (!frame || !page) return;
  if (page->node().Parent() != &frame->node()) page->node().SetParent(&frame->node());
  page->node().SetIndex(0);
  Pin(*page, kTopLeft, {0, 0});
}
