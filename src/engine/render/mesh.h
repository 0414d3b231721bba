// Mesh: points, triangles and skin weights. Copies share their data, on the GPU too, until one of them writes.
//
//   auto mesh = std::make_shared<Mesh>();
//   mesh->positions = {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}};
//   mesh->SetTriangles(0, {0, 1, 2});               // its front is the side from which it runs clockwise
//   mesh->RecalcNormals();
//   mesh->RecalcBounds();
//   mesh->positions.Edit()[1].y = 2;                // seen in the next frame
#pragma once
#include "engine/assets/asset.h"
#include "engine/base/math.h"

namespace engine {

struct SkinWeight {
  std::array<uint16_t, 4> bone{};
  std::array<float, 4> weight{1, 0, 0, 0};
};

// A list that copies share. Reading is as with std::vector; Edit() gives one of your own to write.
template <class T>
class Stream {
 public:
  Stream() = default;
  Stream(std::vector<T> data) : _data(std::make_shared<std::vector<T>>(std::move(data))), _version(NewId()) {}
  Stream(std::initializer_list<T> data) : Stream(std::vector<T>(data)) {}
  size_t size() const { return _data ? _data->size() : 0; }
  bool empty() const { return size() == 0; }
  const T& operator[](size_t i) const { return (*_data)[i]; }
  const T* begin() const { return _data ? _data->data() : nullptr; }
  const T* end() const { return begin() + size(); }
  std::vector<T>& Edit() {
    if (!_data || _data.use_count() > 1) _data = std::make_shared<std::vector<T>>(begin(), end());
    _version = NewId();
    return *_data;
  }
  uint32_t Version() const { return _version; }  // equal versions, equal content

 private:
  std::shared_ptr<std::vector<T>> _data;
  uint32_t _version = 0;
};

class Mesh : public Asset {
 public:
  static constexpr std::string_view kEndings = ".glb";
  static std::shared_ptr<Mesh> Load(const AssetSource&);  // the file's first
  static std::vector<std::shared_ptr<Mesh>> LoadAll(const AssetSource&);

  Stream<Vec3> positions, normals;
  Stream<Vec2> uvs;
  Stream<Color> colors;
  Stream<SkinWeight> weights;
  Stream<Mat4> bindPoses;                   // per bone; any lengths are allowed, they are checked when drawn
  std::vector<Stream<uint32_t>> triangles;  // per sub-mesh
  Box bounds;

  std::shared_ptr<Mesh> Copy() const;
  void Clear();
  void RecalcNormals();
  void RecalcBounds();
  bool SetTriangles(size_t part, std::vector<uint32_t>);  // refused when an index is out of range
  void DropCpuCopy();  // then Readable() is false; the box stays, and it is still drawn
  bool Readable() const { return _readable; }

  static std::shared_ptr<Mesh> Cube();     // 1 m
  static std::shared_ptr<Mesh> Capsule();  // 2 m high, radius 0.5, origin in the middle
  static std::shared_ptr<Mesh> Plane();    // 10 m wide, facing up
  static std::shared_ptr<Mesh> Quad();     // 1 m, facing -Z

 private:
  friend const struct MeshBuffers& BuffersOf(const Mesh&);
  bool _readable = true;
  mutable std::shared_ptr<struct MeshBuffers> _buffers;
};

}  // namespace engine
