// The client: qel --config FILE [--headless] [--script FILE] [--fixed-step] [--size WxH] [--screenshots FOLDER]
// [--server-port N]
#include "app/wiring.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/loop.h"
#include "kit/engine.h"

namespace {

// Used as the loop's step only when --fixed-step is given; about 0.0333 per step.
constexpr double kFixedStep = 1.0 / 30;

struct Options {
  LoopOptions loop;
  std::string config;
};

// "800x600" splits into "800" and "600". A lone "800" would serve as both width and height, so the
// count of parts is checked too. Zero and negative sizes throw as well.
void TakeSize(std::string_view text, LoopOptions& loop) {
  auto parts = Split(text, "x");
  auto width = Parse<int>(parts.front()), height = Parse<int>(parts.back());
  if (parts.size() != 2 || !width || !height || *width < 1 || *height < 1)
    throw std::runtime_error("--size takes WIDTHxHEIGHT");
  loop.width = *width;
  loop.height = *height;
}

Options Read(std::span<char*> arguments) {
  Options options;
  options.loop.title = "Qelmarch";
  for (size_t i = 1; i < arguments.size(); ++i) {
    std::string name = arguments[i];
    // Advances the loop's own index, so the value is consumed and not read as the next option. An
    // option at the very end throws here.
    auto value = [&] {
      if (++i == arguments.size()) throw std::runtime_error(name + " lacks its value");
      return std::string(arguments[i]);
    };
    if (name == "--headless")
      options.loop.headless = true;
    else if (name == "--fixed-step")
      options.loop.fixedStep = kFixedStep;
    else if (name == "--config")
      options.config = value();
    else if (name == "--script")
      options.loop.script = value();
    else if (name == "--screenshots")
      options.loop.screenshots = value();
    else if (name == "--size")
      TakeSize(value(), options.loop);
    else if (name == "--server-port")
      options.loop.serverPort = Parse<int>(value()).value_or(0);
    else
      throw std::runtime_error("unknown option " + name);
  }
  // Checked after the loop, so the options may come in any order.
  if (options.config.empty()) throw std::runtime_error("--config FILE is missing");
  return options;
}

}  // namespace

int main(int count, char** arguments) {
  try {
    Options options = Read({arguments, size_t(count)});
    // The configuration is loaded and wired before the loop starts on "Splash". An exception from
    // any of these steps is logged and ends in exit code 2.
    Wire(ClientConfig::Load(options.config));
    return RunLoop(options.loop, "Splash");
  } catch (const std::exception& error) {
    LogError(error.what());
    return 2;
  }
}
