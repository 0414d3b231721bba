/*
 * Fills the server-list part of the login screen: the rows of servers, the two nation
 * introductions, the news panel and the remaining premium time. OpenServerList runs these parts in
 * turn, and SelectServer gives the introductions the chosen server's text. The rows come from
 * _liveServers, or from three built-in names while that list is empty. _selectedServer ties the
 * highlighted row to the server that OnClickConnect enters.
 */
#include "boot/pack.h"
#include "engine/assets/asset.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/scene/node.h"
#include "engine/ui/text.h"
#include "net/session/net_session.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/mobile_touch.h"
#include "ui/core/notify.h"
#include "ui/core/uif/ui_button_visual.h"
#include "ui/screens/login/auth_flow.h"
#include "ui/screens/login/login_screen.h"
#include "ui/screens/status/premium_names.h"

namespace {

constexpr Color kChosenRow = Rgb(0xFFEB04), kPremium = Rgb(0xFFD848);

struct LoginNewsEntry {
  std::string title, message;
  static void Fields(FieldList& f) { f("title", &LoginNewsEntry::title)("message", &LoginNewsEntry::message); }
};
struct LoginNewsFile {
  std::vector<LoginNewsEntry> entries;
  static void Fields(FieldList& f) { f("entries", &LoginNewsFile::entries); }
};

// The text may carry a backslash followed by n as two plain characters; these become one real line
// break. Replacing goes first, so Trim works on the finished breaks.
std::string WithLineBreaks(std::string_view text) { return Trim(Replace(text, "\\n", "\n")); }

// What is read without a login server.
std::vector<QelLoginNewsItem> LoadFallbackNews() {
  std::vector<QelLoginNewsItem> news;
  const auto file = QelPack::Load<TextAsset>("UI/Login/login_news");
  if (!file) return news;
  try {
    // Where Read gives no value, the list counts as empty. An entry is skipped only if both its
    // title and its message are empty.
    for (const LoginNewsEntry& entry : Json::Read<LoginNewsFile>(file->text).value_or(LoginNewsFile()).entries)
      if (!entry.title.empty() || !entry.message.empty()) news.push_back({entry.title, WithLineBreaks(entry.message)});
  } catch (const JsonError& error) {
    LogWarning("[QelUI] login_news.json parse failed: {}", error.what());
  }
  return news;
}

// As it was written, on as many lines as there is room for.
void SetChildText(Node& group, std::string_view id, std::string_view value, bool lines) {
  auto element = FindElement(group, id);
  auto label = element ? element->Get<Text>() : nullptr;
  if (!label) return;
  label->rich = false;
  label->Set(value);
  if (lines) {
    label->wrap = label->cut = true;
    label->align = Align::UpperLeft;
  }
  // A non-null label proves that element is non-null too. Empty text switches the element off,
  // which is how PresentNewsNotice clears the rows it has no item for.
  element->SetActive(!value.empty());
}

// Prefers the text registered under this id, then a Text on the element of that name. Null if
// neither exists, so callers must check.
Ref<Text> LabelOf(const QelUifBuilder::BuildResult& build, std::string_view id) {
  if (auto label = build.Texts[id]) return label;
  const auto element = build.Element(id);
  return element ? element->Get<Text>() : nullptr;
}

// row counts from 0 and the layout from 1: row 0 is server_1.
Ref<Text> ServerLabel(const QelUifBuilder::BuildResult& build, int row) {
  return LabelOf(build, fmt::format("server_{}", row + 1));
}

// Takes the nearest node named prebg, starting with the label itself. Without one the direct
// parent serves, unless it is root_login: ShowPremium switches the result on and off, and would
// hide far more than the label.
Node* PremiumBackground(Node& label) {
  for (Node* above = &label; above; above = above->Parent())
    if (above->Named("prebg")) return above;
  Node* parent = label.Parent();
  return parent && !parent->Named("root_login") ? parent : nullptr;
}

void LogServers(std::span<const QelServerInfo> servers) {
  std::vector<std::string> rows;
  for (const QelServerInfo& server : servers)
    rows.push_back(fmt::format("{}:{} id={}", rows.size(), server.Name, server.Id));
  if (!rows.empty()) LogInfo("[QelUI] Server list {}", fmt::join(rows, ", "));
}

void PresentIntroduction(const Ref<Node>& group, std::string_view nation, std::string_view title,
                         const std::string& king, const std::string& notice) {
  if (!group) return;
  const std::string name = Trim(king), words = WithLineBreaks(notice);
  // Off only when king and notice are both blank after trimming. With a notice alone the king's
  // line still shows, as "Rizad King:".
  group->SetActive(!name.empty() || !words.empty());
  if (group->ActiveSelf()) group->SetIndex(-1);
  SetChildText(*group, fmt::format("text_{}_king", nation),
               name.empty() ? fmt::format("{}:", title) : fmt::format("{}: {}", title, name), false);
  SetChildText(*group, fmt::format("text_{}_introduction", nation), words, true);
}

}  // namespace

void QelLoginScreen::OpenServerList() {
  SetLoginCanvasVisible(true);
  Show("Group_Login", false);
  SetServerListVisible(true);
  PopulateServers();
  PresentNewsNotice();
  ShowPremium(QelNetSession::Ensure().Account.PremiumHours);
}

void QelLoginScreen::SetServerListVisible(bool visible) {
  Show("Group_ServerList_01", visible);
  if (!visible) return PresentIntroductions({});
  if (auto list = _build.Element("Group_ServerList_01")) QelMobileTouch::EnlargeButtons(*list);
}

std::vector<std::string> QelLoginScreen::ServerNames() const {
  if (_liveServers.empty()) return {"Zefo Server 1", "Zefo Server 2", "Test Realm"};
  std::vector<std::string> names;
  for (const QelServerInfo& server : _liveServers) names.push_back(server.Name);
  return names;
}

void QelLoginScreen::PopulateServers() {
  std::vector<std::string> names = ServerNames();
  // Checked before resize brings names to kServerRows, as afterwards the padding would pass for
  // servers. The cast makes a negative index huge, so it fails too and row 0 is chosen.
  const bool stillThere = static_cast<size_t>(_selectedServer) < names.size();
  LogServers(_liveServers);
  names.resize(kServerRows);
  for (int i = 0; i < kServerRows; ++i) {
    const std::string& name = names[static_cast<size_t>(i)];
    if (auto row = _build.Element(fmt::format("Btn_list_{}", i + 1))) row->SetActive(!name.empty());
    if (auto label = ServerLabel(_build, i)) {
      label->Set(name);
      label->node().SetActive(!name.empty());
    }
  }
  SelectServer(stillThere ? _selectedServer : 0);
}

void QelLoginScreen::SelectServer(int index) {
  _selectedServer = index;
  for (int i = 0; i < kServerRows; ++i) {
    if (auto label = ServerLabel(_build, i)) label->color = i == index ? kChosenRow : kWhite;
    auto row = _build.Element(fmt::format("Btn_list_{}", i + 1));
    if (auto visual = row ? row->Get<QelUiButtonVisual>() : nullptr) visual->SetOn(i == index);
  }
  const auto place = static_cast<size_t>(index);
  const bool live = place < _liveServers.size();
  // A built-in name has no live entry, so an empty QelServerInfo goes on and its introductions are
  // hidden.
  const QelServerInfo server = live ? _liveServers[place] : QelServerInfo();
  LogInfo("[QelUI] Selected server index={}{}", index,
          live ? fmt::format(" id={} name={}", server.Id, server.Name) : "");
  PresentIntroductions(server);
}

void QelLoginScreen::PresentIntroductions(const QelServerInfo& server) {
  PresentIntroduction(_build.Element("Group_introduction_el"), "el", "Va Revad King", server.VuziKing,
                      server.VuziNotice);
  PresentIntroduction(_build.Element("Group_introduction_ka"), "ka", "Rizad King", server.RizadKing,
                      server.RizadNotice);
}

void QelLoginScreen::PresentNewsNotice() {
  HideAllNotices();
  const QelNetSession& session = QelNetSession::Ensure();
  const auto news = session.useNetwork ? session.LastNews : LoadFallbackNews();
  const size_t count = std::min(news.size(), kMostNews);
  if (count == 0) return;
  // The panel is picked by the number of items: two entries use Group_Notice_2, and more than
  // kMostNews use the largest.
  const std::string id = fmt::format("Group_Notice_{}", count);
  const auto panel = _build.Element(id);
  if (!panel) return LogWarning("[QelUI] Missing {} — skip login notices", id);
  // Goes on past count with empty items, so lines left in this panel from earlier news are blanked
  // and switched off.
  for (size_t i = 0; i < kMostNews; ++i) {
    const QelLoginNewsItem item = i < count ? news[i] : QelLoginNewsItem();
    SetChildText(*panel, fmt::format("text_notice_name_{:02}", i + 1), item.Title, false);
    SetChildText(*panel, fmt::format("text_notice_{:02}", i + 1), item.Message, true);
  }
  panel->SetActive(true);
  panel->SetIndex(-1);
  LogInfo("[QelUI] Login notice panel={} items={}", count, news.size());
}

void QelLoginScreen::HideAllNotices() {
  for (size_t i = 1; i <= kMostNews; ++i) Show(fmt::format("Group_Notice_{}", i), false);
}

void QelLoginScreen::ShowPremium(int16_t hours) {
  const auto label = LabelOf(_build, "premium");
  if (!label) return;
  const std::string left = QelPremiumNames::FormatRemainingHours(hours);
  label->rich = false;
  label->wrap = true;
  label->color = kPremium;
  label->Set(left);
  // No text hides the background along with the label, so no empty plate stays behind.
  if (Node* background = PremiumBackground(label->node())) background->SetActive(!left.empty());
  label->node().SetActive(!left.empty());
}

void QelLoginScreen::OnClickConnect() {
  if (!QelPack::CanEnterCharacterSelect())
    return QelNotify::Info("Login packs are still downloading. Wait and try again.");
  QelAuthFlow& flow = node().Need<QelAuthFlow>();
  QelNetSession& session = QelNetSession::Ensure();
  const auto place = static_cast<size_t>(_selectedServer);
  // ServerNames is the built-in list when no server is live, so this check suits both cases. With
  // live servers it also guarantees that place is a valid index into _liveServers below.
  if (place >= ServerNames().size()) return LogWarning("[QelUI] No server selected.");
  if (!session.useNetwork || _liveServers.empty()) {
    LogInfo("[QelUI] Connect stub → nation select");
    return flow.OpenNationSelect();
  }
  const QelServerInfo& server = _liveServers[place];
  LogInfo("[QelUI] Connect to '{}' {}:{} list={}", server.Name, server.Ip, server.Port, _selectedServer);
  // The flow starts waiting before the session is asked to go on, so an answer cannot come ahead
  // of the wait.
  flow.BeginServerEnterWait();
  session.SelectServerAndEnterGame(server, _selectedServer);
}
