// QelCmdListScreen: the menu of commands, with a column of categories and a column of the chosen one's commands.
//
//   list.Bind(hudIndex);
//   list.Toggle();
//   list.Execute("Town");
#pragma once
#include "kit/singleton.h"
#include "ui/core/kit/layout_screen.h"

class QelCmdListScreen : public Component, public Singleton<QelCmdListScreen> {
 public:
  void Bind(const QelUifBuilder::BuildResult& index);
  void Show();
  void Hide();
  void Toggle();
  bool IsVisible() const { return _window.IsVisible(); }
  void Execute(std::string_view command);

 private:
  using Rows = std::vector<Ref<Node>>;
  void Rebuild();
  void AddRow(Node* list, std::string_view name, bool selected, std::function<void()> tap, Rows& rows, int columns);

  LayoutScreen _window;
  size_t _category = 0;
  Rows _catRows, _cmdRows;
};
