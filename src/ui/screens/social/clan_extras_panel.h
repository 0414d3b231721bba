// QelClanExtrasPanel: the clan's points, notice, donations and lists, laid over the clan page.
//
//   QelClanExtrasPanel::Attach(pageRoot).Toggle();
#pragma once
#include "ui/core/kit/panel.h"

class QelClanExtrasPanel : public Component {
 public:
  enum class View { None, Top10, Donors, Alliance, Handover };

  static QelClanExtrasPanel& Attach(Node& pageRoot);  // the one that is there, or a new hidden one
  bool IsOpen() const { return node().ActiveSelf(); }
  void Toggle();
  void Show(View);  // and asks the server for its list

  void Enabled();
  void Disabled();

 private:
  void Build(Panel panel);
  void BuildTabs(Panel panel);
  void RefreshHeader();
  void Refresh();
  void RefreshHandover();
  void OnSetNotice();
  void OnDonate();

  Ref<Text> _points;
  Ref<Text> _notice;
  Ref<Text> _list;
  Ref<InputField> _noticeInput;
  Ref<InputField> _donateInput;
  Panel _noticeEditRow;
  Panel _handoverRows;
  View _view = View::None;
  bool _leads = false;  // as it is shown
};
