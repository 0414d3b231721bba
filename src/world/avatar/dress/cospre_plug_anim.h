// QelCosprePlugAnim: plays the clips of a costume model in step with its wearer: wings beat faster while he runs.
//
//   wings.Add<QelCosprePlugAnim>().Begin("Assets/Nodes/Chr/wing/gull.glb");
#pragma once
#include "engine/assets/data_asset.h"
#include "engine/base/text.h"
#include "engine/render/animation.h"
#include "kit/engine.h"

class QelChrClipBinder;

// Clips prepared for costume models: {"type": "QelPlugClips", "entries": [{"path": "", "clips": [""]}]}
struct QelPlugClips : DataAsset<QelPlugClips> {
  struct Entry {
    std::string path;  // of the model
    std::vector<AssetRef<Clip>> clips;
    static void Fields(FieldList&);
  };

  static std::vector<std::shared_ptr<Clip>> For(std::string_view assetPath);
  void SetEntries(std::vector<Entry> entries);
  static void Fields(FieldList&);

 private:
  std::vector<Entry> _entries;
  FoldMap<const Entry*> _byPath;
};

class QelCosprePlugAnim : public Component {
 public:
  std::string Begin(std::string_view assetPath);  // the name of the clip that it starts with
  std::shared_ptr<Clip> Choose(std::string_view state, bool dead) const;
  const std::shared_ptr<Clip>& Current() const { return _current; }
  void LateUpdate();

 private:
  void Reveal();
  void Play(const std::shared_ptr<Clip>& clip);
  bool IsDead(std::string_view state) const;
  std::shared_ptr<Clip> Find(std::initializer_list<std::string_view> tokens) const;

  std::vector<std::shared_ptr<Clip>> _clips;
  std::shared_ptr<Clip> _current;
  Ref<QelChrClipBinder> _wearer;
  std::string _lastState;
  bool _lastDead = false;
};
