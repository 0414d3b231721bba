// Runs the cases whose name matches an expression, or all: qel_bench [NAME]. Ends with the table of limits, and with 1
// when one is passed.
#include <benchmark/benchmark.h>

#include <fstream>
#include <regex>

#include "benchmarks/limits.h"
#include "engine/base/random.h"

namespace {

using Figures = std::map<std::string, double, std::less<>>;

// Keeps the quietest of a case's runs: what disturbs one only ever makes it longer.
class Reporter : public benchmark::ConsoleReporter {
 public:
  Figures figures;

  void ReportRuns(const std::vector<Run>& runs) override {
    if (runs.front().run_type == Run::RT_Aggregate) return;
    const Run& best = *std::ranges::min_element(runs, {}, Time);
    ConsoleReporter::ReportRuns({best});
    if (best.error_occurred) return;
    const std::string name = best.benchmark_name();
    figures[name] = Time(best);
    for (const auto& [counter, value] : best.counters) figures[name + "." + counter] = value;
  }

 private:
  static double Time(const Run& run) { return run.cpu_accumulated_time / static_cast<double>(run.iterations); }
};

// How much slower this machine is at the moment than an idle one of the kind that the limits were set for.
double Slowness() {
  constexpr double kIdle = 0.005;
  double best = 1;
  for (int run = 0; run < 30; ++run) {
    engine::Random random(1);
    std::vector<int> numbers(100'000);
    for (int& number : numbers) number = random.Below(1'000'000);
    const std::clock_t start = std::clock();
    std::ranges::sort(numbers);
    best = std::min(best, static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC);
  }
  return best / kIdle;
}

std::string Shown(double value, const Limit& limit) {
  if (!limit.time) return fmt::format("{:.3g}{}", value, limit.peer.empty() ? "" : " x");
  return value < 1e-6   ? fmt::format("{:.3g} ns", value * 1e9)
         : value < 1e-3 ? fmt::format("{:.3g} us", value * 1e6)
                        : fmt::format("{:.3g} ms", value * 1e3);
}

// One row of the table. A figure that no case gave counts as over its limit.
bool Check(const Limit& limit, const Figures& figures, double slowness) {
  const auto figure = figures.find(limit.figure), peer = figures.find(limit.peer);
  const std::string name = limit.peer.empty() ? limit.figure : limit.figure + (limit.time ? " - " : " : ") + limit.peer;
  if (figure == figures.end() || (!limit.peer.empty() && peer == figures.end())) {
    fmt::print("{:<66} {:>10}\n", name, "missing");
    return false;
  }
  double measured = figure->second;
  if (!limit.peer.empty()) measured = limit.time ? measured - peer->second : measured / peer->second;
  const double most = limit.most * (limit.time ? slowness : 1);
  if (std::isinf(most)) {
    fmt::print("{:<66} {:>10}\n", name, Shown(measured, limit));
    return true;
  }
  const bool ok = measured <= most;
  fmt::print("{:<66} {:>10} {:>10}  {}\n", name, Shown(measured, limit), Shown(most, limit), ok ? "ok" : "over");
  return ok;
}

// What `./bench` measured of the running client: a name and its value a line, once for each run.
void AddClient(Figures& figures) {
  std::ifstream file("build/client_figures.txt");
  std::string name;
  for (double value; file >> name >> value;)
    figures[name] = figures.contains(name) ? std::min(figures[name], value) : value;
}

// One limit for each figure that fits a name with a "*". If none does, the limit stays, and is told as missing.
std::vector<Limit> Expanded(const Limit& limit, const Figures& figures) {
  const size_t star = limit.figure.find('*');
  if (star == std::string::npos) return {limit};
  std::vector<Limit> fitting;
  for (const auto& [name, value] : figures)
    if (name.starts_with(limit.figure.substr(0, star)) && name.ends_with(limit.figure.substr(star + 1)))
      fitting.emplace_back(limit).figure = name;
  return fitting.empty() ? std::vector{limit} : fitting;
}

std::string CaseOf(const std::string& figure) { return figure.substr(0, figure.rfind('.')); }

}  // namespace

int main(int argc, char** argv) {
  const std::string wanted = argc > 1 ? argv[1] : ".";
  std::string cases = wanted;
  Reporter reporter;
  AddClient(reporter.figures);
  std::vector<Limit> limits;
  for (const Limit& stated : Limits::All()) {
    for (const Limit& limit : Expanded(stated, reporter.figures)) {
      if (!std::regex_search(limit.figure, std::regex(wanted))) continue;
      limits.push_back(limit);
      if (limit.figure.starts_with("client/")) continue;
      cases += "|^" + CaseOf(limit.figure) + "$" + (limit.peer.empty() ? "" : "|^" + CaseOf(limit.peer) + "$");
    }
  }
  const char* options[] = {argv[0], "--benchmark_repetitions=5", "--benchmark_min_time=0.05"};
  int count = static_cast<int>(std::size(options));
  benchmark::Initialize(&count, const_cast<char**>(options));

  const double slowness = Slowness();
  benchmark::RunSpecifiedBenchmarks(&reporter, cases);
  fmt::print("\n{:<66} {:>10} {:>10}  (times: {:.2f} of an idle machine's)\n", "Figure", "measured", "limit", slowness);
  int over = 0;
  for (const Limit& limit : limits) over += !Check(limit, reporter.figures, slowness);
  return over ? 1 : 0;
}
