// What each kind of layout element is made of. Only the builder needs these.
#pragma once
#include "ui/core/uif/uif_builder.h"

namespace engine {
class TexImage;
enum class Align : uint8_t;
}  // namespace engine

namespace QelUifBuilder {

TexImage& AddImage(Node&, const QelUifNode&, const TextureMap&);
Text& AddText(Node&, const QelUifNode&);
InputField& AddEdit(Node&, const QelUifNode&, const TextureMap&);
QelUiProgress& AddProgress(Node&, const QelUifNode&, const TextureMap&);
Align ResolveStringAlignment(int32_t style);

// A button or toggle looks like its images with the numbers 0 to 3. All its other children are elements of their own,
// and the texts inside the first image too.
class StateImages {
 public:
  StateImages(const QelUifNode&, const TextureMap&);
  void Show(Node&, bool toggle) const;  // beside its button or toggle
  bool Contains(const QelUifNode& child) const { return std::ranges::find(_used, &child) != _used.end(); }

 private:
  std::shared_ptr<Texture> _texture;
  std::array<Rect, 4> _frames;
  std::vector<const QelUifNode*> _used;
};

}  // namespace QelUifBuilder
