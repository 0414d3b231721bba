#pragma once
#include "kit/singleton.h"

class QelByteBuffer;
struct QelWornCape;

// The other players around.
class QelUserWorld : public engine::Component, public Singleton<QelUserWorld> {
 public:
  std::string NameOf(int16_t socketId) const;  // also of one too far away for a body; "" for a stranger

  void HandleUserInOut(QelByteBuffer& body);
  void HandleReqUserInBatch(QelByteBuffer& body);
  void HandleRegionChange(QelByteBuffer& body);
  void HandleMove(int16_t socketId, float x, float y, float z, float speed, std::optional<bool> isTarget);
  void HandleRotate(int16_t socketId, float degrees);
  void HandleStateChange(int16_t socketId, uint8_t type, uint32_t value);
  void HandleTag(int16_t socketId, const std::string& tag, uint8_t r, uint8_t g, uint8_t b, uint8_t a);
  void HandleLookChange(int16_t socketId, uint8_t slot, uint32_t itemId, uint16_t durability);
  void HandleHelmetToggle(int16_t socketId, bool hideHelmet, bool hideCospre);
  void HandleDuty(int16_t socketId, uint8_t duty);  // in its clan
  void HandleClanChange(int16_t socketId, uint16_t clanId, const std::string& name, uint8_t grade,
                        uint8_t duty);  // 0: in none now
  void HandleClanDestroyed(int16_t clanId);
  void HandleNeedParty(int16_t socketId, uint8_t needParty);
  void HandleGenie(int16_t socketId, bool running);
  void HandleWornCape(const QelWornCape& cape);
  void ApplyAuthority(int16_t socketId, uint8_t authority);

  void RefreshViewOptions();  // shows the others as the player's settings want it now, costumes too
};
