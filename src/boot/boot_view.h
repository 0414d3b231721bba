#pragma once
#include "engine/ui/controls.h"

/// The boot screen: a progress bar, four lines and three buttons. The scene's author places them; any may be missing.
class QelBootView : public engine::Component {
 public:
  QelBootView();
  std::string websiteUrl = "https://", loginSceneName = "Login", androidVersionUrl;
  engine::Ref<engine::Slider> progressBar;
  engine::Ref<engine::Image> progressFill;
  engine::Ref<engine::Text> statusText, fileText, speedText, checkText;
  engine::Ref<engine::Button> startButton, websiteButton, exitButton;
  static void Fields(engine::FieldList&);

  void SetStatus(std::string_view);
  void SetFile(std::string_view);
  void SetSpeed(std::string_view);
  void SetCheck(std::string_view);
  void SetProgress(float zeroToOne);
  void SetStartEnabled(bool enabled);                                         // the start button opens the login scene
  void SetStartAction(std::function<void()> action, std::string_view label);  // ... or does this instead
  bool UpdatesReady() const { return _updatesReady; }

  void Created();

 private:
  void OnStart();
  void OnWebsite();
  bool _updatesReady = false;
  std::function<void()> _startOverride;
  std::string _startLabel;  // as the scene has it
};
