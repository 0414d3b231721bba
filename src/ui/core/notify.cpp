/*
 * Shows every notice in one box that is built once and then refilled. The static calls differ only
 * in the title and the two switches that they pass to Show: whether there is an OK button, and
 * whether a tap beside the box closes it. The box comes from a layout file, or from a plain
 * substitute if that can't be had, so parts of it may be absent.
 */
#include "ui/core/notify.h"

#include "engine/base/log.h"
#include "model/texts/ui_text.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/ok_box.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/uif/uif_builder.h"
#include "ui/core/uif/uif_json.h"

namespace {

constexpr std::string_view kLayout = "UI/CoMessageBox/co_messagebox";

}  // namespace

void QelNotify::Info(std::string_view body, std::string_view detail) { Ensure().Show("", body, detail, true, true); }
void QelNotify::Warn(std::string_view body, std::string_view detail) { Ok(QelText::ConnectFail(), body, detail); }
void QelNotify::Error(std::string_view body, std::string_view detail) { Warn(body, detail); }
void QelNotify::Critical(std::string_view body, std::string_view detail) { Warn(body, detail); }
void QelNotify::Ok(std::string_view title, std::string_view body, std::string_view detail) {
  Ensure().Show(title, body, detail, true, true);
}
void QelNotify::FromServer(std::string_view title, std::string_view body) {
  Ok(title, body);
  // Set after Ok, because Show clears the flag. With an empty body Show changes nothing, and the
  // notice that is still up keeps its own flag.
  if (!body.empty()) Ensure()._fromServer = true;
}
void QelNotify::Busy(std::string_view title, std::string_view body, std::string_view detail) {
  Ensure().Show(title, body, detail, false, true);
}
void QelNotify::Wait(std::string_view body) { Ensure().Show("", body, "", false, false); }

void QelNotify::Show(std::string_view title, std::string_view body, std::string_view detail, bool showOk,
                     bool dismissOnDim) {
  // Logged before the body is looked at, so a call with a detail alone still leaves its line.
  if (!detail.empty()) LogWarning("[Notify] {}", detail);
  if (body.empty()) return;
  _dismissOnDim = dismissOnDim;
  _fromServer = false;
  EnsureBuilt();
  // The substitute box has only a body, so each part is tested before use.
  if (_title) _title->Set(title);
  if (_titlePlate) _titlePlate->node().SetActive(!title.empty());
  if (_body) _body->Set(body);
  if (_ok) _ok->node().SetActive(showOk);
  _layer.node().SetActive(true);
}

void QelNotify::Hide() {
  if (_layer) _layer.node().SetActive(false);
}

void QelNotify::EnsureBuilt() {
  if (_layer) return;
  _layer = {AddLayer(node(), "Notice", {9200, {1024, 768}, 0.5f}), *this};
  // The switch is read at the tap, not when the layer is built, since one layer serves all
  // notices.
  _layer.AddDimmer([this] {
    if (_dismissOnDim) Hide();
  });
  if (!BuildLayout()) BuildFallback();
}

bool QelNotify::BuildLayout() {
  auto file = QelUifJson::Load(kLayout, "[Notify] Missing Resources/UI/CoMessageBox/co_messagebox.json",
                               "[Notify] UIF parse failed: ");
  QelUifBuilder::BuildResult ui;
  auto box = file ? QelUifBuilder::AppendScreenGroup(*file, _layer.node(), ui, "Group_Co_MessageBox", false) : nullptr;
  // The layer and its dimmer stay, and BuildFallback puts its box into them.
  if (!box) return false;
  box->SetScale(Vec2(1));
  auto& frame = box->node().Need<WindowFrame>();
  frame.isQuestion = true;
  // The frame's way of closing obeys the same switch as the dimmer, so a Wait notice can't be
  // dismissed through it.
  frame.dismiss = [this] {
    if (_dismissOnDim) Hide();
  };
  _titlePlate = ui.ById["title_plate"];
  _title = FindElement<Text>(box->node(), "Text_title");
  _body = FindElement<Text>(box->node(), "Text_Message");
  _ok = KeepOnlyOk(box->node(), *this, [this] { Hide(); });
  if (_title) {
    _title->align = Align::Center;
    _title->rich = true;
    QelUifBuilder::EnsureTextOutline(*_title);
  }
  if (_body) {
    _body->align = Align::Center;
    _body->wrap = _body->cut = true;
    _body->rich = true;
    QelUifBuilder::EnsureTextOutline(*_body);
  }
  return true;
}

// Without its layout the box still says what it has to say.
void QelNotify::BuildFallback() {
  Panel box =
      _layer.AddBox("Fallback", {{0.12f, 0.38f}, {0.88f, 0.62f}, Vec2(0.5f)}, {.color = {0.08f, 0.08f, 0.1f, 0.96f}});
  _body = box.AddParagraph("Body", Stretched(16, 16, 16, 16), "", {.text = kWhite, .size = 22});
  _body->cut = false;
}
