/*
 * Reads a binary glTF file into the tables of a GltfFile. The parser checks the frame of the file,
 * parses its JSON and fills the lists in an order in which each index can be checked against a
 * list whose size is already known. Accessors are checked but not converted: they point into the
 * caller's bytes, which must therefore outlive the GltfFile. ReadFloats and ReadIndices later copy
 * the numbers out. What is broken or unsupported ends in a GltfError, while many missing values
 * just take their defaults.
 */
#include "engine/render/gltf_file.h"

#include <simdjson.h>

#include <bit>

namespace engine {

namespace {

using simdjson::dom::element;

// The numbers are those of OpenGL. 5124 would be the signed 32-bit integer, which glTF doesn't
// allow.
enum Type { I8 = 5120, U8, I16, U16, U32 = 5125, F32 };

size_t SizeOf(int type) {
  switch (type) {
    case I8:
    case U8: return 1;
    case I16:
    case U16: return 2;
    case U32:
    case F32: return 4;
    default: throw GltfError(fmt::format("numbers of the unknown type {}", type));
  }
}

size_t WidthOf(std::string_view shape) {
  constexpr std::pair<std::string_view, size_t> kShapes[] = {
      {"SCALAR", 1}, {"VEC2", 2}, {"VEC3", 3}, {"VEC4", 4}, {"MAT4", 16}};
  // Other shapes, such as MAT2 and MAT3, make the whole file fail, even when nothing uses the
  // accessor.
  for (auto& [name, width] : kShapes)
    if (name == shape) return width;
  throw GltfError(fmt::format("values of the unknown shape \"{}\"", shape));
}

// `count` elements that lie `stride` apart, `taken` numbers of each, to `width` floats each.
template <class N>
void Convert(const std::byte* from, size_t count, size_t stride, size_t taken, bool normalized, float* to,
             size_t width) {
  // The largest value of the type becomes 1: for bytes without a sign, 255 * (1 / 255).
  float scale = normalized ? 1 / float(std::numeric_limits<N>::max()) : 1;
  // Floats beyond the taken ones stay untouched. Three-part colors read with a width of 4 keep the
  // alpha that the caller put there.
  for (; count--; from += stride, to += width)
    for (size_t i = 0; i < taken; ++i) {
      N n;
      // Copied, as the bytes of the file need not be aligned for N.
      std::memcpy(&n, from + i * sizeof n, sizeof n);
      to[i] = float(n) * scale;
    }
}

bool AllFinite(const float* values, size_t count) {
  // Infinities and NaNs are just those floats whose exponent bits are all set. 1.0 is 0x3F800000
  // and passes.
  constexpr uint32_t kExponent = 0x7F800000;
  bool odd = false;
  for (size_t i = 0; i < count; ++i) odd |= (std::bit_cast<uint32_t>(values[i]) & kExponent) == kExponent;
  return !odd;
}

}  // namespace

// Fills a GltfFile from the text part and the data behind it.
class GltfParser {
 public:
  GltfParser(GltfFile& to, std::span<const std::byte> file) : _to(to) {
    // 12 bytes of file header and 8 of the first chunk's header; the size is tested first, so that
    // the words can be read at all.
    if (file.size() < 20 || Word(file, 0) != 0x46546C67) throw GltfError("not a binary glTF file");
    if (Word(file, 4) != 2) throw GltfError(fmt::format("glTF of version {}", Word(file, 4)));
    std::span<const std::byte> text = Chunk(file, 12, 0x4E4F534A);
    // A text of 100 bytes ends at 120, where the header of the data chunk starts.
    size_t next = 20 + text.size();
    // The data chunk may be missing. Then the data is empty, and any view with a length fails
    // later.
    if (next + 8 <= file.size()) _data = Chunk(file, next, 0x004E4942);
    auto parsed = _parser.parse(reinterpret_cast<const char*>(text.data()), text.size());
    if (parsed.error()) throw GltfError(simdjson::error_message(parsed.error()));
    _root = parsed.value_unsafe();
  }

  void Run() {
    // None is supported, so the first entry already ends the reading.
    for (element extension : List(_root, "extensionsRequired"))
      throw GltfError(fmt::format("needs the extension {}", simdjson::minify(extension)));
    // Accessors come before meshes, skins and animations, textures before materials, and materials
    // before meshes, because indices are checked against the finished lists.
    ReadAccessors();
    ReadTextures();
    ReadMaterials();
    ReadMeshes();
    ReadSkinsAndNodes();
    ReadAnimations();
  }

 private:
  static uint32_t Word(std::span<const std::byte> file, size_t at) {
    uint32_t word;
    std::memcpy(&word, file.data() + at, 4);
    return word;
  }
  // The caller makes sure that the 8 bytes of the header exist. The size is compared with what
  // remains, as adding it to the offset could wrap.
  static std::span<const std::byte> Chunk(std::span<const std::byte> file, size_t at, uint32_t kind) {
    size_t size = Word(file, at);
    if (size > file.size() - at - 8) throw GltfError("cut short");
    if (Word(file, at + 4) != kind) throw GltfError("its parts have the wrong order");
    return file.subspan(at + 8, size);
  }

  // ---- Values of the text. Missing ones and those of another kind are the default.
  template <class T>
  static T Get(element in, std::string_view key, T otherwise) {
    T value;
    // simdjson returns an error code, which is true on failure; value is only read after success.
    return in[key].get(value) ? otherwise : value;
  }
  static std::string Text(element in, std::string_view key) { return std::string(Get<std::string_view>(in, key, "")); }
  static float Number(element in, std::string_view key, float otherwise) {
    auto value = float(Get<double>(in, key, otherwise));
    // Tested after narrowing: 1e300 is a fine double but becomes infinite as a float.
    if (!std::isfinite(value)) throw GltfError(fmt::format("\"{}\" is no number", key));
    return value;
  }
  // Negative numbers and those written with a fraction are no uint64_t and count as 0.
  static size_t Size(element in, std::string_view key) { return size_t(Get<uint64_t>(in, key, 0)); }
  template <size_t N>
  static std::array<float, N> Numbers(element in, std::string_view key, std::array<float, N> values) {
    // Missing entries at the end keep their defaults and surplus ones are ignored: [2, 3] for a
    // scale gives 2, 3, 1. Values too large for a float become 0 instead of an error.
    size_t i = 0;
    for (element e : List(in, key))
      if (double v; i < N && !e.get(v)) values[i++] = std::isfinite(float(v)) ? float(v) : 0.f;
    return values;
  }
  static std::vector<element> List(element in, std::string_view key) {
    simdjson::dom::array list;
    // The elements are light handles into the parser's document. A missing list is an empty one,
    // so loops over it do nothing.
    return in[key].get(list) ? std::vector<element>() : std::vector<element>(list.begin(), list.end());
  }
  static int Checked(int64_t index, size_t limit, std::string_view what) {
    // The sign is tested before the cast, which would turn -1 into a huge number.
    if (index < 0 || uint64_t(index) >= limit) throw GltfError(fmt::format("\"{}\" {} of {}", what, index, limit));
    return int(index);
  }
  // The number of something that must exist; -1 when not given.
  static int Index(element in, std::string_view key, size_t limit) {
    int64_t index;
    return in[key].get(index) ? -1 : Checked(index, limit, key);
  }
  static std::vector<int> Indices(element in, std::string_view key, size_t limit) {
    std::vector<int> all;
    for (element e : List(in, key))
      if (int64_t index; !e.get(index)) all.push_back(Checked(index, limit, key));
    return all;
  }

  // ---- The lists
  void ReadAccessors() {
    for (element v : List(_root, "bufferViews")) {
      size_t offset = Size(v, "byteOffset"), length = Size(v, "byteLength");
      // Buffer 0 is the data chunk of this file; others would need further files.
      if (Size(v, "buffer") != 0) throw GltfError("data outside the file");
      // Testing the offset first keeps the subtraction from wrapping below zero.
      if (offset > _data.size() || length > _data.size() - offset) throw GltfError("data beyond the file's end");
      _views.push_back({_data.subspan(offset, length), Size(v, "byteStride")});
    }
    size_t total = 0;
    for (element a : List(_root, "accessors")) {
      GltfFile::Accessor made{.count = Size(a, "count"),
                              .width = WidthOf(Get<std::string_view>(a, "type", "")),
                              .type = int(Get<int64_t>(a, "componentType", 0)),
                              .normalized = Get(a, "normalized", false)};
      if (!a["sparse"].error()) throw GltfError("sparse accessors are not supported");
      size_t size = SizeOf(made.type) * made.width;
      int view = Index(a, "bufferView", _views.size());
      // Without a view an accessor can claim any count, so the sum over all of them is limited. As
      // the count is tested first, the product stays at or below 2^24 * 16 and can't overflow.
      if (made.count > kMostValues || (total += made.count * made.width) > kMostValues)
        throw GltfError("too much data");
      if (view >= 0) SetData(made, _views[size_t(view)], Size(a, "byteOffset"), size);
      // Every accessor gets its entry, even one without data, since the others refer to it by its
      // position.
      _to._accessors.push_back(made);
    }
  }

  struct View {
    std::span<const std::byte> data;
    size_t stride;
  };
  static void SetData(GltfFile::Accessor& to, const View& view, size_t offset, size_t size) {
    // A stride of 0 means that the elements are packed.
    to.stride = view.stride ? view.stride : size;
    size_t room = offset <= view.data.size() ? view.data.size() - offset : 0;
    // The last element needs only its own size, not a full stride: 3 elements of 12 bytes with a
    // stride of 16 take 2 * 16 + 12 = 44 bytes. The limit on the stride keeps the product from
    // overflowing.
    if (to.count && (size > room || to.stride > kMostValues || (to.count - 1) * to.stride > room - size))
      throw GltfError("values beyond their data");
    if (to.count) to.data = view.data.data() + offset;
  }

  void ReadTextures() {
    std::vector<GltfFile::Texture> images;
    for (element i : List(_root, "images")) {
      int view = Index(i, "bufferView", _views.size());
      images.push_back({Text(i, "name"), view < 0 ? std::span<const std::byte>() : _views[size_t(view)].data});
    }
    auto samplers = List(_root, "samplers");
    for (element t : List(_root, "textures")) {
      int image = Index(t, "source", images.size());
      // A texture without an image still takes its place in the list, so the indices of the
      // materials stay right.
      auto& texture = _to.textures.emplace_back(image < 0 ? GltfFile::Texture() : images[size_t(image)]);
      if (int sampler = Index(t, "sampler", samplers.size()); sampler >= 0)
        ReadSampler(samplers[size_t(sampler)], texture);
    }
  }

  static void ReadSampler(element sampler, GltfFile::Texture& to) {
    constexpr int64_t kNearest = 9728;
    constexpr int64_t kClamp = 33071;
    constexpr int64_t kMirror = 33648;
    auto wrap = [&](std::string_view key) {
      // A missing number is 0, which falls through to Repeat; a missing filter ends as Bilinear in
      // the same way.
      auto number = Get<int64_t>(sampler, key, 0);
      return number == kClamp ? Wrap::Clamp : number == kMirror ? Wrap::Mirror : Wrap::Repeat;
    };
    to.wrapU = wrap("wrapS");
    to.wrapV = wrap("wrapT");
    to.filter = Get<int64_t>(sampler, "magFilter", 0) == kNearest ? Filter::Nearest : Filter::Bilinear;
  }

  void ReadMaterials() {
    using Alpha = GltfFile::Material::Alpha;
    for (element m : List(_root, "materials")) {
      auto& made = _to.materials.emplace_back();
      made.name = Text(m, "name");
      if (element surface; !m["pbrMetallicRoughness"].get(surface)) {
        auto [r, g, b, a] = Numbers<4>(surface, "baseColorFactor", {1, 1, 1, 1});
        made.color = {r, g, b, a};
        if (element texture; !surface["baseColorTexture"].get(texture))
          made.texture = Index(texture, "index", _to.textures.size());
      }
      auto alpha = Get<std::string_view>(m, "alphaMode", "OPAQUE");
      // Unknown modes count as opaque.
      made.alpha = alpha == "MASK" ? Alpha::Mask : alpha == "BLEND" ? Alpha::Blend : Alpha::Opaque;
      made.cutoff = Number(m, "alphaCutoff", 0.5f);
      made.bothSides = Get(m, "doubleSided", false);
    }
  }

  void ReadMeshes() {
    for (element m : List(_root, "meshes")) {
      auto& mesh = _to.meshes.emplace_back();
      mesh.name = Text(m, "name");
      for (element p : List(m, "primitives")) {
        using Mode = GltfFile::Primitive::Mode;
        auto mode = Get<int64_t>(p, "mode", int64_t(Mode::Triangles));
        // Mode has the file's own numbers, which the cast below relies on.
        if (mode < int64_t(Mode::Triangles) || mode > int64_t(Mode::Fan)) continue;  // points and lines
        GltfFile::Primitive made{.indices = Index(p, "indices", _to._accessors.size()),
                                 .material = Index(p, "material", _to.materials.size()),
                                 .mode = Mode(mode)};
        if (element a; !p["attributes"].get(a)) made.attributes = ReadAttributes(a);
        // Without positions there is nothing to draw. The mesh itself stays, perhaps empty, as
        // nodes refer to it by number.
        if (made.attributes.position >= 0) mesh.primitives.push_back(made);
      }
    }
  }

  GltfFile::Attributes ReadAttributes(element a) {
    auto one = [&](std::string_view name) { return Index(a, name, _to._accessors.size()); };
    GltfFile::Attributes made{one("POSITION"), one("NORMAL"),   one("TEXCOORD_0"),
                              one("COLOR_0"),  one("JOINTS_0"), one("WEIGHTS_0")};
    // Each value belongs to the point with the same number, so the counts must agree. Absent ones
    // are -1 and pass, but values without any positions are an error.
    for (int accessor : {made.normal, made.uv, made.color, made.joints, made.weights})
      if (accessor >= 0 && (made.position < 0 || _to.Count(accessor) != _to.Count(made.position)))
        throw GltfError("points and their values differ in number");
    return made;
  }

  void ReadSkinsAndNodes() {
    auto nodes = List(_root, "nodes");
    // Skins name nodes and nodes name skins. The length of the node list is known beforehand, so
    // the skins can be read first.
    for (element s : List(_root, "skins"))
      _to.skins.push_back({Indices(s, "joints", nodes.size()), Index(s, "inverseBindMatrices", _to._accessors.size())});
    for (element n : nodes) {
      auto& made = _to.nodes.emplace_back();
      made.name = Text(n, "name");
      if (made.name.empty()) made.name = fmt::format("Node{}", _to.nodes.size() - 1);  // clips find nodes by name
      made.children = Indices(n, "children", nodes.size());
      made.mesh = Index(n, "mesh", _to.meshes.size());
      made.skin = Index(n, "skin", _to.skins.size());
      ReadPlace(n, made);
    }
    // The first parent replaces a negative number; a second one finds the first there. A child
    // that is listed twice by the same node fails too.
    for (size_t i = 0; i < _to.nodes.size(); ++i)
      for (int child : _to.nodes[i].children)
        if (std::exchange(_to.nodes[size_t(child)].parent, int(i)) >= 0) throw GltfError("a node with two parents");
    for (size_t i = 0; i < _to.nodes.size(); ++i)
      if (_to.nodes[i].parent < 0) _to.roots.push_back(int(i));
    CheckDepth();
  }

  static void ReadPlace(element n, GltfFile::Node& to) {
    auto [x, y, z] = Numbers<3>(n, "translation", {0, 0, 0});
    auto [sx, sy, sz] = Numbers<3>(n, "scale", {1, 1, 1});
    auto [qx, qy, qz, qw] = Numbers<4>(n, "rotation", {0, 0, 0, 1});
    to.pos = {x, y, z};
    to.scale = {sx, sy, sz};
    // The file has w last, glm's constructor takes it first.
    to.rot = Quat(qw, qx, qy, qz);
    // A matrix, when given, replaces all three values above.
    if (n["matrix"].error()) return;
    auto m = Numbers<16>(n, "matrix", {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1});
    // The matrix lies column by column: each fourth number is skipped here, and 12 to 14 are the
    // position.
    glm::mat3 turn(m[0], m[1], m[2], m[4], m[5], m[6], m[8], m[9], m[10]);
    to.pos = {m[12], m[13], m[14]};
    // The lower bound keeps the division below from hitting zero when an axis is flattened.
    for (int i = 0; i < 3; ++i) to.scale[i] = std::max(glm::length(turn[i]), 1e-6f);
    // A quaternion can't mirror, so the mirroring moves into the scale. For the diagonal -2, 1, 1
    // the scale becomes -2, 1, 1, and dividing the columns by it leaves no rotation.
    if (glm::determinant(turn) < 0) to.scale.x = -to.scale.x;
    for (int i = 0; i < 3; ++i) turn[i] /= to.scale[i];
    to.rot = glm::normalize(glm::quat_cast(turn));
  }

  // Nodes in a ring have no root; those in an endless chain would exhaust whoever walks down.
  void CheckDepth() {
    // Each node has at most one parent by now, so the walk meets it at most once and the count is
    // exact. Nodes 0 and 1 that hold each other give no root: 0 of 2 are reached. The walk keeps
    // its own stack, so a deep chain can't exhaust the program's.
    size_t reached = 0;
    std::vector<std::pair<int, int>> open;
    for (int root : _to.roots) open.emplace_back(root, 0);
    while (!open.empty()) {
      auto [node, depth] = open.back();
      open.pop_back();
      ++reached;
      // Roots have depth 0, so 200 still passes and 201 fails.
      if (depth > kDeepest) throw GltfError("nodes nested too deeply");
      for (int child : _to.nodes[size_t(node)].children) open.emplace_back(child, depth + 1);
    }
    if (reached != _to.nodes.size()) throw GltfError("nodes that hold each other");
  }

  void ReadAnimations() {
    for (element a : List(_root, "animations")) {
      auto& made = _to.animations.emplace_back();
      made.name = Text(a, "name");
      auto samplers = List(a, "samplers");
      for (element c : List(a, "channels")) {
        int sampler = Index(c, "sampler", samplers.size());
        if (element target; sampler >= 0 && !c["target"].get(target))
          AddChannel(made, samplers[size_t(sampler)], target);
      }
      element extras;
      // Both the loop flag and the events live in the extras; without them the defaults stay.
      if (a["extras"].get(extras)) continue;
      if (bool loop; !extras["loop"].get(loop)) made.loop = loop;
      for (element e : List(extras, "events")) made.events.emplace_back(Number(e, "t", 0), Text(e, "name"));
    }
  }

  void AddChannel(GltfFile::Animation& to, element sampler, element target) {
    using C = GltfFile::Channel;
    auto path = Get<std::string_view>(target, "path", ""),
         keys = Get<std::string_view>(sampler, "interpolation", "LINEAR");
    // Other paths, such as the weights of morph targets, are left out without an error.
    if (path != "translation" && path != "rotation" && path != "scale") return;
    C made{Index(target, "node", _to.nodes.size()), Index(sampler, "input", _to._accessors.size()),
           Index(sampler, "output", _to._accessors.size()),
           path == "translation" ? C::Path::Translation
           : path == "rotation"  ? C::Path::Rotation
                                 : C::Path::Scale,
           keys == "STEP"          ? C::Keys::Step
           : keys == "CUBICSPLINE" ? C::Keys::Cubic
                                   : C::Keys::Linear};
    // A channel that lacks its node, times or values is dropped, and the rest of the clip still
    // plays.
    if (made.node >= 0 && made.times >= 0 && made.values >= 0) to.channels.push_back(made);
  }

  static constexpr size_t kMostValues = 1 << 24;
  static constexpr int kDeepest = 200;
  GltfFile& _to;
  std::span<const std::byte> _data;
  // Owns the document that all elements point into, so it has to live as long as they are used.
  simdjson::dom::parser _parser;
  element _root;
  std::vector<View> _views;
};

// The parser is gone after this line; names were copied out of its text before.
GltfFile::GltfFile(std::span<const std::byte> file) { GltfParser(*this, file).Run(); }

// The target must have room for count * width floats and already hold the defaults. Without data
// nothing is written, and those defaults remain.
void GltfFile::ReadFloats(int accessor, float* to, size_t width) const {
  const Accessor& from = _accessors[size_t(accessor)];
  if (!from.data) return;
  size_t taken = std::min(width, from.width);
  auto convert = [&]<class N>(N) { Convert<N>(from.data, from.count, from.stride, taken, from.normalized, to, width); };
  switch (from.type) {
    case I8: return convert(int8_t());
    case U8: return convert(uint8_t());
    case I16: return convert(int16_t());
    case U16: return convert(uint16_t());
    case U32: return convert(uint32_t());
  }
  // Only F32 gets here, as SizeOf refused unknown types while the accessors were read. Packed
  // floats of the wanted width go in one copy.
  if (taken == width && from.stride == width * sizeof(float))
    std::memcpy(to, from.data, from.count * from.stride);
  else
    for (size_t i = 0; i < from.count; ++i)
      std::memcpy(to + i * width, from.data + i * from.stride, taken * sizeof(float));
  // Integers can't be infinite or NaN, so only this path needs the test.
  if (!AllFinite(to, from.count * width)) throw GltfError("a value that is no number");
}

std::vector<uint32_t> GltfFile::ReadIndices(int accessor) const {
  const Accessor& from = _accessors[size_t(accessor)];
  std::vector<uint32_t> indices(from.count);
  size_t size = SizeOf(from.type);
  if (from.data && from.type != F32)
    for (size_t i = 0; i < from.count; ++i) std::memcpy(&indices[i], from.data + i * from.stride, size);
  return indices;
}

}  // namespace engine
