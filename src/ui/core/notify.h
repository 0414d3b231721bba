// QelNotify: the one notice box. A new notice takes the place of the one that is shown.
//
//   QelNotify::Ok("Clan", "The name is taken.");
//   QelNotify::Wait("Entering...");                            // stays until
//   if (auto* box = QelNotify::Instance()) box->Hide();
//
// `detail` goes to the log, never to the player. Without a body nothing is shown.
#pragma once
#include "kit/singleton.h"
#include "ui/core/kit/panel.h"

class QelNotify : public Component, public Singleton<QelNotify> {
 public:
  static void Info(std::string_view body, std::string_view detail = "");
  static void Warn(std::string_view body, std::string_view detail = "");  // under the title "Connection failed."
  static void Error(std::string_view body, std::string_view detail = "");
  static void Critical(std::string_view body, std::string_view detail = "");
  static void Ok(std::string_view title, std::string_view body, std::string_view detail = "");
  static void FromServer(std::string_view title, std::string_view body);  // as Ok
  static void Busy(std::string_view title, std::string_view body,
                   std::string_view detail = "");  // no button, a tap beside it closes it
  static void Wait(std::string_view body);         // only Hide() does

  void Show(std::string_view title, std::string_view body, std::string_view detail, bool showOk, bool dismissOnDim);
  void Hide();
  bool IsOpen() const { return _layer && _layer.node().ActiveSelf(); }
  bool IsFromServer() const { return _fromServer; }

 private:
  void EnsureBuilt();
  bool BuildLayout();
  void BuildFallback();

  Panel _layer;
  Ref<Button> _ok;
  Ref<Text> _title, _body;
  Ref<UiRect> _titlePlate;
  bool _dismissOnDim = true, _fromServer = false;
};
