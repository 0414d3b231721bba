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
                    {"client/inn.longest_frame", 33ms},
                    {"client/warehouse.longest_frame", 33ms},
                    {"client/warehouse_again.longest_frame", 8ms},
                    {"client/vip_warehouse.longest_frame", 33ms},
                    {"client/vip_warehouse_again.longest_frame", 8ms},
                    {"client/zone_change", 150ms},
                    {"client/walking.mean_frame", 1500us},
                    {"client/inventory.longest_frame", 33ms},
                    {"client/inventory_again.longest_frame", 8ms},
                    {"client/book.longest_frame", 33ms},
                    {"client/book_again.longest_frame", 8ms},
                    {"client/sheet.longest_frame", 33ms},
                    {"client/sheet_again.longest_frame", 8ms},
                    {"client/party_board.longest_frame", 33ms},
                    {"client/party_board_again.longest_frame", 8ms},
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
                    {"client/open_stall_choice.longest_frame", 33ms},
                    {"client/open_selling_stall.longest_frame", 33ms},
                    {"client/reopen_selling_stall.longest_frame", 8ms},
                    {"client/open_buying_stall.longest_frame", 33ms},
                    {"client/open_buying_search.longest_frame", 33ms},
                    {"client/reopen_buying_search.longest_frame", 8ms},
                    {"client/crowd_arrives.longest_frame", 16ms},
                    {"client/crowd_arrives_again.longest_frame", 16ms},
                    {"client/crowd_600.mean_frame", 1.5, "client/crowd_150.mean_frame"}};
}

namespace {
// square.txt. A phone's core is some four times slower, and has 16 ms.
const Limits square{{"client/square.median_frame", 4ms},       {"client/square.p99_frame", 8ms},
                    {"client/square.resident_megabytes", 600}, Limit::Time("client/square.network"),
                    Limit::Time("client/square.update"),       Limit::Time("client/square.animation"),
                    Limit::Time("client/square.physics"),      Limit::Time("client/square.culling"),
                    Limit::Time("client/square.drawing"),      Limit::Time("client/square.interface"),
                    Limit::Count("client/square.draw_calls")};
}  // namespace
