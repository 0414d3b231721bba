// The running client's main thread, with its culling and its GL calls. client.txt plays it.
#include "benchmarks/limits.h"

namespace {
const Limits limits{Limit::Time("client/first_frame"),
                    {"client/intro.longest_frame", 20ms},
                    {"client/login", 300ms},
                    {"client/hall", 600ms},
                    {"client/hall.longest_frame", 33ms},
                    {"client/entry", 1000ms},
                    {"client/entry.longest_frame", 100ms},
                    {"client/dialogue.longest_frame", 33ms},
                    {"client/dialogue_again.longest_frame", 8ms},
                    {"client/zone_change", 150ms},
                    {"client/walking.mean_frame", 1500us},
                    {"client/inventory.longest_frame", 33ms},
                    {"client/inventory_again.longest_frame", 8ms},
                    {"client/chat_100_lines.mean_frame", 2ms},
                    {"client/settings.longest_frame", 33ms},
                    {"client/settings_again.longest_frame", 8ms},
                    {"client/map.longest_frame", 33ms},
                    {"client/map_again.longest_frame", 8ms},
                    {"client/open_hunt_options.longest_frame", 33ms},
                    {"client/open_events.longest_frame", 33ms},
                    {"client/open_daily_reward.longest_frame", 33ms},
                    {"client/open_rank_board.longest_frame", 33ms},
                    {"client/open_rankings.longest_frame", 33ms},
                    {"client/crowd_arrives.longest_frame", 16ms},
                    {"client/crowd_arrives_again.longest_frame", 16ms},
                    {"client/crowd_600.mean_frame", 1.5, "client/crowd_150.mean_frame"}};
}
