// When swings and casts land: frames of a clip turned into seconds, and cast times into speeds and cooldowns. All in
// seconds.
#pragma once

namespace engine {
class Clip;
}

namespace QelAnimTiming {

inline constexpr float DefaultBlend = 0.25f;

inline float ClipLength(float startFrame, float endFrame, float fps) {
  return fps > 0 ? std::max((std::ceil(endFrame) - std::floor(startFrame)) / fps, 0.f) : 0;
}
inline float StrikeSeconds(float strikeFrame, float startFrame, float fps) {
  return strikeFrame > 0 && fps > 0 ? std::max((strikeFrame - std::floor(startFrame)) / fps, 0.f) : 0;
}

// At which speed a clip lasts as long as the cast.
constexpr float CastSpeed(float clipLen, float castSec) {
  return castSec > 0.05f && clipLen > 0.05f ? clipLen / castSec : 1;
}

constexpr bool Crossed(float strike, float tPrev, float tCur) { return strike > 0 && tPrev < strike && strike <= tCur; }

constexpr float StrikeWallTime(float blend, float strikeSec, float speed) {
  return std::max(blend, 0.f) + (speed > 0 ? strikeSec / speed : strikeSec);
}

// The share of a clip that comes after its strike.
constexpr float CastFactor(float clipLen, float strikeSec) {
  return clipLen > 0 && strikeSec > 0 ? std::max((clipLen - strikeSec) / clipLen, 0.f) : 0;
}
constexpr float CooldownTotal(float recastSec, float castSec, float castFactor) {
  return std::max(recastSec, 0.f) + (castFactor > 0 && castSec > 0 ? castSec * castFactor : 0);
}
constexpr float CastBarSeconds(float strikeSec, float castSec, float clipLen) {
  return strikeSec > 0 && clipLen > 0 ? strikeSec * castSec / clipLen : castSec;
}

}  // namespace QelAnimTiming

// What is known of a clip beyond its movements.
struct QelClipMeta {
  float Length = 0, Strike0 = 0, Strike1 = 0;  // 0 = no strike
  float Blend = 0;
  bool Loop = false;

  bool HasStrike0() const { return Strike0 > 0; }
  bool HasStrike1() const { return Strike1 > 0; }
  static QelClipMeta ForClip(const engine::Clip&);  // as much as the clip itself tells
  QelClipMeta WithClip(float clipLength, bool loop) const { return {clipLength, Strike0, Strike1, Blend, loop}; }
};

// What comes of a play that is timed to a swing or a cast.
struct QelAnimPlayInfo {
  bool Ok = false;  // it plays
  std::string State;
  int Serial = 0;  // the clip binder's PlaySerial
  float Speed = 1, Blend = 0;
  float ClipLen = 0, Strike0 = 0, Strike1 = 0;  // of the clip at its own speed; 0 = no strike
  float StrikeAt = 0, Total = 0;                // from the start of the play, as it is played

  bool HasStrike0() const { return Strike0 > 0; }
  float TailSec(float castSec) const { return QelAnimTiming::CastFactor(ClipLen, Strike0) * castSec; }
};
