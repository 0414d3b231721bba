/*
 * Applies ailments to the static state one after another and checks the health bar's tint and the
 * events heard after each, with a reset before and after so nothing carries over.
 */
#include "model/units/user_status_state.h"

#include <doctest/doctest.h>

TEST_CASE("ailments colour the health bar; their end is told") {
  QelUserStatusState::Reset();
  std::string heard;
  const Token changed = QelUserStatusState::Changed.Listen([&] { heard += "c"; });
  const Token cured = QelUserStatusState::OnCured.Listen([&](uint8_t type) { heard += std::to_string(type); });
  using S = QelUserStatusState;
  const Color purple{0.62f, 0.25f, 0.78f}, grey{0.45f, 0.45f, 0.45f};
  struct {
    uint8_t type, status;
    std::optional<Color> tint;
    std::string heard;
  } steps[] = {
      {6, 1, {}, ""},          {S::Blind, 1, {}, "c"},     {S::Poison, 1, purple, "c"},
      {S::Grey, 1, grey, "c"}, {S::Grey, 0, purple, "5c"}, {S::Poison, 2, {}, "2c"},
  };
  for (const auto& step : steps) {
    heard.clear();
    S::Apply(step.type, step.status);
    CHECK(S::HpTint() == step.tint);
    CHECK(heard == step.heard);
  }
  // Blind was switched on and no step ended it, yet HasAny doesn't count it.
  CHECK_FALSE(S::HasAny());
  S::Reset();
  CHECK_FALSE(S::Has(S::Blind));
}
