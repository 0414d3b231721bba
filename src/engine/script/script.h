// Scripts drive the client as a player would, one command a line:
//
//   # everything waits up to 10 s for what it needs, so there is hardly a reason to pause
//   type Input_Id "ada"
//   tap "Log In"                      a text that is shown; or a name or id: tap Btn_Login
//   see "Welcome"                     no "Disconnected"
//   tap Shop/Btn_Buy#2                the second one below Shop
//   drag Slot_3 Slot_7                drag Stick Stick@1.0,0.5 2       slowly: 2 s; @: a point in it, from its upper
//                                     left
//   picture shop                      into shop.png; a place may be 960,540 in such a picture
//
//   tap PLACE [TIMES]       hold PLACE SECONDS       drag FROM TO [SECONDS]        wheel PLACE NOTCHES
//   down PLACE [FINGER]     move PLACE [FINGER]      up [FINGER]                    for more fingers than one, 0 to 9
//   type FIELD TEXT         key NAME [SECONDS]       keys as in input.h: Return, Escape, W, D1, F5
//   see PLACE               no PLACE                 text PLACE TEXT                it shows exactly this
//   is PLACE STATE          on, off (toggles), usable, unusable (controls)
//   scene NAME              log TEXT                 waits for a line that holds it, after the last one found; nolog
//                           TEXT
//   server LINE...          a line for the stand-in server, which must answer "ok"; server LINE... => ANSWER
//   wait SECONDS            skip SECONDS             all clocks jump ahead
//   size WIDTH HEIGHT       safe LEFT TOP RIGHT BOTTOM      the screen, and its rims that a phone's case covers
//   pause SECONDS           another program comes to the front
//   ends                    waits until the client quits by itself
//   timeout SECONDS         for all that follows
//   include FILE            list                     writes what is on the screen to the log
//   frames [NAME]           writes to the log how long the frames took, since the last time; NAME: as a figure for
//                           ./bench
//   stay                    the rest is up to you
#pragma once
#include "engine/loop.h"

namespace engine {

// Runs LoopOptions::script with the open loop. A command that fails ends it: the log tells its line and what was on the
// screen instead, and "failed.png" shows it.
bool RunScript(const LoopOptions&);

}  // namespace engine
