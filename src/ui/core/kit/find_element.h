// Finds interface elements below a root, hidden ones too, and says what a tap on them does.
//
//   if (auto name = FindElement<Text>(*_root, "text_name")) name->Set("Maud");
//   EachElement(*_root, "btn_close", [&](Node& button) { OnClick(button, *this, &QelInnScreen::Hide); });
#pragma once
#include "engine/scene/node.h"
#include "engine/ui/controls.h"
#include "kit/engine.h"

enum class By : uint8_t { Id, Name, IdOrName };  // ids are those of QelUiElement, names those of the objects

struct FindOptions {
  By by = By::Id;
  Case fold = Case::Ignore;
  bool self = true;  // the root itself may be meant
};

// The first one, parents before their children.
Ref<Node> FindElement(Node& root, std::string_view key, FindOptions options = {});
std::vector<Ref<Node>> FindElements(Node& root, std::string_view key, FindOptions options = {});

// The first component of that kind on an element so called.
template <class T>
Ref<T> FindElement(Node& root, std::string_view key, FindOptions options = {}) {
  for (auto& element : FindElements(root, key, options))
    if (auto found = element->Get<T>()) return found;
  return nullptr;
}

template <class F>
void EachElement(Node& root, std::string_view id, F f) {
  for (auto& element : FindElements(root, id))
    if (element) f(*element);
}

// Its button, or a new one. It takes touches, also where the element shows nothing.
Button& NeedButton(Node& element);

enum class Tap { MustExist, Make };

// A tap does this and nothing else. An element that is no button is left alone, or made one.
template <class O, class F>
void OnClick(Node& element, O& owner, F handler, Tap tap = Tap::MustExist) {
  auto button = tap == Tap::Make ? &NeedButton(element) : element.Get<Button>().get();
  if (!button) return;
  button->onClick.Clear();
  button->onClick.Add(owner, std::move(handler));
}
