/*
 * Mounts an exported layout on first use and shows it over the game while a stall is open. Its
 * button finds out which of the player's stalls is running and closes that one.
 */
#include "ui/screens/own_stall/pazar_block_hud.h"

#include "ui/mobile/export_popup.h"
#include "ui/screens/market/slave_pazar_hud.h"
#include "ui/screens/own_stall/buying_create_hud.h"
#include "ui/screens/own_stall/merchant_screen.h"
#include "ui/screens/own_stall/slave_detail_hud.h"

namespace {

constexpr std::string_view kLayout = "UI/QelmExport/PazarBlock/PazarBlock";
constexpr std::string_view kButton = "PazarıKaldır";
constexpr float kButtonScale = 0.82f;

Ref<Node> root;

void RemoveStall() {
  QelPazarBlockHud::Hide();
  const auto* buying = QelBuyingCreateHud::Instance();
  // An offline buying stall can run before its screen exists, hence Ensure. Buying is tested
  // first, then the exported stall, then the merchant window.
  if (RunningOfflineStall() == OfflineStall::Buying || (buying && buying->IsLive()))
    return QelBuyingCreateHud::Ensure().RequestCloseLive();
  if (auto* exported = QelSlavePazarHud::Instance(); exported && exported->IsLive()) return exported->RequestClose();
  if (auto* selling = QelMerchantScreen::Instance()) selling->RequestCloseLive();
}

void Build() {
  root = QelQelmUiUtil::Mount(kLayout, "PazarBlock");
  if (!root) return;
  // The background takes no taps itself; the button still does.
  if (auto image = root->Get<Image>()) image->hit = false;
  if (auto button = root->Find(kButton); button && button->rect) button->rect->SetScale(Vec2(kButtonScale));
  QelQelmUiUtil::WireButton(*root, kButton, RemoveStall);
}

}  // namespace

void QelPazarBlockHud::Show() {
  if (!root) Build();
  // A layout that failed to mount is tried again at the next Show.
  if (!root) return;
  root->SetActive(true);
  root->SetIndex(-1);
}

void QelPazarBlockHud::Hide() {
  if (root) root->SetActive(false);
}
