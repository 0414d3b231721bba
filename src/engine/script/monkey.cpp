// A player who has no idea: "monkey SEED ACTIONS FILE" taps, drags and types at random on whatever is on the screen.
//
// The file tells what else happens meanwhile: what the server does, and how a lost player gets back. Its lines
// "every N COMMAND" run about once in N actions. Such a command may fail, and is given no time to wait. "at-random"
// takes the same words for a player who does nothing but these lines.
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/platform/device.h"
#include "engine/platform/input.h"
#include "engine/scene/node.h"
#include "engine/script/script.h"
#include "engine/ui/controls.h"

namespace engine {
namespace {

// Finger 0 does the taps, holds and drags; the others do only what UseAnotherFinger gives them.
constexpr int kFingers = 3;
constexpr int kTold = 1000;  // after so many actions it tells how far it is

// Amounts at the limits of the wire, markup, commands, and letters of several bytes.
constexpr std::string_view kTexts[] = {"",
                                       "0",
                                       "1",
                                       "2",
                                       "7",
                                       "30",
                                       "9999",
                                       "32768",
                                       "70000",
                                       "4294967296",
                                       "-5",
                                       " ",
                                       "Marn",
                                       "Osk",
                                       "Tove",
                                       "Vey",
                                       "a b",
                                       "{0}",
                                       "<b>x</size>",
                                       "/help",
                                       "@Marn hi",
                                       "#all",
                                       "!",
                                       "%s%n",
                                       "ğüşİıç",
                                       "123456",
                                       "99999999999999999999"};

// A line that Meanwhile runs after an action, with a chance of one in `every`.
struct Occasion {
  int every = 1;
  std::string line;
};

// Its choices all come from the one seeded _random, so a draw that is added, dropped or moved
// changes everything after it for the same seed.
class Monkey {
 public:
  Monkey(Script& script, uint64_t seed, std::vector<Occasion> occasions)
      : _script(script), _random(seed), _occasions(std::move(occasions)) {}

  void Act() {
    struct Habit {
      int weight;
      void (Monkey::*act)();
    };
    // The weights add up to 100, the range of the pick below, so find_if always finds a habit.
    // Whoever changes one weight has to make up for it in another.
    static constexpr Habit kHabits[] = {{55, &Monkey::Tap},  {6, &Monkey::DoubleTap}, {8, &Monkey::TapAnywhere},
                                        {10, &Monkey::Drag}, {2, &Monkey::Hold},      {10, &Monkey::UseAnotherFinger},
                                        {6, &Monkey::Type},  {1, &Monkey::Escape},    {2, &Monkey::Wait}};
    int pick = _random.Below(100);
    // Takes the weights off one by one until the pick is negative: 58 is 3 after Tap and -3 after
    // DoubleTap, so it means DoubleTap.
    const auto isPicked = [&](const Habit& habit) { return (pick -= habit.weight) < 0; };
    (this->*std::ranges::find_if(kHabits, isPicked)->act)();
    Meanwhile();
  }

  void Follow() {
    _script.Pass(_random.Range(0, 0.4f));
    Meanwhile();
  }

  // Without this, fingers that UseAnotherFinger has put down would stay down for the rest of the
  // script.
  void LiftAllFingers() {
    for (int finger = 0; finger < kFingers; ++finger)
      if (_fingers[finger]) Touch(*_fingers[finger], TouchPhase::Ended, finger);
  }

  size_t ControlsUsed() const { return _uses.size(); }

 private:
  // There is a draw for each line, so one action may be followed by several of them, in the order
  // of the file.
  void Meanwhile() {
    for (const Occasion& occasion : _occasions)
      if (_random.Below(occasion.every) == 0) Try(occasion.line);
  }

  // With a timeout of 0, Await tests its condition once and throws if it doesn't hold yet. A
  // ScriptError is only logged here; other exceptions go on to the caller.
  void Try(const std::string& line) {
    const ScriptTimeout none(_script, 0);
    try {
      _script.Run(line);
    } catch (const ScriptError& error) {
      LogInfo("[Monkey] {}: {}", line, error.what());
    }
  }

  Vec2 Anywhere() { return Vec2(_random.Unit(), _random.Unit()) * Device::ScreenSize(); }

  // The key is made of names and not of pointers, so the count outlasts a window that is closed
  // and built anew. Controls with equal names under parents with equal names share one count.
  static std::string KeyOf(const Node& node) {
    return (node.Parent() ? node.Parent()->Name() : "") + "/" + node.Name();
  }

  // Of a few that are in reach, the one that was used least: so a window that has just opened is explored.
  Vec2 AnyControl() {
    constexpr size_t kChoice = 4;
    std::vector<Node*> controls = ActiveControls();
    std::vector<Spot> inReach;
    // Draws without repeats: a random control is swapped to the back, tested and dropped. It stops
    // at four in reach, so SpotOf need not be asked about the whole screen.
    while (!controls.empty() && inReach.size() < kChoice) {
      std::swap(controls[_random.Below(int(controls.size()))], controls.back());
      if (const auto spot = SpotOf(*controls.back())) inReach.push_back(*spot);
      controls.pop_back();
    }
    if (inReach.empty()) return Anywhere();
    const Spot spot = std::ranges::min(inReach, {}, [&](const Spot& one) { return Uses(*one.node); });
    // Counted when it is picked, before any touch; the far end of a drag counts as well.
    ++_uses[KeyOf(*spot.node)];
    return spot.at;
  }

  int Uses(const Node& node) const {
    const auto found = _uses.find(KeyOf(node));
    return found == _uses.end() ? 0 : found->second;
  }

  // Each touch gets a frame of its own. The finger's slot is kept up to date here, because
  // UseAnotherFinger and LiftAllFingers go by it.
  void Touch(Vec2 at, TouchPhase phase, int finger = 0) {
    const bool lifts = phase == TouchPhase::Ended || phase == TouchPhase::Cancelled;
    _fingers[finger] = lifts ? std::nullopt : std::optional(at);
    PostTouch(finger, at, phase);
    _script.Frame();
  }

  void TapAt(Vec2 at) {
    Touch(at, TouchPhase::Began);
    Touch(at, TouchPhase::Ended);
  }

  void Tap() { TapAt(AnyControl()); }
  void TapAnywhere() { TapAt(Anywhere()); }
  void Wait() { _script.Pass(_random.Range(0.1f, 1)); }
  void Escape() { _script.Run("key Escape"); }

  void DoubleTap() {
    // Picked once, so that both taps land on the same spot.
    const Vec2 at = AnyControl();
    TapAt(at);
    TapAt(at);
  }

  void Hold() {
    const Vec2 at = AnyControl();
    Touch(at, TouchPhase::Began);
    Wait();
    Touch(at, TouchPhase::Ended);
  }

  void Drag() {
    const Vec2 from = AnyControl();
    // Both ends are chosen before the finger goes down, from one and the same state of the screen.
    // One drag in four may end where there is no control.
    const Vec2 to = _random.Below(4) == 0 ? Anywhere() : AnyControl();
    Touch(from, TouchPhase::Began);
    for (const float share : {0.3f, 0.7f, 1.f}) Touch(glm::mix(from, to, share), TouchPhase::Moved);
    Touch(to, _random.Below(10) == 0 ? TouchPhase::Cancelled : TouchPhase::Ended);
  }

  // It stays down while the first finger goes on.
  void UseAnotherFinger() {
    // It starts at 1 because finger 0 belongs to the other habits. A finger that is up goes down;
    // one that is down moves one time in three, and otherwise lifts where it was last.
    const int finger = _random.Between(1, kFingers - 1);
    if (!_fingers[finger]) return Touch(_random.Below(2) == 0 ? Anywhere() : AnyControl(), TouchPhase::Began, finger);
    if (_random.Below(3) == 0) return Touch(Anywhere(), TouchPhase::Moved, finger);
    Touch(*_fingers[finger], TouchPhase::Ended, finger);
  }

  void Type() {
    for (Node* control : ActiveControls()) {
      // A field is looked for only while nothing has the focus. Each one in reach has an even
      // chance of being tapped, and the first tap ends the search.
      const auto spot = !ui::Focused() && control->Get<InputField>() ? SpotOf(*control) : std::nullopt;
      if (!spot || _random.Below(2) == 0) continue;
      TapAt(spot->at);
      break;
    }
    // No field may have been tapped, or the tap may not have brought the focus.
    if (!ui::Focused()) return;
    // One time in four the old text stays in the field.
    if (_random.Below(4) != 0) ui::Focused()->Set("");
    PostInput({.kind = InputEvent::Kind::Text, .text = std::string(kTexts[_random.Below(std::ssize(kTexts))])});
    _script.Frame();
    if (_random.Below(2) == 0) _script.Run("key Return");
  }

  Script& _script;
  Random _random;
  std::vector<Occasion> _occasions;
  std::array<std::optional<Vec2>, kFingers> _fingers;  // of those that are down
  std::map<std::string, int> _uses;
};

// The "every" lines put their commands here while Play includes the file; Play then hands them to
// its Monkey.
std::vector<Occasion> occasions;

void AddOccasion(Script&, ScriptWords words) {
  // At least 1, so that "every 0" means after each action.
  Occasion occasion{.every = std::max(ToInt(words[0].Number()), 1)};
  for (const ScriptWord& word : words.subspan(1)) occasion.line += word.Written() + " ";
  occasions.push_back(std::move(occasion));
}

template <void (Monkey::*act)()>
void Play(Script& script, ScriptWords words) {
  // This has to come before the Monkey is made, because running the file is what fills
  // `occasions`. Other commands in the file run here too, once. The exchange below leaves the list
  // empty for the next run.
  script.Include(words[2].text);
  Monkey monkey(script, ToInt(words[0].Number()), std::exchange(occasions, {}));
  // Random taps and keys may make the client quit; with this on, RunFrame doesn't take that for
  // the end of the script.
  script.ignoresQuit = true;
  const int actions = ToInt(words[1].Number());
  for (int done = 1; done <= actions; ++done) {
    (monkey.*act)();
    if (done % kTold == 0) LogInfo("[Script] The monkey has acted {} times", done);
  }
  // This comes before ignoresQuit is reset, since each lift runs a frame.
  monkey.LiftAllFingers();
  script.ignoresQuit = false;
  LogInfo("[Script] The monkey has used {} different controls", monkey.ControlsUsed());
}

const ScriptCommand kCommands[] = {
    {"monkey", "SEED ACTIONS FILE", Play<&Monkey::Act>},
    {"at-random", "SEED ACTIONS FILE", Play<&Monkey::Follow>},
    {"every", "ACTIONS COMMAND...", AddOccasion},
};

}  // namespace
}  // namespace engine
