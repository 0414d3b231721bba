#include "data/columns.h"

bool Columns::NextRow() {
  _next = 0;
  return _file.NextRow();
}

// Moves to the place of a call that came earlier or was left out, or adds it at the end.
const Columns::Read& Columns::Find(ColumnName name, int number) {
  auto same = [&](const Read& read) { return read.name == name.text && read.number == number; };
  _next = static_cast<size_t>(std::find_if(_reads.begin(), _reads.end(), same) - _reads.begin());
  if (_next == _reads.size()) {
    std::string column = number ? name.text + std::to_string(number) : name.text;
    _reads[--_next] = {name.text, number, &_file[column]};
    _reads.emplace_back();
  }
  return _reads[_next];
}
