/*
 * Leaves a button with a single visible caption, the first text found; the others are hidden with
 * their words unchanged.
 */
#include "ui/core/kit/ok_label.h"

#include "engine/ui/text.h"
#include "ui/core/uif/uif_builder.h"

void NormalizeOkLabel(Node& button) {
  bool first = true;
  button.Each<Text>([&](Text& label) {
    label.node().SetActive(first);
    if (!std::exchange(first, false)) return;
    label.Set("OK");
    label.align = Align::Center;
    label.hit = false;
    QelUifBuilder::EnsureTextOutline(label);
  });
}
