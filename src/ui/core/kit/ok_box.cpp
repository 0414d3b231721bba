/*
 * Strips a message box down to its OK button: the other known elements are hidden, the handler is
 * attached and the button is left with one caption.
 */
#include "ui/core/kit/ok_box.h"

#include "ui/core/kit/find_element.h"
#include "ui/core/uif/uif_builder.h"

namespace {

// Layouts may have more texts, for other languages.
void ShowOnlyFirstLabel(Node& button) {
  bool first = true;
  button.Each<Text>([&](Text& label) {
    label.node().SetActive(first);
    // The exchange gives true for the first text alone; later ones are already hidden and keep
    // their words.
    if (!std::exchange(first, false)) return;
    label.Set("OK");
    label.align = Align::Center;
    label.hit = false;
    QelUifBuilder::EnsureTextOutline(label);
  });
}

}  // namespace

Ref<Button> KeepOnlyOk(Node& box, Component& owner, std::function<void()> onOk) {
  for (std::string_view id : {"btn_yes", "btn_no", "btn_cancel", "Edit_Common"})
    EachElement(box, id, [](Node& other) { other.SetActive(false); });
  const auto ok = FindElement<Button>(box, "btn_ok");
  // By now the other elements are hidden, even if no OK button is found.
  if (!ok) return nullptr;
  ok->node().SetActive(true);
  OnClick(ok->node(), owner, std::move(onOk));
  ShowOnlyFirstLabel(ok->node());
  return ok;
}
