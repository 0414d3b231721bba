#pragma once

// The player's wishes for the automatic hunt.
class QelGenieOptions {
 public:
  static inline bool Running = false;  // the hunt's runtime steers the character
};
