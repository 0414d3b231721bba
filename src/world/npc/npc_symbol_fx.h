// The effect above a friendly NPC's head: a quest mark, else a sign of its trade. It follows the player's quests and
// the setting for effects by itself.
//
//   QelNpcSymbolFx::Attach(unit);
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

class QelFxBundle;
class QelNpcUnit;

namespace QelNpcSymbolFx {

inline constexpr int32_t IdQuestNew = 91017;
inline constexpr int32_t IdQuestWork = 91018;
inline constexpr int32_t IdQuestDone = 91019;

void Attach(QelNpcUnit&);        // of the server's
void AttachFriendly(Node& npc);  // of an offline one
void RefreshAll();
int32_t ResolveFxId(std::string_view name, uint8_t npcType, uint32_t sellingGroup);  // 0: none

}  // namespace QelNpcSymbolFx

// Owns the running effect, and doesn't start it again when it is the right one.
class QelNpcSymbolFxHost : public Component {
 public:
  static constexpr Vec3 HeadLift{0, 2.05f, 0};

  void EnsureFx(int32_t fxId);
  void EnsureFile(int32_t markId, std::string_view file);
  void StopFx();
  void SetShown(bool shown);
  int32_t FxId() const { return _fxId; }

  void Destroyed();

 private:
  bool OwnsEffect() const;
  void Ensure(int32_t fxId, std::string_view file);

  int32_t _fxId = 0;
  std::string _file;  // of a quest mark
  Ref<QelFxBundle> _inst;
};
