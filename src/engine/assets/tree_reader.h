// TreeReader: makes the objects that template and scene files describe. For sources only: it brings the JSON library.
//
//   {"name":"Shop", "active":false, "layer":5, "rect":{"size":[760,520]},      or "pos", "rot" (degrees), "scale"
//    "components":[{"type":"ZUR", "itemsParent":"/Shop/Items", "icon":"Icons/sword", "enabled":false}],
//    "children":[{"name":"Items"}, {"template":"UI/Common/Frame"}, {"layout":"UI/StateBar/bar",
//        "group":"Group_StateBar"}]}
//
// "/Shop/Items" begins at the file's root; "#1" means the second child. Other texts in fields name assets.
#pragma once
#include "engine/assets/field_reader.h"
#include "engine/scene/node.h"

namespace engine {

class TreeReader {
 public:
  explicit TreeReader(std::string_view file);  // for warnings: each problem is told once per file
  ~TreeReader();                               // frees what Finish didn't hand out

  void Add(simdjson::dom::element root);
  // Now that every object is there, the fields are set, which loads their assets.
  bool FillSome(size_t components);  // true: none is left
  std::vector<Node*> Finish();       // fills the rest. The trees are loose

 private:
  struct Filling {
    Component* component;
    simdjson::dom::object from;
  };
  void Build(simdjson::dom::object, Node* parent);
  Node* Begin(const struct NodeValues&, Node* parent);
  void Allow(const Node& source, int depth);  // throws when a copy of it is more than one file may ask for
  void AddComponents(simdjson::dom::array, Node&);
  Component& Claim(const ComponentClass&, Node&, std::vector<Component*>& spare);
  Node* FindNode(std::string_view path) const;

  FieldReader _reader;
  std::vector<Node*> _roots;
  std::vector<Filling> _fillings;
  size_t _filled = 0;
  int _copied = 0;
};

}  // namespace engine
