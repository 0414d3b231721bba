#pragma once
#include "boot/pack_manifest.h"
#include "engine/scene/component.h"
#include "engine/scene/step.h"

class QelBootView;

/// The boot scene's work: the version gate, the list of packs, their download and check. Then the player may start.
class QelPatcherOverlay : public engine::Component {
 public:
  static bool IsPackBusy(std::string_view bundleName);  // it is being downloaded
  static inline bool LoginReady = false;                // all packs are checked, or nothing is patched

  void Started();

 private:
  engine::Step CoRun();
  engine::Step CoPatch();
  engine::Step CoFetchManifest();
  engine::Step CoDownloadList();
  engine::Step CoDownloadPack(std::string name, float from, float to);
  engine::Step CoCheckList();
  std::string TakeManifest(const std::string& text);  // why it is none, or nothing
  void Finish();
  void Fail(std::string_view text);

  engine::Ref<QelBootView> _view;
  std::vector<std::string> _names;  // of the packs, in the order of the list
  bool _failed = false;
};

/// The names of a list's packs, without those that would lead out of the packs' folder; all packs when none is left.
std::vector<std::string> PackNames(const QelPackManifest&);
