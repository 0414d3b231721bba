/*
 * Builds objects from template and scene files and checks what they hold, in which order their
 * callbacks run and which complaints are logged. Each case puts its files in place through
 * Application, which also gathers the log. Shelf has a field of nearly every sort that a file can
 * fill and writes its callbacks to the shared list `heard`, which Heard empties on reading. Scene
 * changes are only asked for at first and take effect in SceneStore's ApplyChanges, so the cases
 * check before and after that call.
 */
#include "engine/assets/template.h"

#include <doctest/doctest.h>

#include "engine/assets/data_asset.h"
#include "engine/base/log.h"
#include "engine/scene/scene_store.h"
#include "engine/ui/rect.h"
#include "support/pack_maker.h"

using namespace engine;

namespace {

std::vector<std::string> heard;

// Covers plain values, references to nodes and components, an asset, a list of records with
// references inside, and calls stored by name.
struct Shelf : Component {
  using Needs = UiRect;
  struct Ware {
    std::string name;
    Ref<Node> place;
    static void Fields(FieldList& f) { f("name", &Ware::name)("place", &Ware::place); }
  };
  int limit = 3;
  Ref<Node> sign;
  Ref<Shelf> next;
  std::shared_ptr<TextAsset> note;
  std::vector<Ware> wares;
  std::vector<StoredCall> onOpen;
  // Not named in Fields, so no file can set it and a copy starts without it.
  std::function<void()> listener;

  // Notes what `sign` points to at this moment, which shows whether references were filled in
  // before the callback.
  void Created() { heard.push_back(fmt::format("{} sees {}", node().Name(), sign ? sign->Name() : "none")); }
  void Open(const std::string& who) { heard.push_back("opened by " + who); }
  static void Fields(FieldList& f) {
    f("limit", &Shelf::limit)("sign", &Shelf::sign)("next", &Shelf::next)("note", &Shelf::note)("wares", &Shelf::wares);
    // Call gives the method the name by which stored calls in a file reach it.
    f("onOpen", &Shelf::onOpen).Call<&Shelf::Open>("Open");
  }
};

struct Prices : DataAsset<Prices> {
  std::vector<int> coins;
  static void Fields(FieldList& f) { f("coins", &Prices::coins); }
};

// Leaves the list empty, so the next check sees just what came after this one.
std::vector<std::string> Heard() { return std::exchange(heard, {}); }

// Makes `files` the application package and gives back every line that is logged while it lives.
struct Application {
  // Declared before the listener, which writes into it: members go in reverse order, so the
  // listener is gone before the lines are.
  std::vector<std::string> lines;
  LogListener listener{[this](LogLevel, std::string_view line) { lines.emplace_back(line); }};
  explicit Application(const std::vector<std::pair<std::string, std::string>>& files) {
    Register<Shelf>();
    SetBuiltIn(OpenPack(files));
  }
  // Takes the package away again, so that the next case doesn't find its files.
  ~Application() { SetBuiltIn(nullptr); }
  std::vector<std::string> Lines() { return std::exchange(lines, {}); }
};

}  // namespace

TEST_CASE("a template's objects and references are all there before the first created callback") {
  // In "/Shop/#1/Lamp" the #1 is a child by its place, counted from 0: Row is 0 and Board is 1.
  // Lamp comes from the Sign template, so the path works only once that template has been put in.
  Application app({{"note.txt", "fresh"},
                   {"Sign.prefab", R"({"name":"Sign","layer":5,"children":[{"name":"Lamp"}]})"},
                   {"Shop.prefab", R"({"name":"Shop","rect":{"size":[760,520]},"components":[
      {"type":"Shelf","sign":"/Shop/#1/Lamp","next":"/Shop/Row","note":"note","limit":7,"wares":[{"name":"Wings","place":"/Shop/Row"}],
       "onOpen":[{"at":"/Shop/Row","call":"SetActive","arg":true},{"at":"/Shop","call":"Open","arg":"Ada"}]}],
      "children":[{"name":"Row","active":false,"components":[{"type":"Shelf","enabled":false}]},
                  {"template":"Sign","name":"Board","pos":[1,2,3]}]})"}});
  auto shop = BuiltIn().Find<Template>("shop");
  REQUIRE(shop);
  CHECK(app.Lines().empty());
  CHECK_FALSE(First<Shelf>());  // a template is found by no search
  Node& made = shop->Make();
  // Row is inactive, so its Shelf has not had its callback yet.
  CHECK(Heard() == std::vector<std::string>{"Shop sees Lamp"});
  CHECK(made.rect->Size() == Vec2(760, 520));
  // The layer comes from Sign.prefab, the position below from the entry in Shop.prefab that uses
  // it.
  CHECK(made.Child("Board")->layer == 5);
  CHECK(made.Child("Board")->Pos() == Vec3(1, 2, 3));

  // A copy of the live objects has references of its own; what points outside stays, what listens at run time stays
  // behind.
  Node& outside = Node::Create("outside");
  made.Get<Shelf>()->sign = outside;
  made.Get<Shelf>()->listener = [] {};
  Node& copy = Copy(made, &outside, CopyAs::Inactive);
  // An inactive copy holds its callbacks back until it is switched on.
  CHECK(Heard().empty());
  copy.SetActive(true);
  CHECK(Heard() == std::vector<std::string>{"Shop sees outside"});
  auto shelf = copy.Get<Shelf>();
  // References within the copied tree now lead to the copy's own Row, not to the one in `made`.
  CHECK(shelf->next == copy.Child("Row")->Get<Shelf>());
  CHECK(shelf->wares.at(0).place == copy.Child("Row"));
  CHECK(shelf->note->text == "fresh");
  CHECK(shelf->limit == 7);
  CHECK_FALSE(shelf->listener);
  for (auto& call : shelf->onOpen) call.Run();
  // The first stored call activates Row, whose Shelf then gets its callback although it is
  // disabled; the second calls Open with "Ada".
  CHECK(Heard() == std::vector<std::string>{"Row sees none", "opened by Ada"});
  CHECK_FALSE(shelf->next->IsEnabled());
  Destroy(made);
  Destroy(outside);
}

TEST_CASE("what a file names in vain is left out, with one line for each name") {
  // Mixes good entries with bad ones: an unknown field, a component kind used twice that doesn't
  // exist, a template that contains itself, and references that lead nowhere. The component
  // without a type and the child 7 are dropped without a line.
  Application app({{"a.prefab", R"({"name":"A","colour":1,"components":[{"type":"Gone"},{"type":"Gone"},{"limit":1},
      {"type":"Shelf","limit":9,"price":1,"sign":"/A/none","note":"lost","next":"/A/#0"}],"children":[{"template":"a"},{"layout":"x"},7]})"},
                   {"b.prefab", "{\"name\":"},
                   {"c.prefab", "[]"},
                   {"p.asset", R"({"type":"Prices","coins":[1,2]})"}});
  auto a = BuiltIn().Find<Template>("a");
  // The bad fields beside it don't cost the Shelf its good ones.
  CHECK(a->Source().Get<Shelf>()->limit == 9);
  CHECK(a->Source().Children().empty());
  // The order shows the steps: the tree with its children first, then the fields of the
  // components, then the references, which need the finished tree.
  CHECK(app.Lines() == std::vector<std::string>{
                           "[Scene] a.prefab: no field \"colour\"", "[Scene] a.prefab: there is no component \"Gone\"",
                           "[Scene] a.prefab: there is no \"a\"", "[Scene] a.prefab: there is no \"x\"",
                           "[Scene] a.prefab: no field \"price\"", "[Scene] a.prefab: nothing fits at \"/A/none\"",
                           "[Scene] a.prefab: there is no \"lost\"", "[Scene] a.prefab: nothing fits at \"/A/#0\""});
  CHECK_FALSE(BuiltIn().Find<Template>("b"));
  CHECK_FALSE(BuiltIn().Find<Template>("c"));
  // One line for the text that breaks off and one for the list where an object is needed.
  CHECK(app.Lines().size() == 2);
  CHECK(BuiltIn().Find<Prices>("p")->coins == std::vector{1, 2});
}

TEST_CASE("templates within templates can't ask for objects without end") {
  std::vector<std::pair<std::string, std::string>> files = {{"wide0.prefab", "{}"}, {"long0.prefab", "{}"}};
  // Every "wide" file holds the one before it twelve times: wide4 comes to 1 + 12 + 144 + 1,728 +
  // 20,736 = 22,621 objects and is accepted, wide5 to 271,453 and is refused. Every "long" file
  // holds the one before it once, so only the depth grows.
  for (int n = 1; n <= 600; ++n) {
    const std::string wide = fmt::format(R"({{"template":"wide{}"}})", n - 1);
    if (n <= 5)
      files.emplace_back(fmt::format("wide{}.prefab", n),
                         fmt::format(R"({{"children":[{}]}})", fmt::join(std::vector(12, wide), ",")));
    files.emplace_back(fmt::format("long{}.prefab", n),
                       fmt::format(R"({{"children":[{{"template":"long{}"}}]}})", n - 1));
  }
  Application app(files);
  const auto said = [&](std::string_view why) {
    // Lines() empties the log, so each question covers just what was logged since the last one.
    return std::ranges::any_of(app.Lines(), [&](const std::string& line) { return line.ends_with(why); });
  };
  CHECK(BuiltIn().Find<Template>("wide4"));
  CHECK_FALSE(BuiltIn().Find<Template>("wide5"));
  CHECK(said("its templates hold too many objects"));
  // Asked for first, so that each file has to open the next one inside it.
  CHECK(BuiltIn().Find<Template>("long600"));  // as far as it goes
  CHECK(said("it lies within too many other files"));
  // From the shortest up, a template can build on one asked for before, so the depth of the
  // objects is what reaches its limit.
  for (int n = 1; n <= 501; ++n) BuiltIn().Find<Template>(fmt::format("long{}", n));
  CHECK(said("its objects lie too deep"));
}

TEST_CASE("scenes come and go at the start of a frame; kept objects stay") {
  Application app(
      {{"Login.scene", R"({"roots":[{"name":"One","components":[{"type":"Shelf","sign":"/Two"}]},{"name":"Two"}]})"},
       {"Zones/harbor.scene", R"({"roots":[{"name":"Pier"}]})"},
       {"Broken.scene", R"({"roots":[{"name":"x"})"}});
  auto& store = SceneStore::Get();
  std::string loaded;
  // Notes each loaded scene with 1 or 0 for whether "One" was active at that moment.
  auto token =
      Scenes::Loaded.Listen([&](Scene scene) { loaded += scene.Name() + (Node::FindActive("One") ? "1 " : "0 "); });
  Ref<Node> kept = Node::Create("kept");
  Scenes::Keep(*kept);

  Scenes::Load("login");
  // Load has only been asked for; nothing is built before ApplyChanges.
  CHECK(Heard().empty());
  store.ApplyChanges();
  CHECK(Heard() == std::vector<std::string>{"One sees Two"});
  Ref<Node> made = Node::Create("made");
  CHECK(made->GetScene() == Scenes::Active());
  auto beside = Scenes::LoadBeside("Zones/Harbor");
  CHECK_FALSE(beside.Done());
  store.ApplyChanges();
  CHECK(beside.Done());
  Scene harbor = Scenes::Find("zones/harbor.scene");
  CHECK(harbor.Path() == "Zones/harbor.scene");
  Scenes::Move(*made, harbor);
  // Pier and the node just moved there.
  CHECK(harbor.Roots().size() == 2);
  Scenes::Unload(harbor);
  store.ApplyChanges();
  // The node went with the scene it was moved to, and the reference reads as empty.
  CHECK_FALSE(made);
  CHECK(Scenes::All().size() == 1);

  Scenes::Load("Broken");
  store.ApplyChanges();
  CHECK(Scenes::Active().Name() == "Login");  // a broken file changes nothing
  Scenes::Load("harbor");
  store.ApplyChanges();
  // Harbor came first beside Login, where "One" was still there, and then in its place.
  CHECK(loaded == "Login1 harbor1 harbor0 ");
  CHECK(kept);
  CHECK_FALSE(Scenes::CanLoad("nowhere"));
  // An unknown name is only logged here, while LoadBeside throws.
  Scenes::Load("nowhere");
  CHECK_THROWS(Scenes::LoadBeside("nowhere"));
  CHECK(app.Lines().size() == 2);
  Scenes::Unload(Scenes::Active());
  store.ApplyChanges();
  // Unloading scenes doesn't reach a kept object, so it has to be destroyed by hand.
  Destroy(*kept);
}
