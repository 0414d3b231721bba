#pragma once
#include "engine/scene/component.h"
#include "engine/scene/step.h"

class QelBootView;

/// Asks the patch server whether this version of the program may still be used. If not, it downloads the new one and
/// hands it to the phone's installer; nobody can log in until then. When the server can't tell, the player may go on.
class QelAndroidUpdate : public engine::Component {
 public:
  engine::Step CoGate(QelBootView& view);
  bool Blocked() const { return _blocked; }  // after the gate

  struct Release {
    int versionCode = 0, minCode = 0;  // a minimum above 0 alone decides
    std::string versionName, url;
    static void Fields(engine::FieldList&);
  };

 private:
  engine::Step CoReadStamp();
  engine::Step CoDownload();
  bool ReadRelease(const std::string& text);
  bool ReadInstalledCode();
  bool StampChanged() const;
  void RememberStamp();
  void Retry();
  void OpenInstaller();

  engine::Ref<QelBootView> _view;
  Release _release;
  int _installedCode = 0;
  std::string _remoteStamp;  // tells one published package from the next
  std::string _apkPath;
  bool _blocked = false, _behind = false, _busy = false;
};
