/*
 * Asks the player for a number in a dialog whose window is copied from a group of the bound UIF
 * index. Ensure finds or makes the host under a canvas, and the first Show builds the copy through
 * EnsureRoot, so an index has to be bound by then. Confirm and Cancel each take out their
 * callback, hide the window and only then call it.
 */
#include "ui/screens/inventory/countable_qty_popup.h"

#include "boot/ui_fonts.h"
#include "engine/base/log.h"
#include "kit/amount_text.h"
#include "model/units/player_state.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/panel.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/ui_groups.h"
#include "ui/core/uif/ui_element.h"

namespace {

constexpr int kOrder = 5000;

template <class T>
Ref<T> FindFirst(Node& root, std::initializer_list<std::string_view> ids) {
  for (std::string_view id : ids)
    if (auto found = FindElement<T>(root, id)) return found;
  return nullptr;
}

// A layout's field is made for names and chat lines. A number stands in the middle, as large as there is room for.
void ShowAsNumber(Text& text) {
  text.align = Align::Center;
  // Half the field's height, kept within 14 to 20: a field 24 high gives 12, which is raised to
  // 14, and one 36 high gives 18.
  text.size = std::clamp(text.node().rect->Local().size.y / 2, 14.f, 20.f);
}

}  // namespace

QelCountableQtyPopup& QelCountableQtyPopup::Ensure(Node& canvasRoot, const QelUifBuilder::BuildResult* build) {
  _instance = canvasRoot.Below<QelCountableQtyPopup>();
  if (!_instance) {
    Node& host = Node::Create("QelCountableQtyPopup", &canvasRoot);
    host.Add<UiRect>().Stretch();
    _instance = host.Add<QelCountableQtyPopup>();
  }
  // Without an index the earlier binding stays. Binding another one doesn't change a window that
  // has been copied already, because EnsureRoot then returns early.
  if (build) _instance->Bind(*build);
  return *_instance;
}

Ref<UiRect> QelCountableQtyPopup::FindGroup() const {
  using namespace QelUiGroups;
  if (!_build) return nullptr;
  const int nation = QelPlayerState::Current().Nation;
  // The order is the preference: the trade dialogs come before the message boxes, and the player's
  // own nation before the fixed ones.
  for (std::string_view id :
       {PersonalTradeEdit(nation), PersonalTradeEdit.Ka, PersonalTradeEdit.El, MessageBox(nation), MessageBox.Ka})
    if (auto group = _build->ById[id]) return group;
  return nullptr;
}

bool QelCountableQtyPopup::EnsureRoot() {
  if (_root) return true;
  const auto group = FindGroup();
  if (!group) {
    LogError("[QtyPopup] PersonalTradeEdit/MessageBox UIF missing");
    // _root stays empty, so the next Show tries again. This one ends without calling either
    // callback.
    return false;
  }
  _root = Copy(group->node(), &node(), CopyAs::Inactive);
  _root->SetName("QtyPersonalTradeEdit");
  _root->rect->PinTo(Vec2(0.5f)).SetPos({0, 0}).SetScale(Vec2(1));
  MarkQuestion(*_root, [this] { Cancel(); });
  _message = FindFirst<Text>(*_root, {"String_PersonTradeEdit_Msg", "Text_Message", "Text_Msg", "Text_title"});
  if (_message) _message->font = QelUiFonts::Default();
  _input = EnsureEditField();
  _input->node().SetActive(true);
  if (_input->text) ShowAsNumber(*_input->text);
  EachElement(*_root, "btn_ok", [this](Node& button) { OnClick(button, *this, &QelCountableQtyPopup::Confirm); });
  EachElement(*_root, "btn_cancel", [this](Node& button) { OnClick(button, *this, &QelCountableQtyPopup::Cancel); });
  return true;
}

Ref<InputField> QelCountableQtyPopup::EnsureEditField() {
  if (auto found = FindFirst<InputField>(*_root, {"edit_trade", "Edit_Common"})) return found;
  const Look plain{.color = {0.1f, 0.1f, 0.1f, 0.85f}, .text = kWhite};
  InputField& field = Panel(*_root, *this).AddInput("edit_trade", Centred(180, 24, {0, -10}), "", plain);
  field.node().Add<QelUiElement>().Set("edit_trade", "edit");
  return field;
}

void QelCountableQtyPopup::Show(std::string_view title, int maxQuantity, std::function<void(int)> onOk,
                                std::function<void()> onCancel, bool group) {
  if (!EnsureRoot()) return;
  // At least 1, since the std::clamp in Confirm needs an upper bound that isn't below its lower
  // one.
  _max = std::max(maxQuantity, 1);
  _onOk = std::move(onOk);
  _onCancel = std::move(onCancel);
  if (_message) {
    _message->wrap = true;
    _message->Set(fmt::format("{} (1 – {})", title.empty() ? "Enter a quantity." : title, Grouped(_max)));
  }
  _root->SetActive(true);
  _input->content = group ? InputField::Content::Amount : InputField::Content::Whole;
  _input->Set("1");
  _input->Focus();
  BringToFront();
}

void QelCountableQtyPopup::Hide() {
  _onOk = nullptr;
  _onCancel = nullptr;
  if (_root) _root->SetActive(false);
}

Canvas& QelCountableQtyPopup::Overlay() {
  // The order is set only when the canvas is first fetched, so a value from SetSortOrder survives
  // later calls of BringToFront.
  if (!_overlayCanvas) {
    _overlayCanvas = node().Need<Canvas>();
    _overlayCanvas->ownOrder = true;
    _overlayCanvas->order = kOrder;
  }
  return *_overlayCanvas;
}

void QelCountableQtyPopup::BringToFront() {
  Overlay();
  node().SetIndex(-1);
  if (_root) _root->SetIndex(-1);
}

void QelCountableQtyPopup::SetSortOrder(int order) { Overlay().order = order; }

void QelCountableQtyPopup::Confirm() {
  // Text that gives no number counts as 1. With a maximum of 20, a typed 0 becomes 1 and 500
  // becomes 20.
  const auto typed = _input ? Parse<int32_t>(DigitsOnly(_input->Value())) : std::nullopt;
  // Taken out before Hide, which clears both callbacks. As the window is hidden before the call,
  // onOk can show the next question without having it closed again.
  const auto onOk = std::exchange(_onOk, nullptr);
  Hide();
  if (onOk) onOk(std::clamp(typed.value_or(1), 1, _max));
}

void QelCountableQtyPopup::Cancel() {
  const auto onCancel = std::exchange(_onCancel, nullptr);
  Hide();
  if (onCancel) onCancel();
}
