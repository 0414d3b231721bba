// Screenshots of what the tour doesn't show, or not side by side: the style, the bodies, every layout, the notices.
#pragma once
#include "engine/assets/assets.h"
#include "engine/scene/node.h"
#include "kit/engine.h"

// One or more screenshots of what is put below its root.
class Sheet {
 public:
  static inline std::string folder;

  Sheet() = default;
  Sheet(const Sheet&) = delete;
  ~Sheet() { Destroy(root); }
  void FilmFromAfar(float metresHigh = 5.17f);  // a camera that sees so much about the origin, and a sun
  void Save(std::string_view name, int afterFrames = 2) const;

  Node& root = Node::Create("Sheet");
};

std::shared_ptr<PackFile> OpenUiPack();

// Weapons of the sample world.
constexpr uint32_t kSword = 110010000;
constexpr uint32_t kUniqueSword = 110010101;
constexpr uint32_t kShield = 110020000;
constexpr uint32_t kBow = 110030000;
constexpr uint32_t kStaff = 110040000;
constexpr uint32_t kDagger = 110050000;

void ShowStyle();
void ShowBodies();
void ShowLooks();
void ShowHeroMovements();
void ShowDressing();
void ShowEffects();
void ShowLayouts();
void ShowNotices();
