// The bodies of byte_buffer.h, which includes this.
#pragma once

namespace wire {

// Moves values between records and message bytes, with one list of fields serving both directions:
// a record's Fields function hands its members to QelRecordIo, which fills or writes them
// depending on Reading(). One chooses the wire form by type at compile time and calls itself for
// arrays, so that what it meets ends in Raw, Text or a nested Fields. Lists go through Rows, which
// when reading trusts the bytes that remain more than the count. On the buffer's side Get fills a
// fresh value, and Put writes each argument through a QelRecordIo in write mode.
template <class T, class... U>
concept OneOf = (std::is_same_v<T, U> || ...);

// An enum counts as a number once it names its width.
template <class T>
concept Code = std::is_enum_v<T> && requires {
  T{std::underlying_type_t<T>{}};
};

// bool isn't in the list, so One can give it a branch of its own.
template <class T>
concept Number =
    Code<T> || OneOf<T, uint8_t, int8_t, uint16_t, int16_t, uint32_t, int32_t, uint64_t, int64_t, float, double>;

template <class T>
constexpr bool kArray = false;
template <class T, size_t N>
constexpr bool kArray<std::array<T, N>> = true;

// The fewest bytes that a value of this type counts for. Arrays multiply, at any depth: three
// texts make 6, four uint32_t make 16.
template <class T>
constexpr size_t LeastBytes() {
  if constexpr (std::is_same_v<T, std::string>) {
    return 2;
  } else if constexpr (kArray<T>) {
    return std::tuple_size_v<T> * LeastBytes<typename T::value_type>();
  } else {
    static_assert(Number<T> || std::is_same_v<T, bool>, "only numbers, texts and arrays of them can be optional");
    return sizeof(T);
  }
}

// The value itself, or the closest that the other type can hold.
template <class To>
constexpr To Nearest(auto value) {
  // Only whole-number targets are clamped; an enum or floating target takes the plain cast. The
  // std::cmp functions compare by value across signs, so -1 for a uint16_t gives 0, where a plain
  // < would see a huge number, and 70000 gives 65535.
  if constexpr (std::is_integral_v<To>) {
    if (std::cmp_less(value, std::numeric_limits<To>::min())) return std::numeric_limits<To>::min();
    if (std::cmp_greater(value, std::numeric_limits<To>::max())) return std::numeric_limits<To>::max();
  }
  return static_cast<To>(value);
}
// The same for a field that takes the value.
constexpr void Fit(auto& field, auto value) { field = Nearest<std::remove_reference_t<decltype(field)>>(value); }

}  // namespace wire

void QelRecordIo::One(auto& field) {
  using T = std::remove_reference_t<decltype(field)>;
  if constexpr (wire::Number<T>) {
    Raw(&field, sizeof field);
  } else if constexpr (std::is_same_v<T, bool>) {
    // Goes through a byte because a bool may hold only 0 or 1, while a sender may put anything
    // there: a 2 that is read becomes true.
    uint8_t byte = field;
    Raw(&byte, 1);
    field = byte != 0;
  } else if constexpr (std::is_same_v<T, std::string>) {
    Text(field);
  } else if constexpr (wire::kArray<T>) {
    // No count goes ahead, since the length is part of the type: both ends must agree on it.
    for (auto& element : field) One(element);
  } else {
    static_assert(
        requires { field.Fields(*this); },
        "no wire type: use one of exact width, or give the record a Fields function");
    field.Fields(*this);
  }
}

template <class Wire, class T>
void QelRecordIo::OneAs(T& field) {
  // When writing, a value too big for the wire type is clamped, not cut: an int of 70000 goes out
  // as 65535 in a uint16_t. When reading, the old field has no say.
  auto value = Reading() ? Wire{} : wire::Nearest<Wire>(field);
  One(value);
  if (Reading()) field = wire::Nearest<T>(value);
}

template <class Count, class Row>
void QelRecordIo::List(std::vector<Row>& rows, size_t bytes) {
  // Clamped, so that the count and the rows agree: of 300 rows with a uint8_t count, 255 is
  // written and Rows stops after 255. When reading, this is just a start value for One to fill.
  auto count = wire::Nearest<Count>(rows.size());
  One(count);
  Rows(rows, count, bytes);
}

template <class Row>
void QelRecordIo::Rows(std::vector<Row>& rows, size_t count, size_t bytes) {
  // With no row size given, the whole count is asked of the body up front, at one byte a row. With
  // a size, the list may instead end early, where Has fails.
  if (Reading() && bytes == 0) _body.Ensure(count);
  Rows(rows, count, bytes, [this](Row& row) {
    One(row);
    return true;
  });
}

template <class Row>
void QelRecordIo::Rows(std::vector<Row>& rows, size_t count, size_t bytes, auto row) {
  // Writing takes neither `bytes` nor the answer of `row` into account.
  if (!Reading()) {
    for (size_t i = 0; i < std::min(count, rows.size()); ++i) row(rows[i]);
    return;
  }
  // Every row takes at least a byte, so the message itself bounds the list, whatever its count says.
  const size_t most = std::min(count, _body.Remaining());
  // Reading replaces what the list held; it doesn't add to it.
  rows.clear();
  while (rows.size() < most && Has(bytes)) {
    // The row is read in place at the end of the list. When `row` answers false, that unfinished
    // element is taken off again and the list ends there.
    if (!row(rows.emplace_back())) return rows.pop_back();
  }
}

// A list without a count: reading goes on while `bytes` more are there, and writing puts out every
// row. `bytes` must be above 0 when reading, or Rows would ask Ensure for the largest size_t.
template <class Row>
void QelRecordIo::Rest(std::vector<Row>& rows, size_t bytes) {
  Rows(rows, std::numeric_limits<size_t>::max(), bytes);
}

template <class T>
T QelByteBuffer::Get() {
  T value{};
  Fields(value);
  return value;
}

void QelByteBuffer::Rows(size_t most, size_t bytes, auto row) {
  // Asks for at least one byte a row even when `bytes` is 0, so that a huge `most` can't keep the
  // loop going on an empty buffer.
  for (size_t i = 0; i < most && Has(std::max<size_t>(bytes, 1)); ++i) row();
}

template <class... T>
void QelByteBuffer::Put(T&&... values) {
  // T is plain int only for a temporary such as a literal. A named variable is deduced as int& and
  // passes, which is why naming an int32_t helps.
  static_assert((!std::is_same_v<T, int> && ...),
                "a plain int has no width: write uint8_t{...}, or name an int32_t first");
  (PutOne(values), ...);
}

void QelByteBuffer::PutOne(const auto& value) {
  if constexpr (std::is_convertible_v<decltype(value), std::string_view>) {
    PutText(value);
  } else {
    auto copy = value;  // the list of fields serves both ways, so it wants a record that it could change
    QelRecordIo(*this, QelRecordIo::kWrite)(copy);
  }
}

template <class Count, class Row>
void QelRowList<Count, Row>::Fields(QelRecordIo& io) {
  auto count = static_cast<Count>(rows.size());
  io(count);
  for (Row row : rows) io(row);
}
