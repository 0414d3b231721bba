// The chosen row of a list of people. It stays with the person when the list is replaced or sorted.
//
//   _selection.Choose(index);            // on a tap
//   _selection.Follow(clan.Members);     // before the list is drawn
//   if (!_selection.Name().empty()) Expel(_selection.Name());
#pragma once

class NameSelection {
 public:
  // Whoever stands at that place in the next list that is long enough.
  void Choose(int index) {
    _index = index;
    _name.clear();
  }
  void Clear() { Choose(-1); }

  // Nobody is chosen once the name has left the list.
  template <class Rows>
  void Follow(const Rows& rows) {
    if (_name.empty()) {
      if (_index >= 0 && _index < std::ssize(rows)) _name = rows[size_t(_index)].Name;
      return;
    }
    const auto found = std::ranges::find_if(rows, [&](const auto& row) { return row.Name == _name; });
    if (found == rows.end()) return Clear();
    _index = int(found - rows.begin());
  }

  int Index() const { return _index; }
  bool Is(size_t index) const { return _index == int(index); }
  const std::string& Name() const { return _name; }  // empty: nobody

 private:
  int _index = -1;
  std::string _name;
};
