/*
 * Shows what a kind of target may drop, in a window with one row for each item and its chance.
 * ToggleFor either closes the window or hands the target to Present, which looks up the drops,
 * opens the window and then fills it. Build makes the lasting parts, while RebuildRows replaces
 * the rows and fits the height on each call. _shownProto ties these together: Present sets it,
 * Closed clears it, and ToggleFor compares it to decide between closing and showing.
 */
#include "ui/screens/status/drop_list_hud.h"

#include "boot/pack.h"
#include "engine/base/format.h"
#include "model/chat/msg_bus.h"
#include "model/items/item_database.h"
#include "model/texts/notice_colors.h"
#include "model/units/drop_catalog.h"
#include "model/units/targetable.h"
#include "ui/core/ui_icons.h"

namespace {

// Rows are 52 high, so a pitch of 56 leaves gaps of 4. kRoundRows is the viewport's margins in
// Build, 90 + 30, and must change with them.
constexpr float kRowPitch = 56, kWidth = 640, kMostHeight = 600, kRoundRows = 120;
constexpr Color kGoldText{1, 0.92f, 0.7f}, kSharedChance{0.65f, 0.85f, 1}, kUnknownItem{0.97f, 0.95f, 0.88f};
constexpr Look kTitle{.text = kGoldText, .size = 22, .style = FontStyle::Bold, .align = Align::Left};
constexpr Look kSubtitle{.text = {0.82f, 0.78f, 0.66f}, .size = 17, .align = Align::Left};

// As wide as its parent.
constexpr Place Across(float y, float height) {
  // The place hangs from the parent's top edge; y counts downwards and is therefore negated.
  return {.max = {1, 1}, .pivot = {0.5f, 1}, .pos = {0, -y}, .size = {0, height}};
}

// Tries the resolved item's own icon, then one under the item's id, and at last leaves a plain
// dark square.
void PutIcon(TexImage& image, const QelItemResolved& item, uint32_t itemId) {
  auto icon = QelUiIcons::GetItemIcon(item.Ok() ? item.IconId() : itemId);
  if (!icon) icon = QelUiIcons::GetItemIcon(itemId);
  if (icon) return QelUiIcons::Put(image, std::move(icon));
  image.color = {0.25f, 0.22f, 0.16f, 0.9f};
  image.SetEnabled(true);
}

}  // namespace

QelDropListHud::QelDropListHud()
    : CodeWindow({.name = "DropListPanel",
                  .place = Centred(kWidth, kMostHeight, {40, 0}),
                  .layer = {210},
                  .frame = look::Framed({0.07f, 0.06f, 0.045f, 0.96f})}) {}

void QelDropListHud::ToggleFor(const QelTargetable* target) {
  QelDropListHud& list = Ensure();
  // With kind 150 open, another unit of kind 150 closes the window, while one of kind 151 refills
  // it.
  if (!target || (list.IsOpen() && list._shownProto == target->ProtoId)) return list.Close();
  list.Present(target->ProtoId, !target->IsPlayer && target->ServerIsTarget(), target->DisplayName);
}

void QelDropListHud::Hide() {
  if (auto* list = Instance()) list->Close();
}

std::string QelDropListHud::FormatPercent(float percent) {
  // Written as a negation so that NaN ends here too, along with zero and negative values.
  if (!(percent >= 0.01f)) return "<0.01%";
  // Smaller chances get more decimals: 12.34 gives 12.3%, 5.672 gives 5.67% and 0.1234 gives
  // 0.123%.
  return ToText(percent, percent >= 10 ? "0.#" : percent >= 1 ? "0.##" : "0.###") + "%";
}

void QelDropListHud::Present(int32_t protoId, bool isMonster, std::string_view mobName) {
  const auto* drops = QelDropCatalog::Current().TryGetDrops(protoId, isMonster);
  // No record at all gives only a chat line and does not open the window. A record without entries
  // does open it, and RebuildRows then says that nothing drops.
  if (!drops) return QelMsgBus::System("No drop information for this target.");
  if (!Open()) return;
  _shownProto = protoId;
  _title->Set(mobName.empty() ? "Drop List" : fmt::format("Drop List — {}", mobName));
  _subtitle->Set(drops->Money < 1 ? "Base rates, bonuses excluded"
                                  : Fill("Gold: up to {0:N0}   ·   base rates, bonuses excluded", drops->Money));
  RebuildRows(drops->Entries);
}

void QelDropListHud::Build(Panel window) {
  // When the picture is in the pack it replaces the frame's look; the tint must turn white or it
  // would darken the picture.
  if (auto ground = QelPack::Load<Sprite>("UI/QelmExport/BankUI/art/General_Background")) {
    Image& image = *window.node().Get<Image>();
    image.sprite = std::move(ground);
    image.kind = Image::Kind::Simple;
    image.color = kWhite;
  }
  // May be null; AddRow then draws plain bands.
  _rowSprite = QelPack::Load<Sprite>("UI/QelmExport/Events/art/BRL_Background");
  _title = window.AddLabel("Title", At(36, 18, 540, 44), "Drop List", kTitle);
  _subtitle = window.AddLabel("Subtitle", At(36, 60, 568, 24), "", kSubtitle);
  window.AddButton("Close", Pinned({1, 1}, {-18, -14}, 44, 44), "", look::kClose, [this] { Close(); });
  const Panel viewport = window.AddBox("Viewport", Stretched(28, 90, 28, 30), {.color = kBlack.WithAlpha(0.28f)});
  viewport.node().Add<ClipRect>();
  _content = viewport.AddGroup("Content", Across(0, 40));
  auto& scroll = viewport.node().Add<ScrollView>();
  scroll.content = *_content.node().rect;
  scroll.wheel = 24;
}

void QelDropListHud::RebuildRows(std::span<const QelDropEntry> entries) {
  // Must come before the rows are filled, as AddRow resolves each item from this database.
  QelItemDatabase::EnsureLoaded();
  _content.Fill(entries, "", [this](const Panel&, const QelDropEntry& entry, int index) { AddRow(entry, index); });
  // Three entries need 3 * 56 + 6 = 174, which makes the window 294 high. Nine need 510, and 630
  // is cut to 600, so the rest is reached by scrolling. An empty list keeps 54 for its one line.
  const float height = std::max(float(entries.size()) * kRowPitch + 6, 54.f);
  Across(0, height).Put(*_content.node().rect);
  Window().node().rect->SetSize({kWidth, std::min(height + kRoundRows, kMostHeight)});
  if (entries.empty())
    _content.AddLabel("Empty", Across(0, 48), "This target drops nothing.", {.text = {0.8f, 0.78f, 0.7f}, .size = 17});
}

void QelDropListHud::AddRow(const QelDropEntry& entry, int index) {
  const Panel row = _content.AddBox(fmt::format("Row_{}", index), Across(float(index) * kRowPitch + 2, 52), {});
  Image& ground = *row.node().Get<Image>();
  const bool odd = index % 2 != 0;
  ground.hit = false;
  ground.sprite = _rowSprite;
  // Odd and even rows differ in strength. Without the sprite the white would be a solid block, so
  // it is kept very faint.
  ground.color = kWhite.WithAlpha(_rowSprite ? (odd ? 0.8f : 0.55f) : (odd ? 0.08f : 0.04f));

  const QelItemResolved item = QelItemDatabase::Resolve(entry.ItemId);
  PutIcon(row.AddImage("Icon", Pinned({0, 0.5f}, {12, 0}, 44, 44)), item, entry.ItemId);
  std::string name = item.DisplayName();
  if (name.empty()) name = fmt::format("Item {}", entry.ItemId);
  const Color nameColor = item.Ok() ? QelNoticeColors::ItemNameColor(item) : kUnknownItem;
  row.AddLabel("Name", Stretched(66, 0, 124), name, {.text = nameColor, .size = 18, .align = Align::Left});
  // Gold marks an entry alone in its group, light blue one whose group has two or more.
  const Look chance{.text = entry.GroupSize < 2 ? kGoldText : kSharedChance,
                    .size = 18,
                    .style = FontStyle::Bold,
                    .align = Align::Right};
  row.AddLabel("Pct", Pinned({1, 0.5f}, {-10, 0}, 118, 52), FormatPercent(entry.EffectivePercent()), chance);
}
