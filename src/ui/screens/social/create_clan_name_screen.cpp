/*
 * Runs the dialog that asks for a clan's name, on elements that a layout has built. Bind keeps the
 * layout's index and hides the dialog; Open finds the root, wires it when it is a new one, writes
 * the question and empties the input. Yes passes the name on and closes the dialog only if that
 * succeeds.
 */
#include "ui/screens/social/create_clan_name_screen.h"

#include "model/chat/msg_bus.h"
#include "model/texts/ui_text.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/ui_groups.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/social/social_actions.h"

namespace {

constexpr int kLongestName = 20;
constexpr int kAboveTheSheet = QelMobilePanelLayout::PanelSortAboveHud + 2;

// More than one element can have the id, so the search goes on until one has a T on it or below
// it.
template <class T>
Ref<T> FindOnOrBelow(Node& root, std::string_view id) {
  for (const auto& element : FindElements(root, id))
    if (const auto found = element->Below<T>()) return found;
  return nullptr;
}

// Takes whole characters off the front, so that a cut can't split one of several bytes. Of 23
// plain letters 3 are left in rest, and the first 23 - 3 = 20 are returned.
std::string CutToLongest(std::string_view name) {
  std::string_view rest = name;
  for (int taken = 0; taken < kLongestName && !rest.empty(); ++taken) TakeChar(rest);
  return std::string(name.substr(0, name.size() - rest.size()));
}

}  // namespace

void QelCreateClanNameScreen::Bind(const QelUifBuilder::BuildResult& ui) {
  _index = &ui;
  FindRoot();
  Hide();
}

// Looks again at each call while there is no root, so Open can still find one that Bind missed.
bool QelCreateClanNameScreen::FindRoot() {
  if (!_root && _index) _root = _index->Element(QelUiGroups::CreateClanName);
  return bool(_root);
}

void QelCreateClanNameScreen::Wire() {
  _wired = _root;
  _message = FindOnOrBelow<Text>(*_root, "Text_Message");
  if (_message) _message->rich = _message->wrap = true;
  _input = FindOnOrBelow<InputField>(*_root, "Edit_Clan");
  if (_input) {
    FindElement(*_root, "Edit_Clan")->SetActive(true);
    _input->lines = false;
    _input->limit = kLongestName;
  }
  EachElement(*_root, "btn_yes", [this](Node& yes) {
    OnClick(
        yes, *this, [this] { OnYes(); }, Tap::Make);
  });
  EachElement(*_root, "btn_no", [this](Node& no) {
    OnClick(
        no, *this, [this] { Hide(); }, Tap::Make);
  });
}

void QelCreateClanNameScreen::Open(std::string_view message) {
  if (!FindRoot()) return QelMsgBus::System("Clan name window is missing.");
  // Compares roots instead of keeping a flag: the same root isn't wired twice, and another one is
  // looked up afresh.
  if (_wired.get() != _root.get()) Wire();
  if (_message)
    _message->Set(fmt::format("{}\nIt costs {} coins.", message.empty() ? QelText::ClanInputName() : message,
                              Grouped(QelText::ClanCost)));
  _root->SetActive(true);
  _root->SetIndex(-1);
  QelMobilePanelLayout::RaiseOverlay(*_root->rect, kAboveTheSheet);
  _root->Need<WindowFrame>().dismiss = [this] { Hide(); };
  if (!_input) return;
  _input->Set("");
  _input->Focus();
}

void QelCreateClanNameScreen::Hide() {
  if (_root) _root->SetActive(false);
}

void QelCreateClanNameScreen::OnYes() {
  // Trimming comes first, so spaces in front don't use up the 20 characters. A name that ends up
  // empty leaves the dialog open.
  const std::string name = _input ? CutToLongest(Trim(_input->Value())) : "";
  if (name.empty()) return;
  if (!GameClient(Gate::Gameplay)) return QelMsgBus::System("Not in game.");
  if (Social::FoundClan(name)) Hide();
}
