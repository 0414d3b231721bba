/*
 * Keeps a flag for each ailment and drops them all with the connection.
 */
#include "model/units/user_status_state.h"

#include "net/records/game_scope.h"

static const EndsWith connection{GameScope::Connection, QelUserStatusState::Reset};

void QelUserStatusState::Apply(uint8_t type, uint8_t status) {
  if (type < Dot || type > Grey) return;
  _on[type] = status == 1;
  // Raised even when the type wasn't on before.
  if (status != 1) OnCured(type);
  Changed();
}

void QelUserStatusState::Reset() {
  _on = {};
  Changed();
}

std::optional<Color> QelUserStatusState::HpTint() {
  // The first match wins, so grey hides poison. Blind has no colour, and HasAny passes over it.
  if (Has(Grey)) return Color{0.45f, 0.45f, 0.45f};
  if (Has(Poison)) return Color{0.62f, 0.25f, 0.78f};
  if (Has(Speed)) return Color{0.35f, 0.75f, 0.3f};
  if (Has(Dot)) return Color{0.95f, 0.45f, 0.12f};
  return std::nullopt;
}
