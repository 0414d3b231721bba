/*
 * Lets the player share out free points and sends the plan as one request. Open copies the stats
 * and free points from the player state, Nudge moves points between _free and a row, and Apply
 * sends what was added. The player state is not written here, and closing the dialog drops the
 * plan, since the next Open starts from zero.
 */
#include "ui/screens/status/book/stat_points_dialog.h"

#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "ui/screens/social/social_actions.h"
#include "ui/screens/status/book/book_widgets.h"

using namespace Book;

namespace {

constexpr Look kLower{.sprite = "down28_normal", .pressed = "down28_down"};
constexpr Look kRaise{.sprite = "up28_normal", .pressed = "up28_down"};
constexpr int kHighestStat = 255;

}  // namespace

void StatPointsDialog::Build(const Panel& book) {
  // Must keep the order of Stat, as must the values in Open: Apply finds a row by its enum value.
  static constexpr const char* kCaptions[kStats] = {"STR", "HP", "DEX", "MP", "INT"};
  _dialog = Dialog(book, "SetPoints", 300, 318);
  Label(_dialog, "Set Point's", At(36, 10, 200, 24), 15, look::kGold, Align::Center);
  _dialog.AddButton("Close", At(262, 8, 28, 28), "", look::kClose, [this] { Hide(); });
  for (size_t i = 0; i < _rows.size(); ++i) {
    // The buttons hold this row by reference, so the object must stay where it is after Build.
    Row& row = _rows[i];
    const Panel line = _dialog.AddGroup(kCaptions[i], At(0, 46 + 40 * float(i), 300, 28));
    Label(line, kCaptions[i], At(18, 0, 52, 28), 14, look::kGold);
    line.AddButton("Lower", At(78, -2, 32, 32), "", kLower, [this, &row] { Nudge(row, -1); });
    row.value = Label(line, "0", At(116, 0, 68, 28), 15, ValueColor, Align::Center);
    line.AddButton("Raise", At(190, -2, 32, 32), "", kRaise, [this, &row] { Nudge(row, +1); });
  }
  TextButton(_dialog, "OK", At(70, 250, 160, 30), [this] { Apply(); });
  _freeText = Label(_dialog, "", At(16, 284, 268, 24), 14, look::kGold, Align::Center);
}

void StatPointsDialog::Open() {
  const auto& player = QelPlayerState::Current();
  const int stats[kStats] = {player.Str, player.Sta, player.Dex, player.Cha, player.Intel};
  for (size_t i = 0; i < _rows.size(); ++i) {
    _rows[i].base = stats[i];
    _rows[i].added = 0;
  }
  _free = player.BonusPoints;
  Paint();
  ShowDialog(_dialog);
}

void StatPointsDialog::Hide() { HideDialog(_dialog); }

// Lowering works even with no free points, since -1 > 0 is false, and gives the point back. Points
// that the character already had cannot be taken, as added stays at 0 or more. From a base of 254
// one raise gives 255 and the next is refused.
void StatPointsDialog::Nudge(Row& row, int step) {
  const int added = row.added + step;
  if (added < 0 || row.base + added > kHighestStat || step > _free) return;
  row.added = added;
  _free -= step;
  Paint();
}

void StatPointsDialog::Paint() {
  for (const Row& row : _rows) row.value->Set(std::to_string(row.base + row.added));
  _freeText->Set(fmt::format("Free Point : {}", _free));
}

void StatPointsDialog::Apply() {
  Hide();
  if (std::ranges::none_of(_rows, &Row::added)) return;
  // Amounts are picked by name because the call below passes Int before Mp, while the rows have Mp
  // first. They are the points added, not the new totals.
  const auto added = [this](Stat stat) { return int16_t(_rows[stat].added); };
  Social::Request(&QelGameClient::SendPointChangeBulk, added(Str), added(Hp), added(Dex), added(Int), added(Mp));
}
