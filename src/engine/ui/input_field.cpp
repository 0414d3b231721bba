/*
 * Keeps the text, the caret and the focus of editable fields, and chooses what part of a long text
 * is on the screen. DispatchKeys hands the frame's keys to the focused field, whose TakeKeys edits
 * through Type and Erase; both end in Changed, which tells the listeners. The focus and the
 * selection are shared by all fields and live in this namespace, not in the objects. LateUpdate
 * then runs ShowPart before ShowMark, because the mark is placed within the part just chosen.
 */
#include "engine/ui/input_field.h"

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/platform/input.h"
#include "engine/scene/node.h"
#include "engine/ui/canvas.h"

namespace engine {

namespace {

Ref<InputField> focused;
bool selected = false;                 // all of it: what is typed next replaces it
bool tapped = false;                   // since it has the focus
std::vector<Ref<InputField>> written;  // those whose text is the player's, also while they are hidden

bool IsWritten(InputField& field) { return std::ranges::count(written, Ref(field)) > 0; }

// False: the program's.
void SetWritten(InputField& field, bool byPlayer) {
  // Empty references go out together with the field's own entry, so the list holds no field twice
  // and doesn't grow with fields that are gone.
  std::erase_if(written, [&](const Ref<InputField>& other) { return !other || other == &field; });
  if (byPlayer) written.emplace_back(field);
}

// One UTF-8 character back: bytes of the form 10xxxxxx continue a character and are skipped. In
// "aé", three bytes long, 3 leads to 1. At 0 it stays at 0.
size_t Before(std::string_view text, size_t at) {
  if (at) --at;
  while (at && (text[at] & 0xC0) == 0x80) --at;
  return at;
}
// The counterpart of Before: in "aé" 1 leads to 3, and the end stays the end.
size_t After(std::string_view text, size_t at) {
  if (at < text.size()) ++at;
  while (at < text.size() && (text[at] & 0xC0) == 0x80) ++at;
  return at;
}

// Old commas are taken out first, so a text that is already grouped can be grouped anew. It works
// from the back, where an insertion doesn't shift the places still to come: 1234567 becomes
// 1234,567 and then 1,234,567.
std::string WithCommas(std::string digits) {
  std::erase_if(digits, [](char c) { return c < '0' || c > '9'; });
  for (size_t end = digits.size(); end > 3; end -= 3) digits.insert(end - 3, ",");
  return digits;
}

// A key that is held repeats itself.
bool Hit(Key key) {
  // The state is one for all keys: the key pressed last is the one that repeats, first after 0.45
  // seconds and then every 0.04. A repeat is used up by asking, so ask once a frame for a key.
  constexpr double kFirst = 0.45, kNext = 0.04;
  static Key held = Key::None;
  static double next = 0;
  if (Input::Pressed(key)) {
    held = key;
    next = Clock::Real() + kFirst;
    return true;
  }
  if (held != key || !Input::Down(key) || Clock::Real() < next) return false;
  next = Clock::Real() + kNext;
  return true;
}

// In the order of the tree, and round again within the canvas.
void FocusNeighbour(InputField& field, bool backwards) {
  const Ref<Canvas> canvas = field.node().Above<Canvas>();
  if (!canvas) return;
  std::vector<InputField*> fields;
  canvas->node().Each<InputField>([&](InputField& each) {
    // The field itself goes in whatever its state, so that its place is found and the division
    // below has something to divide by.
    if (&each == &field || (each.Running() && each.Usable() && !each.readOnly)) fields.push_back(&each);
  });
  if (backwards) std::ranges::reverse(fields);
  const size_t place = std::ranges::find(fields, &field) - fields.begin();
  // From the last of three, place 2, (2 + 1) % 3 leads to the first. A field that is alone gets
  // the focus again.
  fields[(place + 1) % fields.size()]->Focus();
}

}  // namespace

Ref<InputField> ui::Focused() { return focused; }
bool ui::Typing() { return bool(focused); }

// ---- Focus

bool InputField::Focused() const { return focused == this; }

// The old field ends its edit before this one takes over, so its listeners run while no field has
// the focus.
void InputField::Focus() {
  if (!Running() || !Usable()) return;
  if (focused && focused != this) focused->Deactivate();
  if (!Running()) return;  // what the other field's listeners did
  focused = this;
  // This clears the selection of the focused field, so the selection must be decided after it.
  CaretToEnd();
  // The line that a player has half written goes on. A number begins anew: 1 and then 500 would make 1500.
  selected = !_value.empty() && (!IsWritten(*this) || content != Content::Any);
  tapped = false;
  // DispatchKeys passes over the field in this frame; else the key that brought the focus here
  // would also act on the new field.
  _focusedIn = Clock::Frame();
  _movedAt = Clock::Real();
}

// The focus is given up before the listeners run, so one that calls this again gets nowhere and
// one that calls Focus is not undone. They get a copy, which stays the same if they write to the
// field.
void InputField::Deactivate() {
  if (!Focused()) return;
  focused = nullptr;
  std::string text = _value;
  RunStored(storedEndEdit);
  onEndEdit(text);
}

void InputField::Submit() {
  // Taken before the end of the edit, whose listeners may already change the value.
  const std::string text = _value;
  Deactivate();
  onSubmit(text);
}

void InputField::Disabled() {
  if (Focused()) focused = nullptr;  // without the event: who closes a window has not finished what he wrote there
}

void InputField::OnPointerClick(PointerEvent& e) {
  if (e.button != PointerButton::Left || !Usable()) return;
  // Must be worked out before Focus and tapped change the state. The click that brings the focus
  // leaves the caret at the end; a later one places it. If the focus came otherwise and all is
  // selected, the first click keeps the selection as well.
  const bool again = Focused() && (tapped || !selected);
  if (!Focused()) Focus();
  tapped = true;
  if (!again || !text) return;
  selected = false;
  // LetterAt counts within the shown part, _from leads to the whole shown text, and ToValue from
  // there to the bytes of the value, which differ when it is masked.
  _caret = ToValue(_from + text->LetterAt(text->node().rect->ToLocal(e.pos)));
}

// ---- Writing

void InputField::Set(std::string_view value) {
  std::string before = _value;
  SetSilently(value);
  if (_value != before) Changed();
}

void InputField::SetSilently(std::string_view value) {
  // Relies on the caret not lying behind the end. An amount of 1234 with the caret at 4 becomes
  // 1,234 with the caret at 5, still 0 from the end.
  size_t behind = _value.size() - _caret;
  _value = limit ? Left(value, limit) : std::string(value);
  if (!lines) std::erase(_value, '\n');
  if (content == Content::Amount) _value = WithCommas(_value);
  // In a text shorter than that distance the caret goes to the start. The loop then moves it off
  // the middle of a character.
  _caret = _value.size() - std::min(behind, _value.size());
  while (_caret < _value.size() && (_value[_caret] & 0xC0) == 0x80) ++_caret;
  SetWritten(*this, false);
  if (Focused()) selected = false;
}

void InputField::Changed() {
  // Groups the digits before the listeners hear of them, and keeps the caret beside its digit.
  if (content == Content::Amount) SetSilently(_value);
  _movedAt = Clock::Real();
  std::string text = _value;  // a listener may write again
  RunStored(storedChange);
  onChange(text);
}

void InputField::CaretToEnd() {
  _caret = _value.size();
  if (Focused()) selected = false;
}

bool InputField::Allows(char32_t c) const {
  bool digit = c >= '0' && c <= '9';
  // A minus is taken at the very front and once: with the caret at 0, 5 can become -5.
  if (content == Content::Whole) return digit || (c == '-' && _caret == 0 && !_value.starts_with('-'));
  if (content == Content::Amount || content == Content::MaskedDigits) return digit;
  return (c >= ' ' && c != 0x7F) || (c == '\n' && lines);
}

// Goes character by character; one that is refused is left out and the rest still goes in, so 12a3
// typed into a whole number gives 123.
void InputField::Type(std::string_view typed) {
  std::string before = _value;
  while (!typed.empty()) {
    std::string letter;
    char32_t c = TakeChar(typed);
    AppendChar(letter, c);
    if (!Allows(c)) continue;
    // Not before a character is allowed: a refused key leaves the selected text as it is.
    if (std::exchange(selected, false)) {
      _value.clear();
      _caret = 0;
    }
    if (limit && Units(_value) + Units(letter) > limit) continue;
    _value.insert(_caret, letter);
    _caret += letter.size();
  }
  // Also when the selected text was replaced by the same one: no event, and it counts as whose it
  // was.
  if (_value == before) return;
  Changed();
  // After Changed, because the grouping of an amount goes through SetSilently, which marks the
  // text as the program's.
  SetWritten(*this, true);
}

// With a selection the whole text goes, whatever range was asked for. An empty range, as from
// Backspace at the start, tells nobody.
void InputField::Erase(size_t from, size_t to) {
  if (std::exchange(selected, false)) {
    from = 0;
    to = _value.size();
  }
  if (from == to) return;
  _value.erase(from, to - from);
  _caret = from;
  Changed();
  SetWritten(*this, true);
}

void InputField::DispatchKeys() {
  if (focused && !focused->Usable()) focused = nullptr;  // its window has given way to another one
  if (focused && focused->_focusedIn != Clock::Frame()) focused->TakeKeys();
}

void InputField::TakeKeys() {
  if (!readOnly) Type(Input::Typed());
  // An amount's comma goes with the digit beside it.
  const auto isComma = [this](size_t at) {
    return content == Content::Amount && at < _value.size() && _value[at] == ',';
  };
  // In 1,234 with the caret at 2, behind the comma, this gives 0, so Backspace removes "1," and
  // leaves 234. Without the step over the comma it would delete just that, and the grouping would
  // put it back.
  const auto left = [&] { return Before(_value, _caret - isComma(_caret - 1)); };
  const auto right = [&] { return After(_value, _caret + isComma(_caret)); };
  // Taken after the typing, so that only the keys below count as a move, which ends the selection.
  // End does so even if the caret is there already, through CaretToEnd.
  size_t before = _caret;
  if (Hit(Key::Left)) _caret = left();
  if (Hit(Key::Right)) _caret = right();
  if (Hit(Key::Home)) _caret = 0;
  if (Hit(Key::End)) CaretToEnd();
  if (lines && Hit(Key::Up)) _caret = LineUp(1);
  if (lines && Hit(Key::Down)) _caret = LineUp(-1);
  if (_caret != before) {
    _movedAt = Clock::Real();
    selected = false;
  }
  if (!readOnly) {
    if (Hit(Key::Backspace)) Erase(left(), _caret);
    if (Hit(Key::Delete)) Erase(_caret, right());
    if (lines && Hit(Key::Return)) Type("\n");
  }
  // Where there are several lines Return has made a new one above, and only "done" submits.
  if (Input::Done() || (!lines && Input::Pressed(Key::Return))) Submit();
  if (Input::Pressed(Key::Tab)) FocusNeighbour(*this, Input::Down(Key::Shift));
}

// ---- Showing

std::string InputField::Shown() const {
  if (!Masked()) return _value;
  return std::string(size_t(std::ranges::count_if(_value, [](char c) { return (c & 0xC0) != 0x80; })), '*');
}

size_t InputField::ToShown(size_t place) const {
  if (!Masked()) return place;
  return size_t(std::ranges::count_if(_value.substr(0, place), [](char c) { return (c & 0xC0) != 0x80; }));
}

// Undoes ToShown: in a masked "é1" place 1 is byte 2. A place too far on gives the end.
size_t InputField::ToValue(size_t place) const {
  if (!Masked()) return std::min(place, _value.size());
  size_t at = 0;
  while (place--) at = After(_value, at);
  return at;
}

size_t InputField::LineUp(int up) const {
  if (!text) return _caret;
  TextLines all;
  all.Set(_value, text->Settle(), text->node().rect->Local().size.x);
  size_t line = all.LineOf(_caret);
  if (all.lines.empty() || (up > 0 ? line == 0 : line + 1 >= all.lines.size())) return _caret;
  // For the line below, up is -1, and subtracting size_t(-1) wraps round to line + 1. The caret
  // keeps its x; on the first or last line it stays, by the test above.
  return all.PlaceAt(line - size_t(up), all.letters[all.LetterOf(_caret)].x);
}

void InputField::LateUpdate() {
  if (placeholder) placeholder->SetEnabled(_value.empty());
  if (!text) return;
  ShowPart();
  ShowMark();
}

// Of a text that is too long for its box only a part is shown: the one with the caret, or the beginning. It fills the
// box, also after letters were deleted.
void InputField::ShowPart() {
  // Tags show as they were typed, and nothing is dropped by Text itself, since the part is cut to
  // fit here.
  text->rich = text->cut = false;
  text->wrap = lines;
  Showing now{Shown(), Focused() ? ToShown(_caret) : 0, text->node().rect->Local().size, text->Settle()};
  // The layout is done again only if something it depends on has changed, or if others have
  // written to the text object.
  if (now == _showing && text->Get() == _part) return;
  _showing = std::move(now);
  const auto& [all, caret, room, look] = _showing;
  TextLines t;
  t.Set(all, look, room.x);
  size_t to = all.size();
  _from = std::min(_from, caret);
  if (lines && !t.lines.empty()) {
    const size_t fit = std::clamp<size_t>(size_t(room.y / t.lines[0].height), 1, t.lines.size());
    const size_t at = t.LineOf(caret);
    size_t first = std::min(t.LineOf(_from), t.lines.size() - fit);
    if (at >= first + fit) first = at - fit + 1;
    _from = t.letters[t.lines[first].first].from;
    if (first + fit < t.lines.size()) to = t.letters[t.lines[first + fit].first].from;
  } else if (!t.letters.empty()) {
    // Three steps: the start moves on until the caret fits, back while all the rest fits, and then
    // the end is cut. With ten letters of width 10, a room of 50 and the caret at 8, the part runs
    // from 3 to 8.
    auto width = [&](size_t from, size_t until) {
      return t.letters[t.LetterOf(until)].x - t.letters[t.LetterOf(from)].x;
    };
    while (_from < caret && width(_from, caret) > room.x) _from = After(all, _from);
    while (_from > 0 && width(Before(all, _from), all.size()) <= room.x) _from = Before(all, _from);
    while (to > caret && width(_from, to) > room.x + 0.01f) to = Before(all, to);
  }
  _part = all.substr(_from, to - _from);
  text->Set(_part);
}

void InputField::ShowMark() {
  bool shown = Focused() && !readOnly && (selected || std::fmod(Clock::Real() - _movedAt, 1.0) < 0.5);
  if (!_mark) {
    auto copied = text->node().Child("Caret");  // this field is a copy
    if (!copied && !shown) return;
    _mark = (copied ? *copied : Node::Create("Caret", &text->node())).Need<Image>();
    // Presses go through the mark to what lies under it.
    _mark->hit = false;
  }
  _mark->SetEnabled(shown);
  if (!shown) return;
  const Rect box = text->node().rect->Local();
  // Can't fall below 0, as ShowPart keeps _from at or before the caret.
  Rect at = text->CaretAt(ToShown(_caret) - _from);
  at.size.x = std::max(1.f, text->size / 12);
  // The mark serves as the highlight too: over the letters if they stand on one line, else over
  // the full width of the box, from the bottom of the last line to the top of the first.
  if (selected) {
    const Rect first = text->CaretAt(0), last = text->CaretAt(_part.size());
    const bool oneLine = first.pos.y == last.pos.y;
    at.pos = {oneLine ? first.pos.x : box.pos.x, last.pos.y};
    at.size = {oneLine ? last.pos.x - first.pos.x : box.size.x, first.Max().y - last.pos.y};
  }
  _mark->color = text->color.WithAlpha(selected ? 0.3f : 1);
  _mark->node().rect->SetAnchors({0, 0}, {0, 0}).SetPivot({0, 0}).SetPos(at.pos - box.pos).SetSize(at.size);
}

void InputField::Fields(FieldList& f) {
  Control::Fields(f);
  f("text", &InputField::text)("placeholder", &InputField::placeholder)("limit", &InputField::limit)(
      "value", &InputField::_value);
  f("lines", &InputField::lines)("readOnly", &InputField::readOnly);
  // The names stand in the order of Content; a new kind needs its name at the same place.
  f.Enum("content", &InputField::content, {"any", "whole", "maskedDigits", "password", "amount"});
  f("onChange", &InputField::storedChange)("onEndEdit", &InputField::storedEndEdit);
}

}  // namespace engine
