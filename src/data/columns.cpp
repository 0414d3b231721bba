#include "data/columns.h"

bool Columns::NextRow() {
  _next = 0;
  return _file.NextRow();
}

// Moves to the place of a call that came earlier or was skipped, or adds it at the end.
void Columns::Find(ColumnName name, int number) {
  auto same = [&](const Read& read) { return read.name == name.text && read.number == number; };
  auto found = std::find_if(_reads.begin(), _reads.end(), same);
  if (found == _reads.end()) {
    std::string column = number ? name.text + std::to_string(number) : name.text;
    found = _reads.insert(found, {name.text, number, _file.Column(column)});
  }
  _next = static_cast<size_t>(found - _reads.begin());
}
