#pragma once
#include "engine/render/animation.h"
#include "kit/engine.h"

// On a body that is shown outside the world: in the character hall, while a character is made, beside the bag.
class QelChrSelectAvatar : public Component {
 public:
  std::string avatarId;
  Ref<Animator> animator;  // none: the one beside it

  void BindAvatarId(std::string_view id);
  void ApplyRenderAlways();

  void PlayDummy();       // waits
  void PlaySelected();    // steps forward, from the beginning each time
  void PlayPreSelect();   // is looked at
  void PlayCreateIdle();  // breathes, as bodies of the game do
  bool HasState(std::string_view state) const;
  bool IsAnimationFinished(std::string_view state) const;

  void Created();
  static void Fields(FieldList&);

 private:
  bool IsSelectScene() const;
  bool IsGameBody() const;  // which lacks the hall's poses
  void PlayPose(std::string_view state, bool restart);
  void PlayState(std::string_view state, bool restart);
  std::string _currentState;
};
