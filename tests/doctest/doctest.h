// Found before the library's own header, so that failed checks print C strings as text and not as pointers.
// DOCTEST_CONFIG_TREAT_CHAR_STAR_AS_STRING would do that, but does not compile in Debian 12's version.
#pragma once
#include_next <doctest/doctest.h>

template <>
struct doctest::StringMaker<const char*> {
  static String convert(const char* text) { return text ? text : "null"; }
};
