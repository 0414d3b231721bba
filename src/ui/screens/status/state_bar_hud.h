// QelStateBarHud: the own character's health, mana, experience, level and place, always in view. It writes into the
// state bar of the HUD's layout, five times a second and whenever it is told.
//
//   bar.Bind(hudIndex);
//   bar.Refresh(QelPlayerState::Current());
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "kit/singleton.h"
#include "kit/timing.h"
#include "ui/core/uif/uif_builder.h"

struct QelPlayerState;

class QelStateBarHud : public Component, public Singleton<QelStateBarHud> {
 public:
  static constexpr int ClientVersion = 1298;

  void Bind(const QelUifBuilder::BuildResult& index);
  void Refresh(const QelPlayerState& state);
  void HideMiniMap();
  void ToggleMiniMap();
  static void SetMailAlert(bool on);  // unread letters are waiting
  void Update();
  static void Fields(FieldList&);

 private:
  std::vector<Ref<Node>> InBothBars(std::string_view id) const;
  void WireShortcutButtons();
  void AdjustZoom(float delta);
  void SyncPositionFromPlayer();
  void ShowPosition(const QelPlayerState& state);
  void Write(std::string_view id, std::string_view text);
  void CountFrame();
  void ShowFrameRate();
  void ShowClock();
  void RefreshRankVisibility();

  bool _bound = false;
  Ref<Node> _root;                          // the bar that both nations see
  Ref<Node> _unused;                        // the first nation's own
  TextMap<std::vector<Ref<Text>>> _labels;  // by id, found when they are first written
  float _miniMapZoom = 1;
  double _fpsSeconds = 0;
  int _fpsFrames = 0;
  double _fpsDisplay = 60;
  Every _vitals{0.2}, _clock{0.5};
  std::optional<int> _lastRankZone;
};
