/*
 * Declares the screen that receives the outcome of a stall search: a list of entries or a failure
 * code.
 */
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "kit/singleton.h"

struct QelMerchantOfficialEntry;

// Searches all market stalls.
class QelMerchantScrollScreen : public Component, public Singleton<QelMerchantScrollScreen> {
 public:
  void HandleList(const std::vector<QelMerchantOfficialEntry>& found);
  void HandleFail(uint8_t code);
};
