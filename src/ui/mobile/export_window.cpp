/*
 * Finds or makes the hidden windows that NPCs, trades and change requests use, each described by a
 * constant entry. The public functions pass their entry to the shared `Ensure`, which looks for a
 * copy on the canvas, loads the template if there is none, and then hides, layers, tags, scales
 * and perhaps centres it. The bank and the quest window look at the found copy themselves first.
 * Showing the window is left to the caller.
 */
#include "ui/mobile/export_window.h"

#include "boot/pack.h"
#include "engine/assets/template.h"
#include "engine/base/log.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/template_mount.h"
#include "ui/core/npc_quest_layout.h"
#include "ui/core/safe_area.h"
#include "ui/core/ui_groups.h"

namespace {

// Says which copies are put in the middle of the canvas. The others keep the position they have,
// from the template or from earlier use.
enum class Centre : uint8_t { Never, WhenNew, WhenFound, Always };

struct Window {
  std::string_view logTag;
  std::string_view rootName;
  std::string_view path;
  std::string_view groupId;
  std::optional<float> scale;  // none: as the template has it
  Centre centre = Centre::Never;
  bool hasFallback = false;  // then a missing template is only a warning
};

// The `f` matters: 8 / 15 in whole numbers would be 0, while this is about 0.533.
constexpr float kShopScale = 1.05f, kChangeScale = 8.f / 15;

constexpr Window kAnvil{.logTag = "Anvil",
                        .rootName = "MagicAnvilNpc",
                        .path = "UI/QelmExport/MagicAnvilNpc/MagicAnvilNpc",
                        .groupId = QelUiGroups::MagicAnvilNpc,
                        .scale = kShopScale};
// The shipped layout lacks an "l" in its name, though its folder has it.
constexpr Window kAnvilTaki{.logTag = "AnvilTaki",
                            .rootName = "MagicAnviTaki",
                            .path = "UI/QelmExport/MagicAnvilTaki/MagicAnviTaki",
                            .groupId = QelUiGroups::MagicAnvilTaki,
                            .scale = kShopScale};
constexpr Window kNpcTrading{.logTag = "NpcTrading",
                             .rootName = "NpcTrading",
                             .path = "UI/QelmExport/NpcTrading/NpcTrading",
                             .groupId = QelUiGroups::NpcTrading,
                             .scale = kShopScale};
// A bank that was found may have been moved here from another parent, so it is centred. A new one
// keeps the template's place.
constexpr Window kBank{.logTag = "BankUI",
                       .rootName = "BankUI",
                       .path = "UI/QelmExport/BankUI/BankUI",
                       .groupId = QelUiGroups::BankUi,
                       .scale = 0.5f,
                       .centre = Centre::WhenFound};
// Centred once, when it is made. Later calls leave it where it is by then.
constexpr Window kClassChange{.logTag = "ClassChange",
                              .rootName = "ClassChange",
                              .path = "UI/QelmExport/ClassChange/ClassChange",
                              .groupId = QelUiGroups::ClassChange,
                              .scale = kChangeScale,
                              .centre = Centre::WhenNew};
constexpr Window kNameChange{.logTag = "NameChange",
                             .rootName = "NameChange",
                             .path = "UI/QelmExport/NameChange/NameChange",
                             .groupId = QelUiGroups::NameChange,
                             .scale = kChangeScale,
                             .centre = Centre::WhenNew};
constexpr Window kNationChange{.logTag = "NationChange",
                               .rootName = "NationChange",
                               .path = "UI/QelmExport/NationChange/NationChange",
                               .groupId = QelUiGroups::NationChange,
                               .scale = kChangeScale,
                               .centre = Centre::WhenNew};
constexpr Window kQuestLook{.logTag = "NpcQuestLook",
                            .rootName = "NpcQuestOnlyLook",
                            .path = "UI/QelmExport/NpcQuestOnlyLook/NpcQuestOnlyLook",
                            .groupId = "Group_NpcQuestOnlyLook",
                            .scale = 1,
                            .centre = Centre::Always};
// With neither scale nor centring, this one is only hidden, layered and tagged.
constexpr Window kPmArea{
    .logTag = "PMArea",
    .rootName = "PMArea",
    .path = "UI/QelmExport/PMArea/PMArea",
    .groupId = QelUiGroups::PmArea,
};
constexpr Window kTradeMessage{.logTag = "TradeMessage",
                               .rootName = "TradeMessage",
                               .path = "UI/Systems/TradeMessage",
                               .groupId = QelUiGroups::TradeMessage,
                               .scale = 1,
                               .centre = Centre::Always,
                               .hasFallback = true};

// A copy without a rect counts as absent, so a new one is made beside it.
Ref<Node> FindCopy(const Node& canvas, const Window& window) {
  const auto copy = QelSafeArea::Find(canvas, window.rootName);
  return copy && copy->rect ? copy : nullptr;
}

Ref<Node> MakeCopy(Node& canvas, const Window& window) {
  const auto source = QelPack::Load<Template>(window.path);
  if (!source) {
    const auto line = fmt::format("[{}] Missing prefab Resources/{}", window.logTag, window.path);
    // The finished line is passed as an argument, so braces in it can't be read as a format.
    window.hasFallback ? LogWarning("{}", line) : LogError("{}", line);
    return nullptr;
  }
  Node& copy = source->Make(&canvas, CopyAs::Inactive);
  // `FindCopy` searches by this name, so without it each call would make another copy.
  copy.SetName(window.rootName);
  return copy;
}

// Puts a copy that was found in order, or makes one.
Ref<Node> Ensure(Node& canvas, const Window& window, Ref<Node> found) {
  const auto root = found ? found : MakeCopy(canvas, window);
  if (!root) return nullptr;
  // Also closes a window that is open at the time, so `Ensure` must come before showing it, not
  // after.
  root->SetActive(false);
  root->SetLayerBelow(canvas.layer);
  TagAsGroup(*root, window.groupId);
  if (!root->rect) return nullptr;
  // Applied to found copies as well, which undoes any scaling done since the last call.
  if (window.scale) root->rect->SetScale(Vec2(*window.scale));
  // A found copy is compared with `WhenFound`, a new one with `WhenNew`. `Never` matches neither,
  // and `Always` is settled before the comparison.
  if (window.centre == Centre::Always || window.centre == (found ? Centre::WhenFound : Centre::WhenNew))
    root->rect->PinTo(Vec2(0.5f)).SetPos(Vec2(0));
  return root;
}

Ref<Node> Ensure(Node& canvas, const Window& window) { return Ensure(canvas, window, FindCopy(canvas, window)); }

}  // namespace

// The `::` is needed here and below: inside these functions a plain `Ensure` would mean the
// namespace's own, which takes no entry.
Ref<Node> QelQelmExportAnvil::Ensure(Node& canvas) { return ::Ensure(canvas, kAnvil); }
Ref<Node> QelQelmExportAnvilTaki::Ensure(Node& canvas) { return ::Ensure(canvas, kAnvilTaki); }
Ref<Node> QelQelmExportNpcTrading::Ensure(Node& canvas) { return ::Ensure(canvas, kNpcTrading); }
Ref<Node> QelQelmExportClassChange::Ensure(Node& canvas) { return ::Ensure(canvas, kClassChange); }
Ref<Node> QelQelmExportNameChange::Ensure(Node& canvas) { return ::Ensure(canvas, kNameChange); }
Ref<Node> QelQelmExportNationChange::Ensure(Node& canvas) { return ::Ensure(canvas, kNationChange); }
Ref<Node> QelQelmExportPmArea::Ensure(Node& overlay) { return ::Ensure(overlay, kPmArea); }

// Only the template is loaded: the caller makes the copies, and has to allow for none, which isn't
// logged here.
std::shared_ptr<Template> QelQelmExportPmArea::LoadSlot() {
  return QelPack::Load<Template>("UI/QelmExport/PMArea/PMSlot");
}

// A baked canvas may hold it anywhere.
Ref<Node> QelQelmExportBankUi::Ensure(Node& canvas) {
  auto found = FindCopy(canvas, kBank);
  // The usual look-up comes first, then a search of everything below the canvas. The canvas itself
  // is left out, so it can't be taken for the bank and made its own child.
  if (!found) found = FindElement(canvas, kBank.rootName, {.by = By::Name, .self = false});
  if (found && !found->rect) found = nullptr;
  // Has to come before `::Ensure`, which centres the window relative to its parent.
  if (found) found->SetParent(&canvas);
  return ::Ensure(canvas, kBank, found);
}

Ref<Node> QelQelmExportNpcQuestLook::Ensure(Node& canvas) {
  // A copy without a `UINpcQuest` in it is no use to the screen. It is destroyed before `::Ensure`
  // looks again, so that a new one is made from the template.
  if (const auto found = FindCopy(canvas, kQuestLook); found && !found->Below<UINpcQuest>()) Destroy(*found);
  return ::Ensure(canvas, kQuestLook);
}

Ref<Node> QelQelmExportTradeMessage::Ensure(Node& canvas) {
  // None is an expected answer here, logged only as a warning, so the caller needs another way to
  // show the message.
  const auto window = ::Ensure(canvas, kTradeMessage);
  // Set on each call, for a window that was found as well as for a new one.
  if (window) window->SetIndex(-1);
  return window;
}
