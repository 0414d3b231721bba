// QelCountableQtyPopup: the one dialog that asks how many, or how much gold.
//
//   if (auto* popup = QelCountableQtyPopup::Instance())
//     popup->Show("Store how many?", stack, [self = Ref(*this), slot](int amount) {
//       if (self) self->Store(slot, amount);
//     });
//
// The amount is from 1 to the maximum. The slot may hold something else by the time it is known.
#pragma once
#include "engine/scene/node.h"
#include "engine/ui/canvas.h"
#include "engine/ui/input_field.h"
#include "kit/engine.h"
#include "ui/core/uif/uif_builder.h"

class QelCountableQtyPopup : public Component {
 public:
  // The index must outlive the popup: a group of it is copied when the popup is first shown.
  static QelCountableQtyPopup& Ensure(Node& canvasRoot, const QelUifBuilder::BuildResult* build = nullptr);
  static QelCountableQtyPopup* Instance() { return _instance.get(); }  // the HUD's
  void Bind(const QelUifBuilder::BuildResult& build) { _build = &build; }

  // Takes the place of an unanswered question. `group` puts commas between the thousands while the player types.
  void Show(std::string_view title, int maxQuantity, std::function<void(int)> onOk,
            std::function<void()> onCancel = nullptr, bool group = false);
  void Hide();  // calls nobody
  bool IsOpen() const { return _root && _root->ActiveSelf(); }
  void BringToFront();
  void SetSortOrder(int order);  // for a window that lies above the usual 5000; it stays

  void Confirm();
  void Cancel();

 private:
  bool EnsureRoot();
  Ref<UiRect> FindGroup() const;
  Ref<InputField> EnsureEditField();
  Canvas& Overlay();

  static inline Ref<QelCountableQtyPopup> _instance;
  const QelUifBuilder::BuildResult* _build = nullptr;
  Ref<Node> _root;
  Ref<Text> _message;
  Ref<InputField> _input;
  std::function<void(int)> _onOk;
  std::function<void()> _onCancel;
  int _max = 1;
  Ref<Canvas> _overlayCanvas;
};
