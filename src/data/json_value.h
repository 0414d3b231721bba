// One value of a table row, as it stands in the table's text.
#pragma once

enum class JSONValueType : uint8_t { JSON_NULL, JSON_BOOL, JSON_NUMBER, JSON_STRING, JSON_ARRAY, JSON_OBJECT };

/// Reads never fail and never convert between kinds: a value of another kind gives the default. A text stays in the
/// table's text until it is asked for, so a value is valid as long as its row is the current one.
struct JSONValue {
  JSONValueType type = JSONValueType::JSON_NULL;
  bool present = false;  // the row has the column, if only with null
  bool plain = false;    // a text in ASCII without escapes
  uint32_t size = 0;     // bytes of a text without its quotes, of an array or object with its brackets
  union {
    double number = 0;
    const char* text;
    bool truth;
  };

  bool GetBool(bool otherwise = false) const { return type == JSONValueType::JSON_BOOL ? truth : otherwise; }
  int32_t GetInt(int32_t otherwise = 0) const { return IsNumber() ? DoubleToInt(number) : otherwise; }
  uint32_t GetUInt(uint32_t otherwise = 0) const { return IsNumber() ? DoubleToUInt(number) : otherwise; }
  float GetFloat(float otherwise = 0) const { return IsNumber() ? static_cast<float>(number) : otherwise; }
  double GetDouble(double otherwise = 0) const { return IsNumber() ? number : otherwise; }
  std::string GetString(std::string_view otherwise = {}) const;
  std::vector<JSONValue> GetArray() const;
  std::map<std::string, JSONValue> GetObject() const;
  std::string ToString() const;  // of any kind
  bool IsNumber() const { return type == JSONValueType::JSON_NUMBER; }

  /// Towards zero. What doesn't fit gives the smallest number.
  static int32_t DoubleToInt(double x) {
    return x > -2147483649.0 && x < 2147483648.0 ? static_cast<int32_t>(x) : INT32_MIN;
  }
  static int64_t DoubleToLong(double x) { return x > -0x1p63 && x < 0x1p63 ? static_cast<int64_t>(x) : INT64_MIN; }
  /// The low 32 bits of the whole number, so -1 gives 4294967295.
  static uint32_t DoubleToUInt(double x) { return static_cast<uint32_t>(DoubleToLong(x)); }
};

/// What the text between the quotes of a JSON string means: escapes replaced, bytes that are no UTF-8 as U+FFFD.
std::string DecodeJsonText(std::string_view text);
