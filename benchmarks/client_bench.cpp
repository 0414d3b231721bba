// The running client's main thread, with its culling and its GL calls. The scripts beside this file play it.
#include "benchmarks/limits.h"

namespace {

const Limits wayIn{Limit::Time("client/first_frame"),
                   {"client/intro.longest_frame", 20ms},
                   {"client/login", 300ms},
                   {"client/hall", 600ms},
                   {"client/hall.longest_frame", 33ms},
                   {"client/entry", 1000ms},
                   {"client/entry.longest_frame", 100ms},
                   {"client/zone_change", 150ms},
                   {"client/walking.mean_frame", 1500us},
                   {"client/crowd_arrives.longest_frame", 16ms},
                   {"client/crowd_arrives_again.longest_frame", 16ms},
                   {"client/crowd_600.mean_frame", 1.5, "client/crowd_150.mean_frame"}};

const Limits windows{{"client/window/*.first.longest_frame", 33ms},
                     {"client/window/*.again.longest_frame", 8ms},
                     {"client/search_sorted.longest_frame", 33ms}};

const Limits hud{Limit::Beyond("client/fight.mean_frame", "client/fight_without_hud.mean_frame", 1ms),
                 Limit::Beyond("client/fight_with_chat.mean_frame", "client/fight_without_hud.mean_frame", 2ms),
                 Limit::Time("client/fight_with_chat.longest_frame")};

// Maps are large on phones, and the system ends the greediest program first.
const Limits maps{Limit::Count("client/maps.first_bytes"),
                  {"client/maps.fifth_bytes", 1.1, "client/maps.first_bytes"},
                  Limit::Count("client/maps.fifth_megabytes"),
                  {"client/maps.fiftieth_megabytes", 1.1, "client/maps.fifth_megabytes"}};

// A phone's core is some four times slower, and has 16 ms.
const Limits square{{"client/square.median_frame", 4ms},       {"client/square.p99_frame", 8ms},
                    {"client/square.resident_megabytes", 600}, Limit::Time("client/square.network"),
                    Limit::Time("client/square.update"),       Limit::Time("client/square.animation"),
                    Limit::Time("client/square.physics"),      Limit::Time("client/square.culling"),
                    Limit::Time("client/square.drawing"),      Limit::Time("client/square.interface"),
                    {"client/square.draw_calls", 450},         Limit::Count("client/square.draw_calls.*"),
                    Limit::Count("client/square.effects")};

}  // namespace
