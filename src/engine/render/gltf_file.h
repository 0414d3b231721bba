// A binary glTF 2.0 file as it stands, read and checked: every index in it points at something that is there.
#pragma once
#include "engine/gpu/texture.h"

namespace engine {

// GltfModel throws it too, for what only shows when meshes and clips are made, such as key times
// that run backwards.
struct GltfError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

class GltfFile {
 public:
  explicit GltfFile(std::span<const std::byte> file);

  // Numbers of things in the lists below; -1 = none.
  struct Attributes {
    int position = -1, normal = -1, uv = -1, color = -1, joints = -1, weights = -1;
    // Parts whose six numbers all match share one set of vertices in GltfModel::MakeMesh.
    bool operator==(const Attributes&) const = default;
  };
  struct Primitive {
    Attributes attributes;
    int indices = -1, material = -1;
    // The values are glTF's own numbers for a primitive's mode: 4, 5 and 6.
    enum class Mode { Triangles = 4, Strip, Fan } mode = Mode::Triangles;
  };
  struct Mesh {
    std::string name;
    std::vector<Primitive> primitives;
  };
  struct Node {
    std::string name;
    std::vector<int> children;
    int parent = -1, mesh = -1, skin = -1;
    Vec3 pos{0}, scale{1};
    // w comes first here, so this is no rotation.
    Quat rot{1, 0, 0, 0};
  };
  struct Skin {
    std::vector<int> joints;
    int bindPoses = -1;
  };
  struct Material {
    std::string name;
    Color color;
    int texture = -1;
    enum class Alpha { Opaque, Mask, Blend } alpha = Alpha::Opaque;
    float cutoff = 0.5f;
    bool bothSides = false;
  };
  struct Texture {
    std::string name;
    // A view, not a copy: its bytes must outlive it. When it is empty, GltfModel makes no texture.
    std::span<const std::byte> file;
    Wrap wrapU = Wrap::Repeat;
    Wrap wrapV = Wrap::Repeat;
    Filter filter = Filter::Bilinear;
  };
  struct Channel {
    int node = -1, times = -1, values = -1;
    // GltfModel::MakeTrack casts this straight to ClipTrack::Kind, so both must keep the same
    // order.
    enum class Path { Translation, Rotation, Scale } path;
    enum class Keys { Linear, Step, Cubic } keys = Keys::Linear;
  };
  struct Animation {
    std::string name;
    std::vector<Channel> channels;
    // Without a value, GltfModel::loopsByName decides.
    std::optional<bool> loop;
    std::vector<std::pair<float, std::string>> events;
  };

  std::vector<Mesh> meshes;
  std::vector<Node> nodes;
  std::vector<int> roots;
  std::vector<Skin> skins;
  std::vector<Material> materials;
  std::vector<Texture> textures;
  std::vector<Animation> animations;

  // The number isn't checked here: callers must sort out -1 first.
  size_t Count(int accessor) const { return _accessors[size_t(accessor)].count; }
  // The accessor's elements as floats, `width` of them each; missing ones are 0.
  template <class T>
  std::vector<T> Read(int accessor) const {
    // T must consist of floats alone, since the list is filled as one plain run of them: Vec3
    // gives a width of 3, Mat4 one of 16.
    std::vector<T> values(Count(accessor));
    ReadFloats(accessor, reinterpret_cast<float*>(values.data()), sizeof(T) / sizeof(float));
    return values;
  }
  std::vector<uint32_t> ReadIndices(int accessor) const;

 private:
  friend class GltfParser;
  struct Accessor {
    const std::byte* data = nullptr;  // none: all 0
    size_t count = 0, stride = 0, width = 1;
    int type = 0;
    bool normalized = false;
  };
  void ReadFloats(int accessor, float* to, size_t width) const;
  std::vector<Accessor> _accessors;
};

}  // namespace engine
