/*
 * Turns the lists of a parsed glTF file into meshes, materials, textures, clips and a tree of
 * nodes, with x reversed on the way. The constructor converts the bind poses and sizes the caches;
 * meshes, materials and textures are then made on first demand and shared, while clips are built
 * anew at each call. MakeNodes builds meshes and materials, then hangs up the nodes, and adds
 * renderers last, because a skin may name joints anywhere in the tree. MeshOf reads the list that
 * Meshes fills, so Meshes must run before it. Large reads are charged to one budget per model.
 */
#include "engine/render/gltf_model.h"

#include "engine/gpu/texture.h"
#include "engine/render/renderer.h"
#include "engine/scene/lifecycle.h"

namespace engine {

namespace {

// The file's space is right-handed: mirrored in x it is ours, and models go on looking along +z.
Vec3 Mirrored(Vec3 v) { return {-v.x, v.y, v.z}; }
// A mirror in x keeps turns about x and reverses those about y and z: a quarter turn about y,
// (0.707, 0, 0.707, 0) with w first, becomes (0.707, 0, -0.707, 0).
Quat Mirrored(Quat q) { return Quat(q.w, q.x, -q.y, -q.z); }
// This is S * m * S, where S scales x by -1: the loop flips the x row, the next step the first
// column. m[0].x is flipped twice and so keeps its sign.
Mat4 Mirrored(Mat4 m) {
  for (int i = 0; i < 4; ++i) m[i].x = -m[i].x;
  m[0] = -m[0];
  return m;
}

// Must agree with what Hang sets on the real nodes, or the boxes made by Bind won't fit the tree.
// The scale needs no mirroring, as it has no direction along its axes.
Mat4 PlaceOf(const GltfFile::Node& n) {
  return glm::translate(Mat4(1), Mirrored(n.pos)) * glm::mat4_cast(glm::normalize(Mirrored(n.rot))) *
         glm::scale(Mat4(1), n.scale);
}

bool NearlyNothing(const Mat4& m) {
  for (int i = 0; i < 4; ++i)
    if (glm::any(glm::greaterThan(glm::abs(m[i] - Mat4(1)[i]), Vec4(1e-4f)))) return false;
  return true;
}

// Adds the values of further points; where some points have none, they get the default.
template <class T>
void Append(Stream<T>& to, std::vector<T> more, size_t before, size_t count) {
  // While no part has had such values, the stream stays empty instead of filling up with defaults.
  if (more.empty() && to.empty()) return;
  more.resize(count);
  if (before == 0) return void(to = std::move(more));
  auto& all = to.Edit();
  // Earlier parts may have lacked these values, so the gap is filled first to keep them in step
  // with the positions. With 100 points before and 50 coloured ones now, 100 default colours go in
  // front and the list ends at 150.
  all.resize(before);
  all.insert(all.end(), more.begin(), more.end());
}

std::string_view StemOf(std::string_view path) {
  // Without a slash rfind gives npos, and npos + 1 is 0, so the whole path stays. Only the last
  // ending goes: "a/cat.v2.glb" gives "cat.v2".
  path = path.substr(path.rfind('/') + 1);
  return path.substr(0, path.rfind('.'));
}

// glTF ignores the transform of a skinned mesh's node, so it is made to stand at the model's root.
void PutAtRoot(Node& node) {
  // The parent's inverse becomes the node's own transform, so the two cancel out. It has to be
  // taken apart for that: the lengths of the columns are the scale, and the columns divided by
  // them are the rotation.
  Mat4 back = glm::inverse(node.Parent()->World());
  Vec3 scale(glm::length(Vec3(back[0])), glm::length(Vec3(back[1])), glm::length(Vec3(back[2])));
  node.SetPos(Vec3(back[3]));
  node.SetRot(glm::normalize(
      glm::quat_cast(glm::mat3(Vec3(back[0]) / scale.x, Vec3(back[1]) / scale.y, Vec3(back[2]) / scale.z))));
  node.SetScale(scale);
}

std::vector<uint32_t> AsTriangles(std::vector<uint32_t> indices, GltfFile::Primitive::Mode mode) {
  using Mode = GltfFile::Primitive::Mode;
  if (mode == Mode::Triangles) {
    // An incomplete triangle at the end is dropped, 7 indices become 6. MakeMesh walks the result
    // in threes and relies on it.
    indices.resize(indices.size() / 3 * 3);
    return indices;
  }
  std::vector<uint32_t> triangles;
  for (size_t i = 0; i + 2 < indices.size(); ++i) {
    size_t flip = mode == Mode::Strip ? i % 2 : 0;  // every second triangle of a strip runs the other way round
    // A strip 0 1 2 3 gives (0, 1, 2) and (1, 3, 2); a fan gives (0, 1, 2) and (0, 2, 3). Fewer
    // than three indices give nothing.
    triangles.insert(triangles.end(),
                     {indices[mode == Mode::Fan ? 0 : i], indices[i + 1 + flip], indices[i + 2 - flip]});
  }
  return triangles;
}

}  // namespace

GltfModel::GltfModel(const AssetSource& source) : _source(source), _file(source.bytes) {
  for (auto& skin : _file.skins) {
    std::vector<Mat4> poses;
    if (skin.bindPoses >= 0) poses = _file.Read<Mat4>(skin.bindPoses);
    for (Mat4& m : poses) m = Mirrored(m);
    // A skin without poses gets an empty stream too, so that the list can be indexed by skin.
    _bindPoses.emplace_back(std::move(poses));
  }
  // Null textures and materials and empty paths mean "not made yet". The lists keep their sizes
  // from here on, so references into them stay good.
  _textures.resize(_file.textures.size());
  _paths.resize(_file.nodes.size());
  _materials.resize(_file.materials.size() + 1);
}

// A small file may name one large list many times.
void GltfModel::Spend(size_t values) const {
  // About 33.5 million values. The sum is never reset, so each call of Clips() adds to it again.
  // Callers spend before they read, so that too large a list is refused before memory is taken for
  // it.
  constexpr size_t kMost = 1 << 25;
  if ((_spent += values) > kMost) throw GltfError("too much data");
}

// ---- Meshes

std::vector<std::shared_ptr<Mesh>> GltfModel::Meshes() {
  if (!_meshes.empty()) return _meshes;
  for (auto& mesh : _file.meshes) _meshes.push_back(MakeMesh(mesh));
  std::vector<bool> bound(_meshes.size());
  for (auto& node : _file.nodes)
    if (node.mesh >= 0 && node.skin >= 0 && !bound[size_t(node.mesh)]) {
      // The first skinned node binds the shared mesh itself. Nodes that use it with another skin
      // get a copy from MeshOf.
      bound[size_t(node.mesh)] = true;
      Bind(*_meshes[size_t(node.mesh)], node.skin);
    }
  return _meshes;
}

std::shared_ptr<Mesh> GltfModel::MakeMesh(const GltfFile::Mesh& from) {
  auto mesh = std::make_shared<Mesh>();
  mesh->name = from.name;
  std::vector<std::pair<GltfFile::Attributes, uint32_t>> known;  // primitives may share their vertices
  for (auto& part : from.primitives) {
    auto found = std::ranges::find(known, part.attributes, &std::pair<GltfFile::Attributes, uint32_t>::first);
    // The number of the part's first vertex in the joined mesh. After a part of 100 points, index
    // 3 of the next one becomes 103; a part with known attributes reuses the earlier start and
    // adds no vertices.
    uint32_t first = found == known.end() ? uint32_t(mesh->positions.size()) : found->second;
    if (found == known.end()) {
      known.emplace_back(part.attributes, first);
      AddVertices(*mesh, part.attributes);
    }
    size_t count = _file.Count(part.indices >= 0 ? part.indices : part.attributes.position);
    Spend(count);
    std::vector<uint32_t> indices;
    if (part.indices >= 0) indices = _file.ReadIndices(part.indices);
    // A part without an index list uses its points in their order.
    if (part.indices < 0)
      for (uint32_t i = 0; i < count; ++i) indices.push_back(i);
    indices = AsTriangles(std::move(indices), part.mode);
    for (uint32_t& c : indices) c += first;
    // Mirroring turns every triangle's winding round; swapping two corners turns it back, so that
    // front faces stay front faces.
    for (size_t i = 0; i < indices.size(); i += 3) std::swap(indices[i + 1], indices[i + 2]);
    // Each primitive gets a triangle list of its own, in file order, which Dress relies on when it
    // lines up the materials.
    if (!mesh->SetTriangles(mesh->triangles.size(), std::move(indices)))
      throw GltfError("a triangle without its points");
  }
  // One part without normals is enough, since Append may have given its points mere defaults.
  if (std::ranges::any_of(from.primitives, [](auto& part) { return part.attributes.normal < 0; }))
    mesh->RecalcNormals();
  mesh->RecalcBounds();
  return mesh;
}

void GltfModel::AddVertices(Mesh& mesh, const GltfFile::Attributes& from) {
  size_t before = mesh.positions.size(), count = _file.Count(from.position);
  // A flat charge per point, whichever attributes there are.
  Spend(count * 16);
  auto read = [&]<class T>(int accessor, std::type_identity<T>) {
    return accessor < 0 ? std::vector<T>() : _file.Read<T>(accessor);
  };
  auto positions = _file.Read<Vec3>(from.position), normals = read(from.normal, std::type_identity<Vec3>());
  for (Vec3& p : positions) p.x = -p.x;
  for (Vec3& n : normals) n.x = -n.x;
  auto uvs = read(from.uv, std::type_identity<Vec2>());
  // glTF counts v from the top of the image: 0.25 becomes 0.75.
  for (Vec2& uv : uvs) uv.y = 1 - uv.y;
  std::vector<Color> colors = read(from.color, std::type_identity<Color>());
  std::vector<SkinWeight> weights;
  if (from.joints >= 0 && from.weights >= 0) {
    auto joints = _file.Read<Vec4>(from.joints), shares = _file.Read<Vec4>(from.weights);
    weights.resize(count);
    for (size_t i = 0; i < count; ++i)
      for (int j = 0; j < 4; ++j) {
        // The joint numbers arrive as floats. Converting one that doesn't fit into 16 bits would
        // be undefined, hence the clamp first.
        weights[i].bone[size_t(j)] = uint16_t(glm::clamp(joints[i][j], 0.f, 65535.f));
        weights[i].weight[size_t(j)] = shares[i][j];
      }
  }
  Append(mesh.positions, std::move(positions), before, count);
  Append(mesh.normals, std::move(normals), before, count);
  Append(mesh.uvs, std::move(uvs), before, count);
  Append(mesh.colors, std::move(colors), before, count);
  Append(mesh.weights, std::move(weights), before, count);
}

// The box of a skinned mesh is that of its rest pose, which isn't always the pose it was bound in.
void GltfModel::Bind(Mesh& mesh, int skin) {
  mesh.bindPoses = _bindPoses[size_t(skin)];
  if (mesh.weights.empty()) return;
  std::vector<Mat4> bones;
  auto& joints = _file.skins[size_t(skin)].joints;
  Spend(mesh.positions.size() + joints.size() * 16);
  // Each matrix takes a point from where it was bound to where the joint rests. A joint without a
  // bind pose counts as bound at the origin.
  for (size_t i = 0; i < joints.size(); ++i)
    bones.push_back(RestPlace(joints[i]) * (i < mesh.bindPoses.size() ? mesh.bindPoses[i] : Mat4(1)));
  // Rest and bind pose agree, so the box from MakeMesh already fits.
  if (std::ranges::all_of(bones, NearlyNothing)) return;
  mesh.bounds = {};
  for (size_t i = 0; i < mesh.positions.size(); ++i) {
    Vec4 at(0), from(mesh.positions[i], 1);
    for (size_t j = 0; j < 4; ++j)
      if (float share = mesh.weights[i].weight[j]; share > 0)
        at += (mesh.weights[i].bone[j] < bones.size() ? bones[mesh.weights[i].bone[j]] * from : from) * share;
    // With ordinary transforms w adds up to the sum of the shares, so the division evens out
    // weights that don't make 1: 0.5 and 0.3 give 0.8. A point without any share stays where it
    // is.
    mesh.bounds.Add(at.w > 0 ? Vec3(at) / at.w : mesh.positions[i]);
  }
}

std::shared_ptr<Mesh> GltfModel::MeshOf(const GltfFile::Node& node) {
  auto mesh = _meshes[size_t(node.mesh)];
  // The stream's version tells whether the mesh is already bound to this skin. Otherwise a copy is
  // bound, so that the other nodes keep their poses and box.
  if (node.skin < 0 || mesh->bindPoses.Version() == _bindPoses[size_t(node.skin)].Version()) return mesh;
  mesh = mesh->Copy();
  Bind(*mesh, node.skin);
  return mesh;
}

// ---- Materials

std::vector<std::shared_ptr<Material>> GltfModel::Materials() {
  std::vector<std::shared_ptr<Material>> all;
  for (size_t i = 0; i < _file.materials.size(); ++i) all.push_back(MaterialOf(int(i)));
  return all;
}

std::shared_ptr<Material> GltfModel::MaterialOf(int index) {
  // A reference into the cache: filling it below is what makes later calls share the material. -1
  // goes to the extra last slot.
  auto& material = index < 0 ? _materials.back() : _materials[size_t(index)];
  if (!material) material = MakeMaterial(index < 0 ? GltfFile::Material() : _file.materials[size_t(index)]);
  return material;
}

std::shared_ptr<Material> GltfModel::MakeMaterial(const GltfFile::Material& from) {
  auto m = Material::Make("Standard");
  m->name = from.name;
  m->Set("_Color", from.color);
  if (from.texture >= 0) m->Set("_MainTex", TextureOf(from.texture));
  if (from.bothSides) m->Set("_Cull", 0.f);
  if (from.alpha == GltfFile::Material::Alpha::Mask) {
    m->SetKeyword("_ALPHATEST_ON", true);
    m->Set("_Mode", 1.f);
    m->Set("_Cutoff", from.cutoff);
    // Has to come after Make, which sets the queue to the shader's own.
    m->queue = 2450;
  }
  if (from.alpha == GltfFile::Material::Alpha::Blend) {
    m->Set("_Mode", 2.f);
    m->Set("_SrcBlend", 5.f);
    m->Set("_DstBlend", 10.f);
    m->Set("_ZWrite", 0.f);
    m->queue = 3000;
  }
  return m;
}

std::shared_ptr<Texture> GltfModel::TextureOf(int index) {
  auto& texture = _textures[size_t(index)];
  auto& from = _file.textures[size_t(index)];
  if (texture || from.file.empty()) return texture;
  // Everything but the bytes is taken over from the model's source, so the embedded image loads
  // like a file of its own.
  AssetSource inside = _source;
  inside.bytes = from.file;
  texture = Texture::Load(inside);
  texture->name = from.name;
  texture->wrap = from.wrapU;
  if (from.wrapV != from.wrapU) texture->wrapV = from.wrapV;
  texture->filter = from.filter;
  return texture;
}

// ---- Clips

const std::string& GltfModel::PathOf(int node) const {
  std::string& path = _paths[size_t(node)];
  auto& from = _file.nodes[size_t(node)];
  // Names are joined from the top down, as in "Hips/Spine/Head", and each ancestor's path is kept
  // on the way. The root that MakeNodes adds is not part of it.
  if (path.empty()) path = from.parent < 0 ? from.name : PathOf(from.parent) + "/" + from.name;
  return path;
}

std::vector<std::shared_ptr<Clip>> GltfModel::Clips() const {
  std::vector<std::shared_ptr<Clip>> all;
  for (auto& animation : _file.animations) {
    auto& clip = *all.emplace_back(std::make_shared<Clip>());
    clip.name = animation.name;
    // The file's own word comes first, then loopsByName; without either the clip doesn't loop.
    clip.loop = animation.loop.value_or(loopsByName && loopsByName(clip.name));
    for (auto& [time, name] : animation.events) clip.events.push_back({time, name});
    for (auto& channel : animation.channels) {
      if (_file.nodes[size_t(channel.node)].skin >= 0) continue;  // a skinned mesh follows its bones alone
      ClipTrack track = MakeTrack(channel);
      // MakeTrack has checked that the times rise, so the last is the latest. The longest track
      // sets the clip's length.
      if (!track.times.empty()) clip.length = std::max(clip.length, track.times.back());
      clip.tracks.push_back(std::move(track));
    }
  }
  return all;
}

ClipTrack GltfModel::MakeTrack(const GltfFile::Channel& from) const {
  Spend(_file.Count(from.times) + _file.Count(from.values) * 4);
  ClipTrack track{.kind = ClipTrack::Kind(from.path),
                  .steps = from.keys == GltfFile::Channel::Keys::Step,
                  .path = PathOf(from.node)};
  // Many channels may repeat one long path, so its letters are charged too.
  Spend(track.path.size());
  track.times = _file.Read<float>(from.times);
  if (!std::ranges::is_sorted(track.times)) throw GltfError("an animation that runs backwards");
  auto values = _file.Read<Vec4>(from.values);
  // Key 2 of a curve is read at 2 * 3 + 1 = 7, otherwise at 2. The slopes themselves are not kept.
  size_t every = from.keys == GltfFile::Channel::Keys::Cubic ? 3 : 1;  // a curve's values stand between its two slopes
  if (values.size() < track.times.size() * every) throw GltfError("an animation with too few values");
  for (size_t i = 0; i < track.times.size(); ++i) {
    Vec4 v = values[i * every + every / 2];
    // The same mirroring as in Mirrored(), on values that have x first and w last. Scales pass
    // unchanged.
    if (track.kind == ClipTrack::Kind::Position) v.x = -v.x;
    if (track.kind == ClipTrack::Kind::Rotation) {
      v.y = -v.y;
      v.z = -v.z;
    }
    track.values.push_back(v);
  }
  return track;
}

// ---- Nodes

Mat4 GltfModel::RestPlace(int node) const {
  // Worked out from the file's lists, since Meshes needs it before there are nodes. Each parent
  // goes on the left, up to the topmost.
  Mat4 place = PlaceOf(_file.nodes[size_t(node)]);
  for (int above = _file.nodes[size_t(node)].parent; above >= 0; above = _file.nodes[size_t(above)].parent)
    place = PlaceOf(_file.nodes[size_t(above)]) * place;
  return place;
}

Node& GltfModel::MakeNodes() {
  Meshes();
  Materials();  // whatever is broken shows before there is a tree
  Node& root = Lifecycle::MakeLoose(StemOf(_source.path));
  std::vector<Ref<Node>> made(_file.nodes.size());
  for (int index : _file.roots) Hang(index, root, made);
  // A second pass, because Dress looks up joints in `made`, which Hang fills by node number.
  for (size_t i = 0; i < made.size(); ++i)
    if (_file.nodes[i].mesh >= 0) Dress(_file.nodes[i], *made[i], made);
  return root;
}

void GltfModel::Hang(int index, Node& parent, std::vector<Ref<Node>>& made) {
  auto& from = _file.nodes[size_t(index)];
  Node& node = Lifecycle::MakeLoose(from.name, &parent);
  node.SetPos(Mirrored(from.pos));
  node.SetRot(glm::normalize(Mirrored(from.rot)));
  node.SetScale(from.scale);
  made[size_t(index)] = node;
  for (int child : from.children) Hang(child, node, made);
}

void GltfModel::Dress(const GltfFile::Node& from, Node& node, std::span<const Ref<Node>> made) {
  auto mesh = MeshOf(from);
  auto& renderer = static_cast<Renderer&>(
      Lifecycle::AddLoose(node, from.skin >= 0 ? ClassOf<SkinnedRenderer>() : ClassOf<MeshRenderer>()));
  // One material for each primitive, in the order of the mesh's triangle lists.
  for (auto& part : _file.meshes[size_t(from.mesh)].primitives) renderer.shared.push_back(MaterialOf(part.material));
  if (from.skin < 0) return void(static_cast<MeshRenderer&>(renderer).mesh = mesh);

  auto& skinned = static_cast<SkinnedRenderer&>(renderer);
  skinned.mesh = mesh;
  for (int joint : _file.skins[size_t(from.skin)].joints) skinned.bones.push_back(made[size_t(joint)]);
  if (!skinned.bones.empty()) skinned.rootBone = skinned.bones[0];
  // A node with children stays in place, as they would move along with it.
  if (from.children.empty()) PutAtRoot(node);
}

}  // namespace engine
