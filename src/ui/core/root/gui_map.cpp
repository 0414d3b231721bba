/*
 * Draws the zone map, places the player and the units in view on it, and lets the player choose a
 * unit and walk to it. Enabling wires the controls, reads the zone's size and fills the labels;
 * after that Update moves the player marker each time and repeats the zone, label and detail work
 * when its timer is due. Positions go through GetMapPosition, which divides by _worldSize, so the
 * zone is read before labels are placed. Labels are kept by server id, and the selection lives
 * only as long as its unit has one.
 */
#include "ui/core/root/gui_map.h"

#include "boot/pack.h"
#include "engine/base/text.h"
#include "kit/amount_text.h"
#include "kit/pick.h"
#include "model/units/targetable.h"
#include "model/zones/zone_catalog.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/core/kit/panel.h"
#include "ui/core/root/map_hud.h"
#include "world/npc/npc_catalog.h"
#include "world/npc/npc_unit.h"
#include "world/npc/npc_world.h"
#include "world/units/local_player.h"
#include "world/world_bootstrap.h"

namespace {

// An extent below kLeastExtent is taken for no real size and replaced by kUsualExtent. kLeastZoom
// keeps a slider at 0 from shrinking the map to nothing.
constexpr float kUsualExtent = 512, kLeastExtent = 8, kLeastZoom = 0.25f;
constexpr size_t kCollisionHead = 500;
constexpr Color kFriendColor{0.55f, 0.85f, 1};
// Compared letter for letter with the names of MapMenu's children, so a spelling changed only here
// leaves that part unswitched.
constexpr std::string_view kDetailParts[] = {"Damage",      "defense", "atack", "health",
                                             "MonsterName", "Level",   "Exp",   "GoTo"};

// The digits and dots behind a key and its colon; 0 when they are no number.
std::optional<float> NumberAfter(std::string_view text, std::string_view key) {
  // With nothing but blanks left, the search gives npos; the min turns that into the whole length,
  // which remove_prefix accepts.
  const auto skipBlanks = [&] { text.remove_prefix(std::min(text.find_first_not_of(" \t\r\n"), text.size())); };
  const std::string quoted = fmt::format("\"{}\"", key);
  for (size_t at; (at = text.find(quoted)) != text.npos;) {
    text.remove_prefix(at + quoted.size());
    skipBlanks();
    // The quoted word may be a value instead of a key. In "kind": "mapWidth", "mapWidth": 300 the
    // first find is followed by a comma, so the search goes on and finds 300.
    if (!text.starts_with(':')) continue;
    text.remove_prefix(1);
    skipBlanks();
    // A minus or a quote gives an empty run, and the search goes on to the next such key. An
    // exponent is cut off: 1e3 is read as 1.
    const std::string_view run = text.substr(0, text.find_first_not_of("0123456789."));
    if (!run.empty()) return Parse<float>(run).value_or(0);
  }
  return std::nullopt;
}

// The target's display name comes first, then the catalog, then a made-up name: a hostile unit
// with ProtoId 12 becomes Mob_12. Names aren't unique, which is why labels are kept by server id.
std::string ResolveName(const QelNpcUnit& unit) {
  if (const auto* target = unit.Targetable(); target && !target->DisplayName.empty()) return target->DisplayName;
  if (auto name = QelNpcCatalog::TryGetNpcName(unit.ProtoId, unit.PictureId); !name.empty()) return name;
  return fmt::format("{}{}", unit.IsHostile() ? "Mob_" : "Npc_", unit.ProtoId);
}

std::string HealthText(const QelNpcUnit& unit) {
  // A maximum below 1 counts as unknown: then the bare health is written, or a dash when that is
  // below 1 too.
  if (unit.HpMax >= 1) return OutOf(unit.Hp, unit.HpMax);
  return unit.Hp >= 1 ? Grouped(unit.Hp) : "-";
}

}  // namespace

// ---- Labels and marks

void MapLabelGO::WhenPressed() {
  if (map) map->SelectFromLabel(*this);
}

void MapLabelGO::Fields(FieldList& f) { f.Call<&MapLabelGO::WhenPressed>("WhenPressed"); }

void HeathmapForPvP::Enabled() {
  // Set anew at each enabling, so the fade starts over.
  _born = Clock::Real();
  if (!image) image = node().Get<Image>();
}

void HeathmapForPvP::Update() {
  if (life <= 0 || !image) return;
  const auto age = float(Clock::Real() - _born);
  if (age >= life) return Destroy(node());
  // With a life of 4, the mark has an alpha of 0.75 after 1 second, and at 4 it is destroyed
  // above.
  image->color = image->color.WithAlpha(std::clamp(1 - age / life, 0.f, 1.f));
}

void HeathmapForPvP::Fields(FieldList& f) { f("life", &HeathmapForPvP::life)("image", &HeathmapForPvP::image); }

// ---- The map

void GUIMap::Fields(FieldList& f) {
  f("PlayerIndicator", &GUIMap::PlayerIndicator)("Map", &GUIMap::Map)("MapScale", &GUIMap::MapScale);
  f("ShowMonstersToggle", &GUIMap::ShowMonstersToggle)("MonsterName", &GUIMap::MonsterName);
  f("HeatMapTransform", &GUIMap::HeatMapTransform)("HeatMapLabel", &GUIMap::HeatMapLabel);
  f("MobNamePrefab", &GUIMap::MobNamePrefab)("RootObject", &GUIMap::RootObject);
  f("SelectedPosition", &GUIMap::SelectedPosition)("SelectedMonsterLevel", &GUIMap::SelectedMonsterLevel);
  f("SelectedMonsterAp", &GUIMap::SelectedMonsterAp)("SelectedMonsterHP", &GUIMap::SelectedMonsterHP);
  f("SelectedMonsterEXP", &GUIMap::SelectedMonsterEXP)("GoToSelectedMonster", &GUIMap::GoToSelectedMonster);
  // The registered name and the method differ here: SearchMonsters runs RefreshMonsterMarkers, and
  // SelectMonster runs ApplySelectionUi.
  f.Call<&GUIMap::RefreshMonsterMarkers>("SearchMonsters");
  f.Call<&GUIMap::ApplySelectionUi>("SelectMonster");
  f.Call<&GUIMap::ShowMonstersVoid>("ShowMonstersVoid");
  f.Call<&GUIMap::GoToSelectedMonsterVoid>("GoToSelectedMonsterVoid");
}

void GUIMap::Enabled() {
  Wire();
  RefreshZone();
  ShowMonstersVoid();
}

void GUIMap::Update() {
  ApplyScale();
  UpdatePlayerMarker();
  // What must follow smoothly stands above this line; walking through the units is left to the
  // timer.
  if (!_refresh.Due(Clock::Real())) return;
  RefreshZone();  // the server may move the player while the map is open
  RefreshMonsterMarkers();
  if (_selected) ApplySelectionUi();  // the server tells its health when it is asked, and each blow changes it
}

void GUIMap::Wire() {
  // Enabled may run many times, but the handlers must be added once, or each change would be
  // handled twice. The base scale is also read just once: taken again at a zoom of 2, it would
  // already hold that zoom and double it.
  if (std::exchange(_wired, true)) return;
  if (node().rect) _baseMapScale = node().rect->Scale();
  if (MapScale) MapScale->onChange.Add(*this, &GUIMap::ApplyScale);
  if (ShowMonstersToggle) ShowMonstersToggle->onChange.Add(*this, &GUIMap::ShowMonstersVoid);
  if (MonsterName) {
    MonsterName->onChange.Add(*this, &GUIMap::RefreshMonsterMarkers);
    MonsterName->onEndEdit.Add(*this, &GUIMap::RefreshMonsterMarkers);
  }
  if (GoToSelectedMonster) {
    GoToSelectedMonster->onClick.Add(*this, &GUIMap::GoToSelectedMonsterVoid);
    GoToSelectedMonster->interactable = false;
  }
}

void GUIMap::RefreshZone() {
  const auto* world = QelWorldBootstrap::Instance();
  // Keeps the files from being loaded at each refresh. The id is stored before loading, so a
  // failed load isn't tried again until the map id changes.
  if (!world || world->CurrentMapId().empty() || EqualFold(world->CurrentMapId(), _loadedMapId)) return;
  _loadedMapId = world->CurrentMapId();
  const auto load = [&](std::string_view file) {
    return QelPack::Load<TextAsset>(fmt::format("Maps/{}/{}", QelZoneCatalog::ResourceMapId(_loadedMapId), file));
  };
  const auto summary = load("summary");
  const std::string text = summary ? summary->text : "";
  // The collision file is large, and seldom needed.
  const auto collision = NumberAfter(text, "terrainSizeMeters") > kLeastExtent ? nullptr : load("collision");
  _worldSize = ReadWorldSize(text, collision ? std::string_view(collision->text) : "");
  RestoreQelmMapVisual();
}

Vec2 GUIMap::ReadWorldSize(std::string_view summary, std::string_view collision) {
  // An empty optional is never greater than a number, so a missing key falls through to the
  // collision text. A size of 1024 makes a square zone; without one, a mapWidth of 300 and a
  // mapLength of 5 give 300 by 512. Neither side can be 0, which GetMapPosition relies on.
  if (const auto size = NumberAfter(summary, "terrainSizeMeters"); size > kLeastExtent) return Vec2(*size);
  const auto extent = [&](std::string_view key) {
    const float found = NumberAfter(collision.substr(0, kCollisionHead), key).value_or(kUsualExtent);
    return found < kLeastExtent ? kUsualExtent : found;
  };
  return {extent("mapWidth"), extent("mapLength")};
}

void GUIMap::RestoreQelmMapVisual() {
  if (!Map) return;
  if (auto mask = Map->node().Get<ClipRect>()) mask->SetEnabled(false);
  const auto child = Map->node().Child("Image");
  const auto picture = child ? child->Get<Image>() : nullptr;
  // With a child picture, Map itself turns transparent and serves only as the frame; without one,
  // Map is the picture.
  Map->color = kWhite.WithAlpha(picture ? 0 : 1);
  if (!picture) return;
  child->rect->SetTurn(0).SetScale(Vec2(1));
  picture->color = kWhite;
  // GetMapPosition scales each axis by itself, so the picture has to stretch the same way for the
  // marks to fit.
  picture->keepAspect = false;
  picture->SetEnabled(true);
  child->SetActive(true);
}

Vec2 GUIMap::GetMapPosition(Vec3 world) const {
  const UiRect* frame = Map ? Map->node().rect : node().rect;
  if (!frame) return {0, 0};
  Rect area = frame->Local();
  // A local area under 8 in either direction isn't used; a rectangle of the frame's size around
  // the origin takes its place.
  if (std::min(area.size.x, area.size.y) < 8) area = {-frame->Size() / 2.f, frame->Size()};
  // Height is ignored. In a zone of 512 on an area from -100 to 100, x 128 and z 384 land at -50
  // and 50. What lies outside the zone is held at the edge.
  return area.pos + area.size * glm::clamp(Vec2(world.x, world.z) / _worldSize, 0.f, 1.f);
}

void GUIMap::ApplyScale() {
  // Reckoned from the base scale and not from the current one, so repeated calls don't add up.
  if (node().rect) node().rect->SetScale(_baseMapScale * (MapScale ? std::max(MapScale->Value(), kLeastZoom) : 1));
}

void GUIMap::UpdatePlayerMarker() {
  const Node* player = QelWorldBootstrap::OwnBody();
  if (!PlayerIndicator || !player) return;
  Node& marker = PlayerIndicator->node();
  // The marker turns against the sign of the yaw, with a quarter turn added: yaw 0 gives -90 and
  // yaw 90 gives -180.
  marker.rect->SetPos(GetMapPosition(player->WorldPos())).SetTurn(-90 - ToEuler(player->WorldRot()).y);
  marker.SetActive(true);
}

// ---- Units

void GUIMap::ShowMonstersVoid() {
  // Without a toggle monsters are shown. Friendly units don't depend on it.
  _monstersShown = !ShowMonstersToggle || ShowMonstersToggle->IsOn();
  RefreshMonsterMarkers();
}

void GUIMap::RefreshMonsterMarkers() {
  const auto* npcs = QelNpcWorld::Instance();
  if (!npcs) return ClearLabels();
  const std::string filter = MonsterName ? Trim(MonsterName->Value()) : "";
  // Gathers the ids that pass the filters in this round; labels whose id isn't in it are destroyed
  // below.
  _seen.clear();
  for (const auto& unit : npcs->Units()) {
    if (!unit || unit->IsDead || (unit->IsHostile() && !_monstersShown)) continue;
    const std::string name = ResolveName(*unit);
    if (!filter.empty() && !ContainsFold(name, filter)) continue;
    _seen.push_back(unit->ServerId);
    ShowLabel(*unit, name);
  }
  // An entry goes once its Ref is empty, which also clears out labels that were destroyed
  // elsewhere.
  std::erase_if(_labels, [this](const auto& entry) {
    const auto& [id, label] = entry;
    if (label && !std::ranges::count(_seen, id)) Destroy(label->node());
    return !label;
  });
  // The name tells that something was selected even after the unit is gone and _selected has
  // become empty. A unit that died or was filtered out has lost its label, and the selection goes
  // with it.
  if (!_selectedName.empty() && (!_selected || !_labels.contains(_selected->ServerId))) ForgetSelection();
  if (!filter.empty() && !_selected) ChooseOnlyName();
}

void GUIMap::ShowLabel(QelNpcUnit& unit, const std::string& name) {
  // A new id gets an empty Ref here, so new units and those whose label was destroyed take the
  // same path below. Other labels are kept and only rewritten.
  Ref<MapLabelGO>& label = _labels[unit.ServerId];
  if (!label) label = MakeLabel(fmt::format("Mob_{}", unit.ServerId)).Need<MapLabelGO>();
  label->map = *this;
  label->BoundUnit = unit;
  label->BoundName = name;
  label->NavigationPosition = unit.node().WorldPos();
  if (UiRect* rect = label->node().rect) rect->SetPos(GetMapPosition(label->NavigationPosition));
  if (auto text = label->node().Below<Text>()) {
    text->Set(name);
    text->color = unit.IsHostile() ? kWhite : kFriendColor;
  }
}

// The name given is the node's; the callers write the visible words themselves. Without a template
// a plain label of 80 by 16 is built.
Node& GUIMap::MakeLabel(std::string_view name) {
  Node& parent = HeatMapTransform ? *HeatMapTransform : node();
  if (!MobNamePrefab) return Panel(parent, *this).AddLabel(name, Centred(80, 16), "", {.text = kWhite}).node();
  Node& copy = MobNamePrefab->Make(&parent);
  copy.SetName(name);
  return copy;
}

void GUIMap::ClearLabels() {
  // The exchange empties _labels before the first node is destroyed, so nothing can look up a
  // label that is going away.
  for (const auto& [id, label] : std::exchange(_labels, {}))
    if (label) Destroy(label->node());
}

void GUIMap::AddLabelToMap(std::string_view text, Vec3 world) {
  if (text.empty()) return;
  // Not entered in _labels, so the marker refresh leaves this label alone.
  Node& label = MakeLabel(text);
  if (auto words = label.Below<Text>()) words->Set(text);
  if (label.rect) label.rect->SetPos(GetMapPosition(world));
}

void GUIMap::AddHeatmapToMap(Vec3 world) {
  if (!HeatMapLabel || !HeatMapTransform) return;
  if (UiRect* mark = HeatMapLabel->Make(HeatMapTransform.get()).rect) mark->SetPos(GetMapPosition(world));
}

// ---- The selection

void GUIMap::SelectFromLabel(const MapLabelGO& label) {
  // Choose comes first because it sets _selected, from which the target is then taken.
  Choose(label);
  if (auto* target = _selected ? _selected->Targetable() : nullptr) QelTargetable::Select(target);
}

// Of several with that name the nearest. It doesn't become the target yet: a fight goes on while the player types.
void GUIMap::ChooseOnlyName() {
  const Node* player = QelWorldBootstrap::OwnBody();
  if (!player || _labels.empty()) return;
  const std::string& name = _labels.begin()->second->BoundName;
  // Two labels named Wolf lead to the nearer one, while Wolf and Wolf Cub choose nobody until more
  // is typed. The labels can be read without a check because RefreshMonsterMarkers has just
  // dropped the empty entries.
  if (!std::ranges::all_of(_labels, [&](const auto& entry) { return entry.second->BoundName == name; })) return;
  const auto* nearest = Nearest(_labels, player->WorldPos(), {},
                                [](const auto& entry) { return std::optional(entry.second->NavigationPosition); });
  if (!nearest) return;
  Choose(*nearest->second);
  // No target is selected here, so the health for the details has to be asked for.
  if (auto* game = GameClient(Gate::Gameplay)) game->SendTargetHp(_selected->ServerId, true);
}

void GUIMap::Choose(const MapLabelGO& label) {
  _selected = label.BoundUnit;
  _selectedName = label.BoundName;
  SetDetailVisible(bool(_selected));
  if (GoToSelectedMonster) GoToSelectedMonster->interactable = bool(_selected);
  ApplySelectionUi();
}

// Who was looked for lives in the zone that has been left.
void GUIMap::ForgetZone() {
  if (MonsterName) MonsterName->Set("");
  ForgetSelection();
}

// Nobody can walk to who has died or gone out of sight, and a search hides who isn't meant.
void GUIMap::ForgetSelection() {
  _selected = nullptr;
  _selectedName.clear();
  SetDetailVisible(false);
}

void GUIMap::ApplySelectionUi() {
  const auto write = [](const Ref<Text>& text, std::string_view words) {
    if (text) text->Set(words);
  };
  // Receives the unit's name, not its place. When the unit is gone, the name kept from Choose
  // stands in.
  write(SelectedPosition, _selected ? ResolveName(*_selected) : _selectedName);
  write(SelectedMonsterLevel, _selected ? std::to_string(_selected->Level) : "");
  write(SelectedMonsterHP, _selected ? HealthText(*_selected) : "");
  write(SelectedMonsterAp, _selected ? "-" : "");
  write(SelectedMonsterEXP, _selected ? "-" : "");
}

void GUIMap::SetDetailVisible(bool visible) {
  // Details are switched in two ways, through the references and by name under MapMenu, so either
  // may be missing.
  for (const auto& text :
       {SelectedPosition, SelectedMonsterLevel, SelectedMonsterAp, SelectedMonsterHP, SelectedMonsterEXP})
    if (text) text->node().SetActive(visible);
  if (GoToSelectedMonster) GoToSelectedMonster->node().SetActive(visible);
  const auto menu = RootObject ? RootObject->Child("MapMenu") : nullptr;
  if (!menu) return;
  for (Node* part : menu->Children())
    if (std::ranges::count(kDetailParts, part->Name())) part->SetActive(visible);
  if (const auto hint = menu->Child("Hint")) hint->SetActive(!visible);  // tells how to choose
}

void GUIMap::GoToSelectedMonsterVoid() {
  auto* player = QelLocalPlayer::Find();
  if (!player) return;
  // The unit may have died or vanished since the last refresh. The selection is then dropped and
  // the map stays open.
  if (!_selected || _selected->IsDead) return ForgetSelection();
  constexpr float kBeforeIt = 2;
  player->BeginJourney(_selected->node().WorldPos(), kBeforeIt);
  QelTargetable::Select(_selected->Targetable());
  QelMapHud::Hide();
}
