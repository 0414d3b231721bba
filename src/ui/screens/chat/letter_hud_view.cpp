// The letter window's pages and the alarm.
#include "kit/amount_text.h"
#include "model/items/item_database.h"
#include "model/texts/ui_text.h"
#include "ui/core/kit/pixel_box.h"
#include "ui/core/root/game_ui.h"
#include "ui/core/ui_icons.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/chat/letter_hud.h"
#include "ui/screens/inventory/desktop_frame.h"

namespace {

// Five rows of 64 make 320, the height of the Rows group in BuildListPage, so RowH, PageSize and
// that height have to change together.
constexpr float RowH = 64, kTrackHeight = 336, kShortestThumb = 34, kTakenAlpha = 0.45f;
// TakeBody writes the same 2, as kStatusRead, on normal letters. It means taken only for a parcel,
// which is why PaintOpen tests the type along with it.
constexpr uint8_t kStatusNew = 1, kStatusTaken = 2;
constexpr int32_t kPostageText = 12407, kPostage = 1000;
constexpr int kLongestField = 20, kLongestBody = 200;

constexpr Color SheetBg{0.12f, 0.09f, 0.06f};
constexpr Color Btn{0.24f, 0.19f, 0.13f}, BtnOn{0.46f, 0.34f, 0.16f};
constexpr Color Ink{0.95f, 0.9f, 0.7f}, InkDim{0.72f, 0.62f, 0.4f};
constexpr Color kHeadColor{0.2f, 0.15f, 0.09f}, kFieldColor{0.1f, 0.08f, 0.05f};
constexpr Color kNewRow{0.32f, 0.24f, 0.12f}, kReadRow{0.18f, 0.14f, 0.09f};

constexpr Look Writing(float size, Align align = Align::Left, Color color = Ink) {
  return {.text = color, .size = size, .align = align};
}
constexpr Look kButton = look::Framed(Btn, Writing(14, Align::Center));
constexpr Look kHeading{.text = look::kGold, .size = 16, .style = FontStyle::Bold};

constexpr Place FromLeft(float x, float width, float height) { return Pinned({0, 0.5f}, {x, 0}, width, height); }
constexpr Place FromRight(float x, float width, float height) { return Pinned({1, 0.5f}, {-x, 0}, width, height); }
constexpr Place kFooter{
    .min = {0, 0}, .max = {1, 0}, .pivot = {0.5f, 0}, .pos = {0, 24}, .size = {-16, 44}};  // above the scrollwork

void PaintTab(Button& tab, bool on) { tab.node().Get<Image>()->color = on ? BtnOn : Btn; }

InputField& AddField(const Panel& page, std::string_view name, const Place& place, bool lines = false) {
  const Look writing = Writing(14, lines ? Align::UpperLeft : Align::Left);
  InputField& field = page.AddInput(name, place, "", look::Framed(kFieldColor, writing));
  field.lines = lines;
  field.limit = lines ? kLongestBody : kLongestField;
  return field;
}

// The whole place takes the tap, not only the mark.
Toggle& AddCheck(const Panel& parent, std::string_view name, const Place& place, std::function<void(bool)> changed) {
  Toggle& toggle = parent.AddCheckbox(name, place, std::move(changed));
  auto ground = toggle.node().Get<Image>();
  // The ground is made clear and not removed, as it is what takes the tap. Only the 22 by 22 mark
  // at its left is seen.
  ground->color = kClear;
  const Panel mark = Panel(toggle.node(), toggle).AddBox("Mark", FromLeft(0, 22, 22), look::kCheck);
  toggle.check->node().SetParent(&mark.node());
  toggle.target = mark.node().Get<Image>();
  return toggle;
}

std::string ItemLabel(const QelLetterMail& mail) {
  const QelItemResolved item = QelItemDatabase::Resolve(mail.ItemId);
  const std::string name = item.Ok() ? item.DisplayName() : fmt::format("Item {}", mail.ItemId);
  // An id that the database does not know gives "Item 512", say, and with a count of 5 "Item 512
  // x5". Counts below 2 are left out.
  return mail.Count < 2 ? name : fmt::format("{} x{}", name, Grouped(mail.Count));
}

QelUiIcons::Icon IconOf(const QelLetterMail& mail) {
  if (!mail.HasItem()) return nullptr;
  const QelItemResolved item = QelItemDatabase::Resolve(mail.ItemId);
  // When the item is unknown or has no icon id of its own, the item id stands in as the icon id.
  return QelUiIcons::GetItemIcon(item.Ok() && item.IconId() ? item.IconId() : mail.ItemId);
}

std::string MailDate(uint32_t packed) {
  constexpr uint32_t kNoDate = 10000100;
  // The decimal digits hold year, month and day: 20310704 gives 2031, then 704 / 100 = 7, then 4,
  // so "2031-07-04". Values up to kNoDate give an empty text, and the row's last line then has
  // only the days left.
  if (packed <= kNoDate) return "";
  return fmt::format("Date received : {}-{:02}-{:02}", packed / 10000, packed % 10000 / 100, packed % 100);
}

std::string PostageText() {
  const std::string text = QelZarnTables::Format(kPostageText, {Grouped(kPostage)});
  return text.empty() ? "Postage: 1000coins" : text;
}

}  // namespace

QelLetterHud::QelLetterHud()
    : CodeWindow({.name = "LetterWindow",
                  .place = At(8, 8, WindowW, WindowH),
                  .layer = {.order = Sort},
                  .frame = {.color = look::kDarkGround},
                  .inHud = true}) {}

// ---- Building

void QelLetterHud::Build(Panel window) {
  QelDesktopInventory::DrawFrame(window.node(), WindowW, WindowH);
  window.AddLabel("Title", At(80, 8, 240, 22), "Mail", kHeading);
  _tabs[TabNew] = window.AddButton("New", At(16, 32, 100, 30), "New", kButton, [this] { Choose(TabNew); });
  _tabs[TabRead] = window.AddButton("Read", At(124, 32, 100, 30), "Read", kButton, [this] { Choose(TabRead); });
  _tabs[TabWrite] = window.AddButton("Write", At(232, 32, 100, 30), "Write", kButton, [this] { Choose(TabWrite); });
  const Panel sheet = window.AddBox("Sheet", At(12, 68, 376, 372), {.color = SheetBg});
  BuildListPage(sheet);
  BuildOpenPage(sheet);
  BuildWritePage(sheet);
  BuildFooters(window);
}

void QelLetterHud::BuildListPage(const Panel& sheet) {
  _listPage = sheet.AddGroup("List", Stretched());
  const Panel head = _listPage.AddBox("Head", At(16, 0, 352, 28), {.color = kHeadColor});
  _userFilter = head.AddButton("User", FromLeft(8, 140, 24), "User", kButton, [this] { Filter(false); });
  _accountFilter = head.AddButton("Account", FromLeft(160, 140, 24), "Account", kButton, [this] { Filter(true); });
  const Panel track = _listPage.AddBox("Scroll", At(2, 32, 10, 334), {.color = {0.16f, 0.12f, 0.08f}});
  _thumb = *track.AddBox("Thumb", At(0, 0, 10, 36), look::kThumb).node().rect;
  _rows = _listPage.AddGroup("Rows", At(4, 30, 368, 320));
}

void QelLetterHud::BuildOpenPage(const Panel& sheet) {
  _openPage = sheet.AddGroup("Open", Stretched());
  _openIcon = _openPage.AddImage("Icon", At(12, 10, 36, 36));
  _openText = _openPage.AddParagraph("Body", Stretched(12, 52, 12, 52), "", Writing(15, Align::UpperLeft));
  _openText->cut = false;
  _openPage.AddButton("Back", Pinned({0, 0}, {10, 10}, 90, 30), "Back", kButton, [this] {
    _open.reset();
    // The order matters. LookAgainIfEmpty does nothing while a letter is open, so _open goes
    // first; and its request has to be noted before Refresh, or PaintList would say "No mail."
    // while the list is on its way.
    LookAgainIfEmpty();
    Refresh();
  });
  _deleteBtn = _openPage.AddButton("Remove", Pinned({1, 0}, {-140, 10}, 100, 30), "Delete", kButton, [this] {
    // The span points at the id inside _open and copies nothing. Refresh shows this page only
    // while _open is set, so the button needs no test of its own.
    Delete({&_open->Id, 1});
  });
  _takeBtn =
      _openPage.AddButton("Take", Pinned({1, 0}, {-10, 10}, 120, 30), "Take item", kButton, [this] { TakeItem(); });
}

void QelLetterHud::BuildWritePage(const Panel& sheet) {
  _writePage = sheet.AddGroup("Write", Stretched(8, 8, 8, 8));
  _writePage.AddLabel("Caption", At(0, 4, 360, 24), "Write Mail", kHeading);
  _writePage.AddLabel("ToLabel", At(4, 36, 64, 28), "To :", Writing(14));
  _toField = AddField(_writePage, "To", At(70, 36, 280, 28));
  _writePage.AddLabel("TitleLabel", At(4, 72, 64, 28), "Title :", Writing(14));
  _titleField = AddField(_writePage, "Title", At(70, 72, 220, 28));
  const Panel count = _writePage.AddBox("Count", At(298, 72, 52, 28), look::Framed(kFieldColor));
  _titleCount = count.AddLabel("N", Stretched(), "0", Writing(14, Align::Center));
  _titleField->onChange.Add(*this, [this](const std::string& title) { _titleCount->Set(ToText(Units(title))); });
  _bodyField = AddField(_writePage, "Body", At(4, 112, 346, 200), true);
}

void QelLetterHud::BuildFooters(const Panel& window) {
  _footList = window.AddGroup("FootList", kFooter);
  _pageLabel = AddPager(_footList, 0);
  _footList.AddButton("Close", FromRight(8, 88, 30), "Close", kButton, [this] { Close(); });

  // Narrower buttons than on the other tabs, which leave the pager free.
  _footRead = window.AddGroup("FootRead", kFooter);
  _selectAll = AddCheck(_footRead, "SelectAll", FromLeft(10, 100, 24), [this](bool on) {
    // This covers the page in view only: with 12 letters the third page picks its 2. Pick changes
    // nothing on screen, so the Refresh below redraws the marks of the rows.
    for (const QelLetterMail& mail : _pages.Slice(_mails)) Pick(mail.Id, on);
    Refresh();
  });
  Panel(_selectAll->node(), *this).AddLabel("Caption", FromLeft(26, 74, 24), "Select All", Writing(14));
  // The footer is 384 wide. Moved by -18 the pager spans 112 to 236, between Select All, which
  // ends at 110, and Delete, which begins at 240.
  _pageLabelRead = AddPager(_footRead, -18);
  _footRead.AddButton("Delete", FromRight(78, 66, 30), "Delete", kButton, [this] { DeletePicked(); });
  _footRead.AddButton("Close", FromRight(8, 66, 30), "Close", kButton, [this] { Close(); });

  _footWrite = window.AddGroup("FootWrite", kFooter);
  _postage = _footWrite.AddLabel("Postage", At(20, 8, 148, 28), "", Writing(14, Align::Left, {0.35f, 0.9f, 0.38f}));
  _postage->rich = true;
  _footWrite.AddBox("Coin", FromLeft(168, 16, 16), {.sprite = "coin"});
  _footWrite.AddButton("Send", FromRight(104, 88, 30), "Send", kButton, [this] { Send(); });
  _footWrite.AddButton("Close", FromRight(8, 88, 30), "Close", kButton, [this] { Close(); });
}

Text& QelLetterHud::AddPager(const Panel& foot, float shift) {
  const auto turn = [this](int step) {
    _pages.Turn(step, _mails.size());
    Refresh();
  };
  // The buttons outlive this call, so they hold turn by value; a reference to the local would
  // dangle.
  foot.AddButton("Prev", Centred(32, 28, {shift - 46, 0}), "<", kButton, [=] { turn(-1); });
  foot.AddButton("Next", Centred(32, 28, {shift + 46, 0}), ">", kButton, [=] { turn(+1); });
  return foot.AddLabel("Page", Centred(48, 28, {shift, 0}), "1/1", Writing(14, Align::Center));
}

// ---- The alarm

void QelLetterHud::ShowAlarm(std::string_view text) {
  constexpr Vec2 kAlarmPos{0, -150};
  Node& hud = QelGameUi::Ensure().HudRoot();
  if (!hud.rect) return;
  if (!_alarm) {
    _alarm =
        Panel(hud, *this).AddBox("LetterAlarm", Pinned({0.5f, 1}, kAlarmPos, 420, 72), look::Framed(look::kDarkGround));
    _alarmText = _alarm.AddParagraph("AlarmText", Stretched(12, 8, 96, 8), "", Writing(16, Align::Center));
    _alarmText->rich = true;
    _alarm.AddButton("Ok", FromRight(8, 72, 32), "OK", kButton, [this] { HideAlarm(); });
    QelMobilePanelLayout::RaiseOverlay(*_alarm.node().rect, Sort);
  }
  _alarmText->Set(text);
  UiRect& place = *_alarm.node().rect;
  // The last call may have moved the alarm aside. Without this reset the overlap would be measured
  // from the wrong place.
  place.SetPos(kAlarmPos);
  // A letter that is being written stays in view.
  const float way = IsOpen() ? PixelBox::Of(*Window().node().rect).max.x - PixelBox::Of(place).min.x : 0;
  // If the window ends at 640 and the alarm begins at 500, it moves right by 140 and the two just
  // touch. An alarm already clear of the window gives a negative way, which the max turns into no
  // move.
  place.SetWorldPos(place.WorldPos() + Vec2(std::max(way, 0.f), 0));
  _alarm.node().SetActive(true);
  _alarm.node().Get<Canvas>()->Raise();
}

void QelLetterHud::HideAlarm() {
  if (_alarm) _alarm.node().SetActive(false);
}

// ---- Painting

void QelLetterHud::Refresh() {
  // Answers and Choose may come here before the window is built. Nothing is lost, as Opened calls
  // Refresh again.
  if (!Window()) return;
  // An open letter goes before the tab: no tab is lit, and its page takes the place of list and
  // form. Of writing, listing and an open letter exactly one holds, so one page shows at a time.
  const bool writing = _tab == TabWrite && !_open;
  const bool listing = _tab != TabWrite && !_open;
  for (Tab tab : {TabNew, TabRead, TabWrite}) PaintTab(*_tabs[tab], tab == _tab && !_open);
  PaintTab(*_userFilter, !_account);
  PaintTab(*_accountFilter, _account);
  _postage->Set(PostageText());
  _listPage.node().SetActive(listing);
  _writePage.node().SetActive(writing);
  _openPage.node().SetActive(_open.has_value());
  _footWrite.node().SetActive(writing);
  _footRead.node().SetActive(_tab == TabRead);
  _footList.node().SetActive(!writing && _tab != TabRead);
  // With a letter open the pager, Select All and Delete would act on a list that is not seen, so
  // only Close stays. It is found by its name, which the buttons in both footers must keep.
  for (const Panel* foot : {&_footList, &_footRead})
    for (Node* control : foot->node().Children()) control->SetActive(listing || control->Named("Close"));
  if (_open) PaintOpen();
  if (listing) PaintList();
}

void QelLetterHud::PaintList() {
  const auto shown = _pages.Slice(_mails);
  const size_t pages = _pages.Count(_mails.size());
  const std::string label = fmt::format("{} / {}", _pages.page + 1, pages);
  _pageLabel->Set(label);
  _pageLabelRead->Set(label);
  // Three pages give a thumb of 336 / 3 = 112, and on the second one down is 1 / 2, so it sits
  // (336 - 112) / 2 = 112 below the top. From ten pages on the share falls below 34 and the
  // shortest length holds. The way down is reckoned from the final height, so the last page still
  // ends at 336.
  const float height = std::max(kTrackHeight / float(pages), kShortestThumb);
  const float down = pages > 1 ? float(_pages.page) / float(pages - 1) : 0;
  _thumb->SetLength(Axis::Y, height).SetPos({0, -(kTrackHeight - height) * down});
  // The thumb's parent is the track, so with a single page the whole bar goes.
  _thumb->node().Parent()->SetActive(pages > 1);
  const auto isPicked = [this](const QelLetterMail& mail) { return _picked.contains(mail.Id); };
  // all_of holds for an empty page, hence the first test. The tick is set silently because its
  // callback picks the whole page and calls Refresh, which would lead back here.
  _selectAll->SetSilently(!shown.empty() && std::ranges::all_of(shown, isPicked));

  _rows.Clear();
  // While a list is awaited the rows stay blank, since it is not yet known whether there is mail.
  if (shown.empty() && !_list.Peek())
    _rows.AddLabel("Empty", At(16, 24, 344, 36), "No mail.", Writing(15, Align::Center));
  for (size_t i = 0; i < shown.size(); ++i) AddRow(shown[i], float(i) * RowH);
}

void QelLetterHud::AddRow(const QelLetterMail& mail, float y) {
  // The callbacks keep the id and not the letter, which lies in _mails and goes when the next list
  // replaces that.
  const uint32_t id = mail.Id;
  const bool history = _tab == TabRead;
  const bool unread = mail.Status == kStatusNew;
  if (history)
    AddCheck(_rows, "Box", At(8, y, 26, 42), [this, id](bool on) { Pick(id, on); }).SetSilently(_picked.contains(id));
  // With a mark the row begins at 34 and is 318 wide, without one at 14 and 338 wide, so both end
  // at 352.
  const float x = history ? 34 : 14;
  const Look face = look::Framed(unread ? kNewRow : kReadRow);
  const Panel row(_rows.AddButton("Row", At(x, y, 352 - x, 60), "", face, [this, id] { Read(id); }).node(), *this);

  TexImage& icon = row.AddImage("Icon", At(6, 6, 32, 32));
  QelUiIcons::Put(icon, IconOf(mail));
  icon.color = kWhite.WithAlpha(history ? kTakenAlpha : 1);

  const Panel texts = row.AddGroup("Texts", Stretched(48, 0, 4, 0));
  texts.node().Add<ClipRect>();  // a subject may be longer than the row
  const Look ink = Writing(14, Align::Left, unread ? Ink : InkDim);
  const std::string meta = fmt::format("{}   {} days", MailDate(mail.SendTime), mail.RemainingDay);
  texts.AddLabel("Sender", At(0, 3, 300 - x, 18), "Sent by : " + mail.Sender, ink).smallest = 8;
  texts.AddLabel("Subject", At(0, 21, 336 - x, 18), mail.HasItem() ? ItemLabel(mail) : mail.Subject, ink);
  Text& date = texts.AddLabel("Meta", At(0, 40, 336 - x, 16), meta, Writing(12, Align::Left, InkDim));
  date.managed = false;  // at the least size of other texts it would not fit the row
}

void QelLetterHud::PaintOpen() {
  const QelLetterMail& mail = *_open;
  const bool parcel = mail.Type == QelLetterMailType::Item;
  const bool taken = parcel && mail.Status == kStatusTaken;
  const std::string item = mail.HasItem() ? "\n\n" + ItemLabel(mail) : "";
  _openText->Set(fmt::format("{}\n{}\n\n{}{}", mail.Sender, mail.Subject, mail.Message, item));
  QelUiIcons::Put(*_openIcon, IconOf(mail));
  _openIcon->color = kWhite.WithAlpha(taken ? kTakenAlpha : 1);
  _takeBtn->node().SetActive(mail.HasItem() && !taken);
  // A parcel cannot be deleted on this page before its item is taken. With an item inside and
  // status 1 it offers Take alone, with status 2 Delete alone; a normal letter can be deleted at
  // once.
  _deleteBtn->node().SetActive(!parcel || taken);
}
