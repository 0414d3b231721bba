// The running client's main thread, without drawing. client.txt plays it.
#include "benchmarks/limits.h"

namespace {
const Limits limits{{"client/login", 300ms}};
}
