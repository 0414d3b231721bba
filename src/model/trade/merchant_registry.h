// Who runs a market stall: a tap on a player with one opens it.
//
//   if (QelMerchantRegistry::IsSelling(sid)) Browse(sid);
#pragma once
#include "engine/scene/event.h"
#include "kit/engine.h"

class QelMerchantRegistry {
 public:
  enum Kind : uint8_t { Selling, Buying };  // anything higher is no stall to be seen

  struct Info {
    uint8_t State = Selling;
    bool Premium = false;  // goes on while the player is away
    std::string Advert;
    std::vector<uint32_t> ItemIds;  // on display; 0 for an empty place
    double InsertedAt = 0;          // real time of the last word that it sells
  };

  // The stall of this player is to be shown; none: to be removed.
  static inline Event<int16_t, const Info*> OnChanged;
  static inline Event<> OnOwnCleared;
  static inline Event<int16_t> OnMerchantGone;  // the server has closed it: for the windows that show its wares

  static const Info* TryGet(int16_t socketId);
  static bool IsSelling(int16_t socketId) { return Is(socketId, Selling); }
  static bool IsBuying(int16_t socketId) { return Is(socketId, Buying); }

  // No advert and no items: those that are known stay.
  static void Set(int16_t socketId, uint8_t state, bool premium, std::optional<std::string> advert = {},
                  std::span<const uint32_t> itemIds = {});
  static void TryAttach(int16_t socketId);  // the player has a body now
  static void Clear(int16_t socketId);
  static void ClearLocal();  // the own one
  static void ClearAll();    // the world is being cleared, with all bodies

 private:
  static bool Is(int16_t socketId, Kind kind);
  static inline std::map<int16_t, Info> _bySid;
};
