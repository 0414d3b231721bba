// A character without its belongings as one line, by which scripts hold the client's against the server's:
//
//   Brann nation=1 race=1 class=105 face=0 hair=9 level=62 hp=2680/2680 mp=1290/1290 title=0
#pragma once

template <class Character>
std::string PersonText(const Character& one) {
  return fmt::format("{} nation={} race={} class={} face={} hair={} level={} hp={}/{} mp={}/{} title={}", one.Name,
                     one.Nation, one.Race, one.ClassId, one.Face, one.Hair, one.Level, one.Hp, one.HpMax, one.Mp,
                     one.MpMax, one.CoverTitle);
}
