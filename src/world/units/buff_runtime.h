#pragma once

// The buffs and curses on the own character.
class QelBuffRuntime {
 public:
  static void ClearPending();  // those that came before there was a character to carry them
};
