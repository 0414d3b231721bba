/*
 * Passes as soon as the test program builds and runs.
 */
#include <doctest/doctest.h>
TEST_CASE("builds") { CHECK(1 == 1); }
