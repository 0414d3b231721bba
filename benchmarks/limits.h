// What a case may cost at most, stated beside it. `./bench` ends with the table of all these figures.
//
//   const Limits limits{{"GameMessages/10000", 10ms},           its CPU time
//                       {"Crc32/1024", 1, "Crc32_zlib/1024"},   the same, as a multiple of another case's
//                       {"LoadSkills.longest_step", 4ms}};      one of its counters; times are counted in seconds
//
// A "*" in a name stands for any text: the limit holds for each figure of the client that fits.
#pragma once

using namespace std::chrono_literals;

struct Limit {
  using Seconds = std::chrono::duration<double>;
  Limit(std::string_view figure, Seconds most) : figure(figure), most(most.count()), time(true) {}
  Limit(std::string_view figure, double most, std::string_view peer = "") : figure(figure), peer(peer), most(most) {}

  // A figure that is only told.
  static Limit Time(std::string_view figure) { return {figure, Seconds(INFINITY)}; }
  static Limit Count(std::string_view figure) { return {figure, double(INFINITY)}; }

  // A time less that of another figure.
  static Limit Beyond(std::string_view figure, std::string_view baseline, Seconds most) {
    Limit limit(figure, most);
    limit.peer = baseline;
    return limit;
  }

  std::string figure;
  std::string peer;  // is taken from a time, and divides any other figure
  double most;
  bool time = false;
};

struct Limits {
  Limits(std::initializer_list<Limit> limits) { All().insert(All().end(), limits); }
  static std::vector<Limit>& All() {
    static std::vector<Limit> all;
    return all;
  }
};
