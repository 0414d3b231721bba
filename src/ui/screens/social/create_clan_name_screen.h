// QelCreateClanNameScreen: asks for the name of a new clan, and asks the server to found it.
//
//   if (auto* dialog = QelCreateClanNameScreen::Instance()) dialog->Open();
#pragma once
#include "kit/engine.h"
#include "kit/singleton.h"
#include "ui/core/uif/uif_builder.h"

class QelCreateClanNameScreen : public Component, public Singleton<QelCreateClanNameScreen> {
 public:
  void Bind(const QelUifBuilder::BuildResult&);  // which has to outlive the dialog
  void Open(std::string_view message = "");      // empty: the usual question
  void Hide();
  bool IsVisible() const { return _root && _root->ActiveSelf(); }

 private:
  bool FindRoot();
  void Wire();
  void OnYes();

  const QelUifBuilder::BuildResult* _index = nullptr;
  Ref<Node> _root;
  Ref<Node> _wired;  // the root whose elements were looked up
  Ref<Text> _message;
  Ref<InputField> _input;
};
