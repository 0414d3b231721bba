/*
 * Builds the flat HUD as a node tree: a state bar and a command bar for each nation, an inventory,
 * a skill window and, on a canvas of its own, a chat. Small helpers add one element each and
 * mostly tag it with an id and a type, by which the screens find it. For a canvas that already
 * exists, Polish corrects looks and places and the Ensure functions add the missing windows. Both
 * ways read the same bar table, so their bars agree.
 */
#include "ui/mobile/mobile_game_play_factory.h"

#include "ui/core/kit/find_element.h"
#include "ui/core/kit/text_look.h"
#include "ui/core/ui_groups.h"
#include "ui/core/uif/ui_element.h"
#include "ui/mobile/export_art.h"

using ExportArt::Inside;

namespace {

constexpr Color kInk{0.07f, 0.06f, 0.045f, 0.55f}, kGold{0.776f, 0.631f, 0.353f}, kCream{0.949f, 0.902f, 0.788f};
constexpr Color kPale{0.92f, 0.92f, 0.92f, 0.9f};
constexpr Color kButtonFace{0.09f, 0.08f, 0.07f}, kDarkFace{0, 0, 0, 0.9f}, kWindowFill{0, 0, 0, 0.78f};
constexpr Vec2 kLowerLeft{0, 0}, kLowerRight{1, 0}, kUpperRight{1, 1}, kTop{0.5f, 1};
// BuildState and PolishPanel share this, so a built and an authored panel get the same position
// and size.
constexpr Place kStatePanel = At(12, 10, 400, 118);
constexpr FindOptions kExactId{.fold = Case::Exact};

// One gauge of the state panel: a caption, a coloured fill and a number. Build and Polish take ids
// and places from here, so a changed value reaches both.
struct Bar {
  std::string_view caption;
  std::string_view barId;
  std::string_view textId;
  Color color;
  float y;  // from the top

  std::string CaptionId() const { return fmt::format("Cap_{}", caption); }
  // The track is 210 by 14 at x 46, so this fill leaves 1 free at either side and 2 above and
  // below. For HP, with y 26, it spans 28 to 38.
  Place FillPlace() const { return At(47, y + 2, 208, 10); }
  Place TextPlace() const { return At(262, y, 120, 16); }
};

constexpr Bar kBars[] = {
    {"HP", "Progress_HP", "Text_HP", {0.86f, 0.18f, 0.16f}, 26},
    {"MP", "Progress_MSP", "Text_MSP", {0.22f, 0.48f, 0.9f}, 48},
    {"EXP", "Progress_ExpP", "Text_ExpP", {0.9f, 0.74f, 0.26f}, 70},
};

// ---- Elements

constexpr Look Cream(float size, Align align = Align::Left) { return look::Bold(size, kCream, align); }
constexpr Look Pale(float size, Align align = Align::Left) { return look::Bold(size, kPale, align); }

void Tag(Node& element, std::string_view id, std::string_view type) { element.Add<QelUiElement>().Set(id, type); }

Panel AddDecoration(const Panel& parent, std::string_view name, const Place& place, const Look& look) {
  const Panel box = parent.AddBox(name, place, look);
  box.node().Get<Image>()->hit = false;
  return box;
}

Panel AddFrame(const Panel& parent, std::string_view name, const Place& place) {
  return AddDecoration(parent, name, place, look::Framed(kInk));
}

Panel AddGroup(Node& parent, std::string_view id) {
  const Panel group = Inside(parent).AddGroup(id, Stretched());
  Tag(group.node(), id, "group");
  return group;
}

// Unlike AddCaption, this tags the label with its id, so that a screen can find the text and
// change it.
Text& AddLine(const Panel& parent, std::string_view id, const Place& place, std::string_view text, const Look& look) {
  Text& line = parent.AddLabel(id, place, text, look);
  Tag(line.node(), id, "text");
  return line;
}

void AddCaption(const Panel& parent, std::string_view text, const Place& place) {
  parent.AddLabel(fmt::format("Cap_{}", text), place, text, Pale(12));
}

// The id is both the node's name and its tag, while the text sits in a child named Label. Callers
// use the returned panel to add more children or to hide the button.
Panel AddButton(const Panel& parent, std::string_view id, const Place& place, std::string_view label,
                Color face = kButtonFace, Color text = kCream) {
  const Panel button = parent.AddBox(id, place, look::Framed(face));
  ButtonLook& tints = button.node().Add<Button>().look;
  tints.highlighted = {1, 0.92f, 0.7f};
  tints.pressed = {0.75f, 0.62f, 0.35f};
  tints.fade = 0.05f;
  Tag(button.node(), id, "button");
  button.AddLabel("Label", Stretched(2, 2, 2, 2), label, look::Bold(12, text));
  return button;
}

Node& AddSkillButton(const Panel& parent, std::string_view id, const Place& place, std::string_view label) {
  return AddButton(parent, id, place, label, kDarkFace, kPale.WithAlpha(0.95f)).node();
}

// The node's name and its tag differ here: for id 5 the node is slot_5 but the tag says 5.
void AddSlot(const Panel& parent, std::string_view id, float x, float y, float size) {
  Tag(parent.AddBox(fmt::format("slot_{}", id), At(x, y, size, size), look::kSlot).node(), id, "area");
}

// ---- The two bars

void AddBarCaption(const Panel& panel, const Bar& bar) {
  AddLine(panel, bar.CaptionId(), At(8, bar.y, 36, 16), bar.caption, look::Bold(12, bar.color, Align::Left));
}

// Filled from the left, so that the bar's length can follow a value without resizing the rect.
// Used for built and authored fills alike.
void TintBar(Image& fill, const Bar& bar) {
  fill.color = bar.color;
  fill.kind = Image::Kind::Filled;
  fill.fillFrom = Image::FillFrom::Left;
}

void AddBar(const Panel& panel, const Bar& bar) {
  AddBarCaption(panel, bar);
  AddDecoration(panel, fmt::format("Track_{}", bar.caption), At(46, bar.y, 210, 14), {.color = {0, 0, 0, 0.45f}});
  Node& fill = AddDecoration(panel, bar.barId, bar.FillPlace(), {}).node();
  TintBar(*fill.Get<Image>(), bar);
  Tag(fill, bar.barId, "progress");
  AddLine(panel, bar.textId, bar.TextPlace(), "", Cream(12));
}

// Called with each nation's id, which gives two equal panels in one spot; a caller picks one with
// SetGroupActive. The texts are placeholders until a screen binds them.
void BuildState(Node& parent, std::string_view groupId) {
  const Panel panel = AddFrame(AddGroup(parent, groupId), "StatePanel", kStatePanel);
  AddLine(panel, "Text_Version", At(10, 4, 78, 18), "Ver", Cream(12));
  AddLine(panel, "string_fps", At(90, 4, 48, 18), "60", Cream(12));
  AddLine(panel, "SystemTime", At(140, 4, 78, 18), "00:00:00", Cream(12));
  AddLine(panel, "Text_Position", Pinned(kUpperRight, {-8, -4}, 130, 18), "0, 0", Cream(12, Align::Right));
  for (const Bar& bar : kBars) AddBar(panel, bar);
  AddButton(panel, "btn_power", Pinned(kUpperRight, {-70, -96}, 56, 20), "ZUR");
  AddButton(panel, "btn_quest", Pinned(kUpperRight, {-8, -96}, 56, 20), "Quest");
  AddLine(panel, "PreviewTag", Pinned(kUpperRight, {-132, -97}, 70, 18), "PREVIEW",
          look::Bold(10, kGold, Align::Right));
}

void BuildCmd(Node& parent, std::string_view groupId) {
  // Ids and labels don't always agree: btn_control reads Trade, btn_option reads Command and
  // btn_disband reads Option. Binding goes by the id, so take care to change the two together.
  constexpr std::pair<std::string_view, std::string_view> kButtons[] = {
      {"btn_inventory", "Inventory"}, {"btn_character", "Character"},
      {"btn_skill", "Skill"},         {"btn_control", "Trade"},
      {"btn_invite", "Invite"},       {"btn_option", "Command"},
      {"btn_disband", "Option"},      {"btn_map", "Map"},
      {"btn_exit", "Exit"},
  };
  constexpr float kPitch = 92;
  const Panel panel = AddFrame(AddGroup(parent, groupId), "CmdPanel", Pinned({0.5f, 0}, {0, 18}, 860, 64));
  // Centres the row: nine buttons have eight steps of 92, so x runs from -368 to 368. With 86 per
  // button that takes 822 of the panel's 860.
  float x = -kPitch * (std::size(kButtons) - 1) / 2;
  for (const auto& [id, label] : kButtons) {
    AddButton(panel, id, Centred(86, 44, {x, 0}), label);
    x += kPitch;
  }
}

// ---- The inventory

void AddCostumes(const Panel& inventory) {
  constexpr std::pair<std::string_view, std::string_view> kCostumes[] = {
      {"Cosp_Wings", "Wings"},   {"Cosp_Helmet", "Helmet"},     {"Cosp_Gloves", "Gloves"}, {"Cosp_Gloves2", "Gloves 2"},
      {"Cosp_Breast", "Breast"}, {"Cosp_Fairy", "Fairy"},       {"Cosp_Tattoo", "Tattoo"}, {"Cosp_Bag1", "Bag"},
      {"Cosp_Bag2", "Bag 2"},    {"Cosp_Talisman", "Talisman"}, {"Cosp_Extra", "Extra"},
  };
  // A width of 220 at x -228 puts the panel outside the window's left edge with a gap of 8.
  const Panel panel = inventory.AddBox("CosplayPanel", At(-228, 46, 220, 648), look::Framed({0, 0, 0, 0.82f}));
  float y = 8;
  for (const auto& [id, label] : kCostumes) {
    AddCaption(panel, label, At(8, y, 96, 32));
    Tag(panel.AddBox(id, At(112, y, 32, 32), look::kSlot).node(), id, "cosp");
    y += 38;
  }
  panel.node().SetActive(false);
}

// The inventory's screen takes the slots in the order of the tree: the bag's first, then the equipment's.
void AddItemSlots(const Panel& panel) {
  constexpr int kBag = 28, kWorn = 14;
  constexpr float kPitch = 70, kSize = 66;
  // Integer division gives the row before the conversion to float. Slot 27 has column 6 and row 3,
  // so it lies at 437, 628 and ends at 503, 694, inside the 520 by 708 window.
  for (int i = 0; i < kBag; ++i)
    AddSlot(panel, std::to_string(i), 17 + float(i % 7) * kPitch, 418 + float(i / 7) * kPitch, kSize);
  // The ids run on from the bag's, from 28 to 41. The last one has column 1 and row 3.
  for (int i = 0; i < kWorn; ++i)
    AddSlot(panel, std::to_string(kBag + i), 232 + float(i % 4) * kPitch, 46 + float(i / 4) * kPitch, kSize);
}

void BuildInventory(Node& parent) {
  constexpr Place kPlace = Pinned(kUpperRight, {-12, -12}, 520, 708);
  const Panel panel = Inside(parent).AddBox("InventoryPanel", kPlace, look::Framed(kWindowFill));
  Tag(panel.node(), QelUiGroups::MobileInventory, "group");
  AddLine(panel, "Title", Pinned(kTop, {0, -6}, 370, 26), "Inventory", Cream(16, Align::Center));
  AddButton(panel, "btn_cosp", Pinned(kUpperRight, {-78, -6}, 70, 24), "Cosplay", kDarkFace);
  AddButton(panel, "btn_close", Pinned(kUpperRight, {-12, -6}, 28, 24), "X", kDarkFace);
  AddDecoration(panel, "CharacterView", At(12, 46, 212, 344), look::kList);
  AddItemSlots(panel);
  AddCaption(panel, "Weight", At(12, 392, 58, 20));
  AddLine(panel, "text_weight", At(70, 392, 90, 20), "0/0", Cream(12));
  AddCaption(panel, "Gold", At(168, 392, 42, 20));
  AddLine(panel, "text_gold", At(210, 392, 90, 20), "0", Cream(12));
  // This slot has the type area too, so it comes after the item slots, whose order in the tree
  // counts.
  AddSlot(panel, "area_samma", 480, 390, 22);
  AddCostumes(panel);
}

// ---- The skills

void AddSkillPoints(const Panel& panel) {
  constexpr std::string_view kRows[] = {"1", "2", "3", "4", "T1", "T2", "T3", "M"};
  AddCaption(panel, "Points", At(14, 48, 70, 22));
  AddLine(panel, "string_skillpoint", At(88, 48, 70, 22), "0", Pale(14));
  // The ids follow the index, not the caption. For k 5 the caption is T2, the ids are string_5 and
  // btn_5, and the place is column 1, row 1, at 132, 108.
  for (size_t k = 0; k < std::size(kRows); ++k) {
    const float x = 14 + float(k % 4) * 118;
    const float y = 78 + float(k / 4) * 30;
    AddCaption(panel, kRows[k], At(x, y, 28, 24));
    AddLine(panel, fmt::format("string_{}", k), At(x + 28, y, 36, 24), "0", Pale(13));
    AddSkillButton(panel, fmt::format("btn_{}", k), At(x + 66, y, 28, 24), "+");
  }
}

// Every class has its own tabs, of which the screen shows the player's.
void AddSkillTabs(const Panel& panel) {
  constexpr std::string_view kJobs[] = {"btn_hunter", "btn_berserker", "btn_sorcerer", "btn_shaman",
                                        "btn_ranger", "btn_blade",     "btn_mage",     "btn_cleric"};
  constexpr int kLastTree = 3, kMaster = 4;
  const auto place = [](int tab) { return At(14 + float(tab) * 94, 148, 88, 32); };
  AddSkillButton(panel, "btn_public", place(0), "Public");
  for (std::string_view job : kJobs) {
    // Four buttons share three tabs: j 0, 1, 2 and 3 go to tabs 1, 2, 3 and 3. The last two lie on
    // the same spot, so showing both would cover one.
    for (int j = 0; j <= kLastTree; ++j) {
      const int tab = std::min(j + 1, kLastTree);
      AddSkillButton(panel, fmt::format("{}{}", job, j), place(tab), std::to_string(tab)).SetActive(false);
    }
  }
  AddSkillButton(panel, "btn_master", place(kMaster), "Master").SetActive(false);
  // These captions stay while the class buttons are hidden, so tabs 1 to 4 keep a mark. Public
  // needs none, as its button starts visible.
  for (int tab = 1; tab <= kMaster; ++tab)
    AddCaption(panel, tab == kMaster ? "Master" : std::to_string(tab), place(tab));
}

void AddSkillRows(const Panel& panel) {
  constexpr int kRows = 6;
  // Two columns of three rows. For k 5 the slot is at 254, 336 and its text runs from 314 to 474,
  // within the panel's 500. The ids 0 to 5 also occur in the inventory, so an id alone doesn't
  // single out a slot on the whole canvas.
  for (int k = 0; k < kRows; ++k) {
    const float x = 14 + float(k % 2) * 240;
    const float y = 196 + float(k / 2) * 70;
    AddSlot(panel, std::to_string(k), x, y, 52);
    AddLine(panel, fmt::format("string_list_{}", k), At(x + 60, y, 160, 52), "", Pale(13));
  }
}

void AddSkillDetails(const Panel& panel) {
  constexpr int kItemLines = 3;
  AddLine(panel, "string_info", At(14, 420, 472, 130), "", Pale(13, Align::UpperLeft)).wrap = true;
  AddCaption(panel, "MP", At(14, 558, 36, 22));
  AddLine(panel, "string_skill_mp", At(54, 558, 70, 22), "", Pale(13));
  AddCaption(panel, "Need", At(144, 558, 48, 22));
  AddLine(panel, "string_skill_point", At(194, 558, 50, 22), "", Pale(13));
  for (int i = 0; i < kItemLines; ++i) {
    const Place place = At(14 + float(i) * 156, 584, 150, 18);
    AddLine(panel, fmt::format("string_skill_item{}", i), place, "", Pale(12)).node().SetActive(false);
  }
}

void BuildSkill(Node& parent) {
  // The state panel ends at 10 + 118 = 128, so y 136 leaves a gap of 8 below it.
  const Panel panel = Inside(parent).AddBox("SkillPanel", At(12, 136, 500, 700), look::Framed(kWindowFill));
  Tag(panel.node(), QelUiGroups::MobileSkill, "group");
  AddLine(panel, "Title", Pinned(kTop, {0, -8}, 220, 28), "Skills", Pale(18, Align::Center));
  AddSkillButton(panel, "btn_close", At(454, 8, 32, 28), "X");
  AddSkillPoints(panel);
  AddSkillTabs(panel);
  AddSkillRows(panel);
  AddSkillDetails(panel);
  AddSkillButton(panel, "btn_left", At(180, 620, 40, 28), "<");
  AddLine(panel, "string_page", At(228, 620, 36, 28), "1", Pale(14, Align::Center));
  AddSkillButton(panel, "btn_right", At(272, 620, 40, 28), ">");
}

// ---- The chat

void AddChatList(const Panel& chat) {
  const Panel view = chat.AddGroup("ChatFull", Stretched(0, 4, 0, 52)).AddGroup("Scroll View", Stretched());
  const Panel viewport = view.AddGroup("Viewport", Stretched());
  viewport.node().Add<ClipRect>();
  // Anchored to the viewport's upper edge with its pivot on top, so the list grows downwards. The
  // Stack sizes and places the lines, the Fitter sets the height from them, and the ScrollView
  // moves the result behind the viewport's clip.
  Node& content = viewport.AddGroup("Content", {.min = {0, 1}, .max = {1, 1}, .pivot = kTop}).node();
  auto& lines = content.Add<Stack>();
  lines.spacing = 1;
  lines.controlWidth = lines.controlHeight = lines.expandWidth = true;
  content.Add<Fitter>().height = true;
  view.node().Add<ScrollView>().content = *content.rect;
}

void AddChatInput(const Panel& chat) {
  // The anchors span the chat's width, so the size of -16 means 16 less than that, 8 at each side.
  constexpr Place kPlace{.min = kLowerLeft, .max = kLowerRight, .pivot = {0.5f, 0}, .pos = {0, 6}, .size = {-16, 22}};
  const Panel field = chat.AddBox("InputField", kPlace, look::kField);
  Text& text = field.AddLabel("Text", Stretched(6, 2, 6, 2), "", {.text = kCream, .size = 13, .align = Align::Left});
  field.node().Add<InputField>().text = text;
}

void AddChatTabs(const Panel& chat) {
  constexpr std::pair<std::string_view, std::string_view> kTabs[] = {
      {"all", "All"}, {"pt", "Party"}, {"clan", "Clan"}, {"shout", "Shout"}};
  Vec2 pos{8, 34};
  for (const auto& [id, label] : kTabs) {
    const Panel tab = AddButton(chat, id, Pinned(kLowerLeft, pos, 64, 20), label);
    Node& mark = AddDecoration(tab, "Active", Stretched(), {.color = {0.78f, 0.63f, 0.35f, 0.35f}}).node();
    // Moved ahead of the label, so that the tint lies beneath the text.
    mark.SetIndex(0);
    mark.SetActive(id == "all");
    pos.x += 70;
  }
}

// ---- An authored canvas

void PolishPanel(Image& image) {
  Node& element = image.node();
  if (element.Named("Track")) element.SetActive(false);
  if (element.Named("StatePanel") || element.Named("CmdPanel")) image.color = kInk;
  if (element.Named("StatePanel")) element.rect->SetSize(kStatePanel.size).SetPos(kStatePanel.pos);
}

// Just the position and size are handed over, not the anchors or pivot. The element lands on the
// intended spot if it is already anchored as the place describes.
void MoveNamed(Node& canvas, std::string_view id, const Place& place) {
  for (const auto& element : FindElements(canvas, id, kExactId))
    if (element->rect) element->rect->SetPos(place.pos).SetSize(place.size);
}

void EnsureCaption(Node& canvas, const Bar& bar) {
  const auto captions = FindElements(canvas, bar.CaptionId(), kExactId);
  for (const auto& caption : captions) {
    const auto text = caption->Get<Text>();
    if (!text) continue;
    text->Set(bar.caption);
    text->color = bar.color;
  }
  // One caption found is enough to stop here. When there is none, each StatePanel gets one, which
  // covers both nations' groups.
  if (!captions.empty()) return;
  canvas.Each<Image>([&](Image& panel) {
    if (panel.node().Named("StatePanel")) AddBarCaption(Inside(panel), bar);
  });
}

}  // namespace

Node& QelMobileGamePlayFactory::Build() {
  Node& canvas = Node::Create(CanvasName);
  canvas.Add<UiRect>().Stretch();
  MakeLayer(canvas, {.order = 210, .match = 0.5f});
  for (std::string_view id : {QelUiGroups::StateBar.Ka, QelUiGroups::StateBar.El}) BuildState(canvas, id);
  for (std::string_view id : {QelUiGroups::Cmd.Ka, QelUiGroups::Cmd.El}) BuildCmd(canvas, id);
  EnsureInventories(canvas);
  EnsureSkills(canvas);
  return canvas;
}

Node& QelMobileGamePlayFactory::BuildFlatChat(Node& host) {
  constexpr Look kLog{.text = {0.95f, 0.84f, 0.35f}, .size = 13, .align = Align::LowerLeft};
  Node& canvas = AddLayer(host, "ChatNew", {.order = -20, .match = 0.5f});
  const Panel panel = AddFrame(Inside(canvas), "ChatNewPanel", Pinned(kLowerLeft, {12, 12}, 460, 190));
  // List, input and tabs hang under this clear panel, so hiding it hides them together, while
  // Logs, Show and LastNotice beside it stay.
  const Panel chat = AddDecoration(panel, "ChatPanel", Stretched(6, 6, 6, 6), {.color = kClear});
  panel.AddGroup("Logs", At(8, 8, 444, 122)).AddParagraph("Text (Legacy)", Stretched(8, 0, 8, 0), "", kLog).rich = true;
  AddChatList(chat);
  AddChatInput(chat);
  AddChatTabs(chat);
  AddButton(chat, "Hide", Pinned(kLowerRight, {-8, 34}, 52, 20), "Hide");
  AddButton(chat, "ShowPM", Pinned(kLowerLeft, {292, 34}, 64, 20), "PM: 0", kButtonFace, kGold);
  AddButton(panel, "Show", Pinned(kLowerLeft, {8, 8}, 64, 22), "Chat").node().SetActive(false);
  const Panel notice = panel.AddGroup("LastNotice", Stretched());
  notice.AddLabel("Text (Legacy)", Stretched(), "", {.text = kCream, .size = 12, .align = Align::UpperLeft});
  notice.node().SetActive(false);
  return panel.node();
}

void QelMobileGamePlayFactory::Polish(Node& canvas) {
  canvas.Each<Image>(PolishPanel);
  for (const Bar& bar : kBars) {
    for (const auto& element : FindElements(canvas, bar.barId, kExactId))
      if (const auto fill = element->Get<Image>()) TintBar(*fill, bar);
    MoveNamed(canvas, bar.barId, bar.FillPlace());
    EnsureCaption(canvas, bar);
    MoveNamed(canvas, bar.textId, bar.TextPlace());
  }
}

void QelMobileGamePlayFactory::EnsureInventories(Node& canvas) {
  // The search is repeated until nothing is left, since an id may occur more than once. It relies
  // on Destroy taking the group out of the tree at once; otherwise the same group would be found
  // again. With self off, the canvas itself is not a match.
  for (std::string_view id : {QelUiGroups::Inventory.Ka, QelUiGroups::Inventory.El})
    while (const auto group = FindElement(canvas, id, {.fold = Case::Exact, .self = false})) Destroy(*group);
  if (!FindElement(canvas, QelUiGroups::MobileInventory, kExactId)) BuildInventory(canvas);
}

void QelMobileGamePlayFactory::EnsureSkills(Node& canvas) {
  if (!FindElement(canvas, QelUiGroups::MobileSkill, kExactId)) BuildSkill(canvas);
}

void QelMobileGamePlayFactory::SetGroupActive(Node& canvas, std::string_view id, bool active) {
  if (const auto group = FindElement(canvas, id, kExactId)) group->SetActive(active);
}
