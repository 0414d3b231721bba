// Turns layouts into interface elements and finds elements by their ids.
//
//   auto file = QelUifJson::ParseFile(LoadAsset<TextAsset>("UI/CoInn/co_inn")->text);
//   QelUifBuilder::BuildResult ui;
//   if (file) QelUifBuilder::AppendScreenGroup(*file, hudCanvas, ui, "Group_Co_Inn", true);
//   if (auto name = ui.Texts["text_name"]) name->Set("Maud");
#pragma once
#include "engine/base/text.h"
#include "engine/ui/rect.h"
#include "ui/core/uif/uif_file.h"

namespace engine {
class Button;
class InputField;
class Text;
class Texture;
class Toggle;
}  // namespace engine
class QelUiProgress;

namespace QelUifBuilder {

inline constexpr float DesignWidth = 1024, DesignHeight = 768;

// Elements by id, ignoring case. An id that isn't there and an element that is gone read as none.
template <class T>
class ElementMap {
 public:
  Ref<T> operator[](std::string_view id) const {
    auto found = _elements.find(id);
    return found == _elements.end() ? nullptr : found->second;
  }
  void Put(std::string_view id, T& element) { _elements.insert_or_assign(std::string(id), element); }
  void Remove(std::string_view id) {
    if (auto found = _elements.find(id); found != _elements.end()) _elements.erase(found);
  }
  size_t Count() const { return _elements.size(); }

 private:
  FoldMap<Ref<T>> _elements;
};

using TextureMap = FoldMap<std::shared_ptr<Texture>>;  // by name

// The index of a canvas. Of several elements with one id it holds the one furthest down the tree's order.
struct BuildResult {
  Ref<UiRect> Root;
  ElementMap<UiRect> ById;
  ElementMap<Button> Buttons;
  ElementMap<Toggle> Toggles;
  ElementMap<InputField> Inputs;
  ElementMap<Text> Texts;
  ElementMap<QelUiProgress> Progresses;
  TextureMap Textures;

  Ref<Node> Element(std::string_view id) const;  // as an object
};

// ---- Whole layouts

// On a canvas of its own; textures from that folder of the device, or the usual ones. Nothing without a root element.
BuildResult Build(const QelUifFile&, Node& parent, const std::string& textureFolder = "",
                  std::string_view canvasName = "GameCanvas");

// As one group on an existing canvas, in its middle and never larger than the design screen. None without a root
// element.
Ref<UiRect> AppendScreenGroup(const QelUifFile&, Node& canvas, BuildResult&, std::string_view groupId,
                              bool startInactive);
Ref<UiRect> ReplaceScreenGroup(const QelUifFile&, Node& canvas, BuildResult&, std::string_view groupId,
                               bool startInactive);

// The index of elements that are there already.
BuildResult CollectFromHierarchy(Node& root);

// ---- One element with all below it

UiRect& CreateNode(const QelUifNode&, Node& parent, const std::optional<QelUifRegion>& parentRegion, BuildResult&);
void CenterDesignRoot(UiRect&, const std::optional<QelUifRegion>&);
void ApplyInitialVisibility(Node&, std::string_view id);
bool IsToggleId(std::string_view id);

// ---- Textures of layouts

void EnsureDefaultTextures(TextureMap&);
void LoadTextures(const std::string& folder, TextureMap&);
std::shared_ptr<Texture> TryResolveTexture(std::string_view reference,
                                           const TextureMap&);  // none when there is no such one
Rect ToEngineUv(std::span<const float> uv, const Texture*);

// ---- Texts that can be read on any ground

void EnsureTextOutline(Text&);
Color MakeReadableTextColor(Color);
void PolishReadableTexts(Node& root);

}  // namespace QelUifBuilder
