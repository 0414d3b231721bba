// QelLoginScreen: the form to sign in with, and what follows it: news, the list of servers, the time left of a paid
// membership.
//
// The password field also takes what the login server may ask for instead: a one-time code or a new password.
#pragma once
#include "engine/scene/step.h"
#include "net/records/account_session.h"
#include "ui/core/uif/uif_builder.h"

class QelAuthFlow;

class QelLoginScreen : public Component {
 public:
  std::string uifResourcePath = "UI/Login/re_login_intro", gameCanvasResourcePath = "UI/GameCanvas", homepageUrl;

  void ShowLoginOnly();   // the form
  void OpenServerList();  // for who has signed in
  void SetLoginCanvasVisible(bool);
  void SetServerListVisible(bool);

  void Created();
  void Update();
  static void Fields(FieldList&);

 private:
  enum class Wanted : uint8_t { Account, Otp, PasswordReset };
  static constexpr int kServerRows = 20;
  static constexpr size_t kMostNews = 3;

  // The window.
  void TryInitializeUi();
  bool FindUi();
  void WireControls();
  void Wire(std::string_view button, std::function<void()> action);
  void Show(std::string_view group, bool visible);

  // Signing in.
  void OnClickLogin();
  void SubmitAccount();
  void SubmitDemanded();
  void Await();
  bool EndWait();
  void ForgetUsedCode();
  void HandleLoginSuccess();
  void HandleLoginFailed(const std::string& why);
  void Demand(Wanted);

  // What is remembered for the next time.
  void LoadRememberedAccount();
  void StoreRememberedFields();
  void OnRememberChanged(bool on);
  void RememberAccount();

  // The servers and the news.
  std::vector<std::string> ServerNames() const;
  void PopulateServers();
  void SelectServer(int index);
  void PresentIntroductions(const QelServerInfo&);
  void PresentNewsNotice();
  void HideAllNotices();
  void ShowPremium(int16_t hours);
  void OnClickConnect();

  QelUifBuilder::BuildResult _build;
  Ref<InputField> _editId, _editPw;
  Ref<Toggle> _remember;
  bool _uiInitFailed = false;  // although its packs are there

  Wanted _wanted = Wanted::Account;  // by the next press of the button
  bool _fieldIsDemanded = false;     // the password field holds no password
  bool _awaitingLogin = false;
  bool _toldInWords = true;  // failures come with words for the player; only those of the account have a code
  StepHandle _loginTimeout;

  std::vector<QelServerInfo> _liveServers;
  int _selectedServer = 0;
};
