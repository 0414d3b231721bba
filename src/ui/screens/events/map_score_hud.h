// QelMapScoreHud: the scores and the time of a war between the nations, for as long as the server keeps them open. The
// player can drag the panel, and dismiss it until the next war.
//
//   QelMapScoreHud::Ensure(&root);      // it watches the war from now on
#pragma once
#include "kit/singleton.h"
#include "kit/timing.h"
#include "net/records/game_scope.h"
#include "ui/core/kit/code_window.h"

class QelMapScoreHud : public CodeWindow, public Singleton<QelMapScoreHud> {
 public:
  using Base = CodeWindow;
  QelMapScoreHud();

  void Hide() { _dismissed = true; }

  void Update();

 private:
  struct Figures {
    int64_t seconds = -1;
    uint32_t rizad = 0, vuzi = 0;
    bool operator==(const Figures&) const = default;
  };

  void Build(Panel window) override;
  void PutInPlace();
  void SavePlace() const;
  void Paint(const Figures& figures);

  Ref<Text> _timer, _rizad, _vuzi;
  Figures _shown;
  float _screenWidth = 0;  // for which it was placed
  bool _dismissed = false;
  std::optional<uint32_t> _seenRemain;  // none between wars
  Countdown _deadline;
  EndsWith _connection{GameScope::Connection, [this] {
                         _seenRemain.reset();
                         _dismissed = false;
                       }};
};
