// The components of the older nameplate layouts. Today's nameplates are built in code.
//
//   plate.Get<NameSlot_Npc>()->BindHost(npc.node());     // its "Open" button now begins a talk
#pragma once
#include "engine/scene/node.h"
#include "engine/ui/text.h"
#include "kit/engine.h"

// Of a player. Only data.
class NameSlot : public Component {
 public:
  // These references start empty and are registered in Fields; code that uses them has to allow
  // for ones left unset.
  Ref<Text> IsimName, SeekingPartyText, TagText, ClanName, MessageIn;
  Ref<Node> ClanOwner, PartyOwner, SeekingParty, Civciv, Tag, clan, Message, commander, HPMPBAR;
  Ref<UiRect> ClanOwnerRect, ClanNameRect;
  Ref<Image> partyLeaderSelected, symbol, ClanSymbol, HPMini, MPMini;
  Ref<Node> player, localPlayer, nameManager;
  std::string playerName;
  Vec2 Pos{0};
  std::vector<std::shared_ptr<Sprite>> SymbolsGeneral, SymbolsMonthly;
  float MineMaxFark = 25;
  bool ForceUpdateLayouts = false, ForceUpdateNamePlate = false, symbolLoaded = false;
  // Colour channels run from 0 to 1. A fourth value is the opacity, given only for
  // AllyKummandColor below.
  Color MonsterColor{0.934f, 0.357f, 0.389f};
  Color NPCColor{0, 0.627f, 1};
  Color CommanderColor{0.199f, 0.896f, 0.131f};
  Color AllyColor{0.42f, 0.624f, 1};
  Color PartyColor{1, 1, 0};
  Color EnemyColor{1, 0.251f, 0.251f};
  Color MyColor{0.365f, 0.812f, 0.988f};
  Color AllyKummandColor{0.784f, 0.784f, 0.784f, 0.722f};
  Color CivcivColor{0.894f, 0.878f, 0.761f};

  static void Fields(FieldList&);
};

// Of an npc. Unlike the player's slot it also acts: its button opens the talk.
class NameSlot_Npc : public Component {
 public:
  Ref<Text> IsimName;
  // NpcOpenButton may be assigned beforehand; BindHost searches for it only while it is empty.
  Ref<Node> player, localPlayer, nameManager, NpcOpenButton;
  std::string playerName;
  Vec2 Pos{0};
  Color MonsterColor{0.933f, 0.357f, 0.388f};
  Color NPCColor{0, 0.627f, 1};
  float MineMaxFark = 25;
  bool ForceUpdateLayouts = false, ForceUpdateNamePlate = false;

  // Call it once the npc is known, and again to tie the plate to another one.
  void BindHost(Node& host);
  void OpenNpc();

  // Covers a button that is assigned from the start. Clicks before BindHost find no host and are
  // ignored.
  void Created() { WireOpenButton(); }
  static void Fields(FieldList&);

 private:
  void WireOpenButton();
  // The npc that OpenNpc talks to, looked up anew at each click.
  Ref<Node> _host;
};
