/*
 * Gives a friendly NPC one effect above its head and keeps it up to date. Show picks the first
 * that applies: a quest mark, the catalog's mark for the proto id, then the role read from name,
 * type and selling group. The choice goes to the QelNpcSymbolFxHost on the NPC's node, which runs
 * the effect; without a choice the host is destroyed. The first Show also starts listening to
 * quests and settings, whose changes lead through RefreshAll to a new choice.
 */
#include "world/npc/npc_symbol_fx.h"

#include "boot/settings.h"
#include "fx/fx_ids.h"
#include "fx/fx_mgr.h"
#include "kit/pick.h"
#include "model/quests/quest_catalog.h"
#include "model/quests/quest_state.h"
#include "model/units/targetable.h"
#include "world/npc/npc_catalog.h"
#include "world/npc/npc_spawner.h"
#include "world/npc/npc_special.h"
#include "world/npc/npc_unit.h"
#include "world/npc/npc_world.h"

using namespace QelNpcSymbolFx;

namespace {

// The effects that are the signs of the trades.
enum Role : int32_t {
  kNone = 0,
  kInn = QelFxIds::NpcEffectInn,
  kWeapons = QelFxIds::NpcEffectWeapon,
  kArmour = QelFxIds::NpcEffectArmor,
  kGoods = QelFxIds::NpcEffectSundries,
  kPotions = QelFxIds::NpcEffectPotion,
  kAccessories = QelFxIds::NpcEffectAccessory,
};

struct NameRule {
  Role role;
  std::vector<std::string_view> keywords;
};

// The first that fits decides, so the exact titles stand before the single words.
const NameRule kNameRules[] = {
    {kNone, {"anvil"}},
    {kInn, {"innhostess", "inn hostess", "[inn", "warehouse", "clan bank"}},
    {kAccessories, {"accessory merchant", "[accessory"}},
    {kWeapons, {"weapon merchant", "[weapon", "weaponseller", "ravurezor"}},
    {kArmour, {"armor merchant", "[armor", "armour", "blacksmith", "heppa", "hesta"}},
    {kPotions,
     {"potion merchant", "healing potion", "[potion", "[scroll", "scrolls", "potionseller", "clepio", "karpis",
      "charon"}},
    {kGoods, {"[sundries", "sundries", "accessory", "peddler", "grocery", "zarta", "hera", "hemes"}},
    {kInn, {"inn", "hostess", "keeper"}},
    {kWeapons, {"weapon", "sword", "bow"}},
    {kArmour, {"armor", "smith", "helmet"}},
    {kPotions, {"potion", "scroll", "reagent", "magic"}},
    {kGoods, {"sundries", "grocery", "vendor", "merchant", "shop"}},
};

Role RoleFromName(std::string_view name) {
  // The table's order settles names that fit several rules: "accessory merchant" stops at
  // kAccessories and doesn't reach "merchant" under kGoods. An anvil's name ends the search with
  // kNone, the same answer as no match.
  for (const NameRule& rule : kNameRules)
    if (ContainsAny(name, rule.keywords)) return rule.role;
  return kNone;
}

Role RoleFromType(uint8_t npcType, uint32_t sellingGroup) {
  if (npcType == QelNpcServiceFlags::TypeTinker || npcType == QelNpcServiceFlags::TypeBlacksmith) return kArmour;
  if (npcType == QelNpcSpecial::TypeWarehouse) return kInn;
  if (sellingGroup == 0) return kNone;
  // Takes the ten-thousands and thousands digits: 213000 gives 13, so kPotions, and 249000 gives
  // 49, so kGoods.
  const uint32_t wares = sellingGroup / 1000 % 100;
  return wares == 13 || wares == 25 || wares == 30 || wares == 31 ? kPotions : kGoods;
}

int32_t RoleOf(const QelNpcUnit& unit) {
  // ResolveFxId alone wouldn't do: after kNone from the name it goes on to the type and group, and
  // an anvil that sells would get a trade's sign.
  if (QelNpcSpecial::IsAnvil(&unit)) return kNone;
  return ResolveFxId(QelNpcSpecial::NameOf(&unit), QelNpcSpecial::TypeOf(&unit), unit.SellingGroup);
}

struct QuestMark {
  int32_t id;
  std::string_view file;
};
constexpr QuestMark kQuestNew{IdQuestNew, "fx\\quest_first.fxb"};
constexpr QuestMark kQuestWork{IdQuestWork, "fx\\quest_second.fxb"};
constexpr QuestMark kQuestDone{IdQuestDone, "fx\\quest_third.fxb"};

const QuestMark* TryQuestMark(int32_t protoId) {
  if (protoId < 1 || protoId > 0xFFFF) return nullptr;
  const auto& quests = QelQuestState::Current();
  const QuestMark* mark = nullptr;
  // A finished quest outranks a new one and a new one outranks work, whatever the order of the
  // options: done returns at once, new overwrites work, and work is set only while there is no
  // mark.
  for (const auto& option : QelQuestCatalog::CollectNpcTalkOptions(uint16_t(protoId))) {
    const uint8_t state = quests.StateOf(option.QuestId);
    // A taken quest counts as done as soon as its goals are met, even if its state isn't Ready.
    const bool goalsMet = state == QelQuestState::Taken &&
                          QelQuestCatalog::ObjectivesComplete(option.QuestId, quests.TryGetKills(option.QuestId));
    if (state == QelQuestState::Ready || goalsMet) return &kQuestDone;
    if (state == QelQuestState::None) mark = &kQuestNew;
    if (!mark) mark = &kQuestWork;
  }
  return mark;
}

void EnsureHook() {
  // The statics are set up at the first call only, so later calls add no second listener.
  static bool effectsOn = QelSettings::GraphicEffects;
  static const Token quests = QelQuestState::Current().Changed.Listen(RefreshAll);
  static const Token settings = QelSettings::Changed.Listen([] {
    // The exchange stores the new value and hands back the old, so a change to some other setting
    // doesn't refresh all the signs.
    if (std::exchange(effectsOn, QelSettings::GraphicEffects) != QelSettings::GraphicEffects) RefreshAll();
  });
}

void Show(Node& npc, int32_t protoId, int32_t role) {
  EnsureHook();
  if (const QuestMark* mark = TryQuestMark(protoId))
    return npc.Need<QelNpcSymbolFxHost>().EnsureFile(mark->id, mark->file);
  const int32_t tableMark = QelNpcCatalog::TryGetMarkFxId(protoId);
  const int32_t fxId = tableMark > 0 ? tableMark : role;
  if (fxId > 0) return npc.Need<QelNpcSymbolFxHost>().EnsureFx(fxId);
  if (const auto host = npc.Get<QelNpcSymbolFxHost>()) Destroy(*host);
}

}  // namespace

void QelNpcSymbolFx::Attach(QelNpcUnit& unit) {
  if (!unit.IsHostile() && !unit.IsDead) Show(unit.node(), unit.ProtoId, RoleOf(unit));
}

void QelNpcSymbolFx::AttachFriendly(Node& npc) {
  const auto selectable = npc.Get<QelTargetable>();
  if (selectable && selectable->ServerIsTarget()) return;
  if (const auto unit = npc.Get<QelNpcUnit>()) return Show(npc, unit->ProtoId, RoleOf(*unit));
  // With nothing but the node's name to go by, proto id 0 finds no quest mark, and type 0 and
  // group 0 add no role to what the name gives.
  if (!selectable) return Show(npc, 0, ResolveFxId(npc.Name(), 0, 0));
  Show(npc, selectable->ProtoId, ResolveFxId(selectable->DisplayName, selectable->NpcType, 0));
}

void QelNpcSymbolFx::RefreshAll() {
  if (const auto* world = QelNpcWorld::Instance())
    for (const auto& unit : world->Units()) Attach(*unit);
  QelNpcSpawner::RefreshAllSymbols();
}

int32_t QelNpcSymbolFx::ResolveFxId(std::string_view name, uint8_t npcType, uint32_t sellingGroup) {
  const Role named = RoleFromName(name);
  return named != kNone ? named : RoleFromType(npcType, sellingGroup);
}

void QelNpcSymbolFxHost::EnsureFx(int32_t fxId) {
  if (fxId <= 0) return StopFx();
  Ensure(fxId, "");
}

void QelNpcSymbolFxHost::EnsureFile(int32_t markId, std::string_view file) {
  if (file.empty()) return StopFx();
  Ensure(markId, file);
}

void QelNpcSymbolFxHost::Ensure(int32_t fxId, std::string_view file) {
  if (!QelSettings::GraphicEffects) return StopFx();
  // Without this each refresh would start the loop over. The ownership test is needed as well,
  // since equal fields say nothing about a bundle that was reused.
  if (fxId == _fxId && file == _file && OwnsEffect()) return;
  // Must precede the new values: it finds the old effect by _fxId and then clears both fields.
  StopFx();
  _fxId = fxId;
  _file = file;
  const QelFxBundle::Spawn spawn{.FxId = fxId,
                                 .MoveType = QelFxBundle::MoveNone,
                                 .Source = node(),
                                 .Target = node(),
                                 .Follow = node(),
                                 .FollowOffset = HeadLift,
                                 .InheritFollowRotation = true,
                                 .Looping = true,
                                 .PinLive = true};  // or a fight nearby would push it out for good
  auto& effects = QelFxMgr::Ensure();
  _inst = file.empty() ? effects.Trigger(spawn) : effects.TriggerFile(file, spawn);
  if (_inst && file.empty()) _inst->SeatHaloOnMesh();
}

// Bundles are pooled: the one that was started may show somebody else's effect by now.
bool QelNpcSymbolFxHost::OwnsEffect() const {
  return _inst && _inst->IsAlive() && _inst->FxId == _fxId && _inst->Source == &node();
}

void QelNpcSymbolFxHost::StopFx() {
  // A bundle that is no longer ours is left alone; the manager is asked by id and node instead.
  if (OwnsEffect())
    _inst->Stop(true);
  else if (auto* effects = QelFxMgr::Instance(); effects && _fxId != 0)
    effects->Stop(_fxId, &node());
  _fxId = 0;
  _file.clear();
  _inst = nullptr;
}

void QelNpcSymbolFxHost::SetShown(bool shown) {
  if (OwnsEffect()) _inst->node().SetActive(shown);
}

// The effect loops, so it wouldn't come to an end by itself once the host is gone.
void QelNpcSymbolFxHost::Destroyed() { StopFx(); }
