/*
 * Wraps GL programs, vertex arrays and uniform buffers, whose GL objects come into being on first
 * use and not in the constructors, so the wrappers can be built before there is a context. A
 * program compiles in Use, after which its uniforms are set by name through a cache of locations.
 * A mesh fills its buffers through Create and Buffer::Set and draws with the index width it was
 * last given. A uniform buffer rotates among fenced copies, so a Set has to be followed by a new
 * Bind. Destructors leave GL alone once the device is closed.
 */
#include <GLES3/gl3.h>

#include <glm/gtc/type_ptr.hpp>

#include "engine/gpu/gpu.h"

namespace engine {

namespace {

// Goes in front because GLSL wants #version before anything else, and because fragment shaders in
// ES have no default precision for floats.
constexpr const char* kHead = "#version 300 es\nprecision highp float;\nprecision highp int;\n";

// Hands GL the head and the source as two strings that it joins. On failure the driver's log, cut
// to 999 characters, travels in the exception.
uint32_t Compile(GLenum kind, const std::string& name, const std::string& source) {
  uint32_t shader = glCreateShader(kind);
  const char* parts[] = {kHead, source.c_str()};
  glShaderSource(shader, 2, parts, nullptr);
  glCompileShader(shader);
  GLint ok = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &ok);
  if (ok) return shader;
  char words[1000] = "";
  glGetShaderInfoLog(shader, sizeof words, nullptr, words);
  throw GpuError(fmt::format("shader {}: {}", name, words));
}

// Into the buffer that is bound, from its start.
void Write(GLenum kind, std::span<const std::byte> data, GLbitfield how) {
  // GL rejects a mapping of zero bytes.
  if (data.empty()) return;
  if (void* memory = glMapBufferRange(kind, 0, GLsizeiptr(data.size()), GL_MAP_WRITE_BIT | how)) {
    std::memcpy(memory, data.data(), data.size());
    glUnmapBuffer(kind);
  }
}

}  // namespace

GpuProgram::GpuProgram(std::string name, std::string vertex, std::string fragment)
    : _name(std::move(name)), _vertex(std::move(vertex)), _fragment(std::move(fragment)) {}

GpuProgram::~GpuProgram() {
  if (_gl && Gpu::IsOpen()) glDeleteProgram(_gl);
}

// Compiles and links on the first call. _gl is set only after a successful link, so after a throw
// the next call tries again.
void GpuProgram::Use() {
  if (!_gl) {
    uint32_t vertex = Compile(GL_VERTEX_SHADER, _name, _vertex),
             fragment = Compile(GL_FRAGMENT_SHADER, _name, _fragment);
    uint32_t program = glCreateProgram();
    glAttachShader(program, vertex);
    glAttachShader(program, fragment);
    glLinkProgram(program);
    for (const uint32_t shader : {vertex, fragment}) {  // the program needs them no longer, and each is large
      glDetachShader(program, shader);
      glDeleteShader(shader);
    }
    GLint ok = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &ok);
    if (!ok) {
      char words[1000] = "";
      glGetProgramInfoLog(program, sizeof words, nullptr, words);
      throw GpuError(fmt::format("program {}: {}", _name, words));
    }
    _gl = program;
  }
  glUseProgram(_gl);
}

// Looks a location up once and remembers it, -1 for unknown names included; glUniform ignores -1,
// which is why those do nothing. Call Use first: without a linked program the lookup also gives
// -1, and that would be remembered.
int GpuProgram::Where(std::string_view name) {
  for (auto& [known, place] : _places)
    if (known == name) return place;
  std::string text(name);
  return _places.emplace_back(text, glGetUniformLocation(_gl, text.c_str())).second;
}

void GpuProgram::Set(std::string_view name, int v) { glUniform1i(Where(name), v); }
void GpuProgram::Set(std::string_view name, float v) { glUniform1f(Where(name), v); }
void GpuProgram::Set(std::string_view name, Vec2 v) { glUniform2f(Where(name), v.x, v.y); }
void GpuProgram::Set(std::string_view name, Vec4 v) { glUniform4f(Where(name), v.x, v.y, v.z, v.w); }
void GpuProgram::Set(std::string_view name, const Mat4& v) {
  glUniformMatrix4fv(Where(name), 1, false, glm::value_ptr(v));
}

// The binding is stored in the program itself, so it outlasts switches to other programs. It needs
// a linked program.
void GpuProgram::SetBlock(const char* name, int binding) {
  uint32_t index = glGetUniformBlockIndex(_gl, name);
  if (index != GL_INVALID_INDEX) glUniformBlockBinding(_gl, index, uint32_t(binding));
}

GpuMesh::GpuMesh(size_t stride, std::vector<VertexPart> parts) : _stride(stride), _parts(std::move(parts)) {}

GpuMesh::~GpuMesh() {
  // Without a device there is no context to delete from. _array stands for all three names, since
  // Create makes them together.
  if (!_array || !Gpu::IsOpen()) return;
  glDeleteVertexArrays(1, &_array);
  glDeleteBuffers(1, &_vertices.gl);
  glDeleteBuffers(1, &_indices.gl);
}

// Leaves the mesh's vertex array bound in either case. The setters depend on this: the index
// buffer binding belongs to the vertex array, so binding one while another mesh's array is current
// would change that mesh.
void GpuMesh::Create() {
  if (_array) return glBindVertexArray(_array);
  glGenVertexArrays(1, &_array);
  glGenBuffers(1, &_vertices.gl);
  glGenBuffers(1, &_indices.gl);
  glBindVertexArray(_array);
  glBindBuffer(GL_ARRAY_BUFFER, _vertices.gl);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices.gl);
  // Each attribute remembers the buffer bound at this moment, so _vertices.gl must keep its name;
  // Buffer::Set only ever replaces the storage behind it.
  for (const VertexPart& p : _parts) {
    auto place = GLuint(p.location);
    auto* offset = reinterpret_cast<const void*>(p.offset);
    glEnableVertexAttribArray(place);
    switch (p.type) {
      case GpuType::Float: glVertexAttribPointer(place, p.count, GL_FLOAT, false, GLsizei(_stride), offset); break;
      case GpuType::Byte:
        glVertexAttribPointer(place, p.count, GL_UNSIGNED_BYTE, true, GLsizei(_stride), offset);
        break;
      case GpuType::Short: glVertexAttribPointer(place, p.count, GL_SHORT, true, GLsizei(_stride), offset); break;
      case GpuType::Integer16:
        glVertexAttribIPointer(place, p.count, GL_UNSIGNED_SHORT, GLsizei(_stride), offset);
        break;
    }
  }
}

// Most meshes are written once and get just the room that they need. One that comes again with more will go on
// changing, so it gets some to spare. While the GPU still reads the last content, the driver swaps in memory that it
// has at hand.
void GpuMesh::Buffer::Set(uint32_t kind, std::span<const std::byte> data) {
  glBindBuffer(kind, gl);
  // Invalidating gives up the old content, so the driver needn't wait for draws that still read
  // it. Empty data ends here too and changes nothing.
  if (data.size() <= capacity) return Write(kind, data, GL_MAP_INVALIDATE_BUFFER_BIT);
  if (!capacity) {
    capacity = data.size();
    return glBufferData(kind, GLsizeiptr(capacity), data.data(), GL_DYNAMIC_DRAW);
  }
  // For example, 1000 bytes first get exactly 1000; 1200 later get 1800, and 1500 after that fit
  // without a new allocation.
  capacity = data.size() + data.size() / 2;
  glBufferData(kind, GLsizeiptr(capacity), nullptr, GL_DYNAMIC_DRAW);
  Write(kind, data, GL_MAP_INVALIDATE_BUFFER_BIT);
}

void GpuMesh::SetVertices(std::span<const std::byte> data) {
  Create();
  _vertices.Set(GL_ARRAY_BUFFER, data);
}

void GpuMesh::SetIndexBytes(std::span<const std::byte> data) {
  Create();
  _indices.Set(GL_ELEMENT_ARRAY_BUFFER, data);
}

void GpuMesh::SetIndices(std::span<const uint16_t> indices) {
  _wide = false;
  SetIndexBytes(std::as_bytes(indices));
}

void GpuMesh::SetIndices(std::span<const uint32_t> indices) {
  _wide = true;
  SetIndexBytes(std::as_bytes(indices));
}

// Skipped draws are not counted. The first index becomes a byte offset: 6 is 24 bytes with wide
// indices and 12 with narrow ones.
void GpuMesh::Draw(size_t first, size_t count, size_t instances) const {
  if (!_array || !count || !Gpu::rasterizes) return;
  glBindVertexArray(_array);
  ++Gpu::drawCalls[size_t(Gpu::drawKind)];
  const GLenum type = _wide ? GL_UNSIGNED_INT : GL_UNSIGNED_SHORT;
  const auto* from = reinterpret_cast<const void*>(first * (_wide ? 4 : 2));
  if (instances == 1) return glDrawElements(GL_TRIANGLES, GLsizei(count), type, from);
  glDrawElementsInstanced(GL_TRIANGLES, GLsizei(count), type, from, GLsizei(instances));
}

GpuBuffer::~GpuBuffer() {
  if (!Gpu::IsOpen()) return;
  for (const Copy& copy : _copies) {
    glDeleteBuffers(1, &copy.gl);
    // The newest copy has no fence yet; glDeleteSync ignores null.
    glDeleteSync(static_cast<GLsync>(copy.lastRead));
  }
}

// The oldest copy if the GPU is done with it; else a new one, or with enough of them the oldest after a wait.
GpuBuffer::Copy GpuBuffer::TakeFreeCopy() {
  constexpr size_t kMostCopies = 8;
  constexpr GLuint64 kLongestWaitNs = 1'000'000'000;
  Copy copy;
  if (!_copies.empty()) {
    const auto fence = static_cast<GLsync>(_copies.front().lastRead);
    const bool mustWait = _copies.size() >= kMostCopies;
    // A mere poll with a zero timeout while there are fewer than eight copies. A real wait must
    // flush, or the fence could sit in the queue unsent; it lasts one second at most.
    const GLenum state =
        glClientWaitSync(fence, mustWait ? GL_SYNC_FLUSH_COMMANDS_BIT : 0, mustWait ? kLongestWaitNs : 0);
    if (mustWait || state != GL_TIMEOUT_EXPIRED) {
      glDeleteSync(fence);
      // The deleted fence is left out, so lastRead is null until the next Set.
      copy = {.gl = _copies.front().gl, .capacity = _copies.front().capacity};
      _copies.erase(_copies.begin());
    }
  }
  if (!copy.gl) glGenBuffers(1, &copy.gl);
  return copy;
}

void GpuBuffer::Set(std::span<const std::byte> data) {
  if (data.empty()) return;
  // The draws since the last Set read the newest copy, so its fence goes in now, behind them. It
  // must precede TakeFreeCopy, which may look at this very copy when it is the only one.
  if (!_copies.empty()) _copies.back().lastRead = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
  Copy copy = TakeFreeCopy();
  glBindBuffer(GL_UNIFORM_BUFFER, copy.gl);
  if (data.size() > copy.capacity) {
    copy.capacity = data.size() + data.size() / 2;
    glBufferData(GL_UNIFORM_BUFFER, GLsizeiptr(copy.capacity), nullptr, GL_DYNAMIC_DRAW);
  }
  // Unsynchronized, as the fence has already taken the place of the driver's own waiting.
  Write(GL_UNIFORM_BUFFER, data, GL_MAP_UNSYNCHRONIZED_BIT);
  _copies.push_back(copy);
}

// Shows the newest copy. A binding made before the last Set still points to an older one. GL wants
// the offset aligned, hence kAlign.
void GpuBuffer::Bind(int binding, size_t offset, size_t size) const {
  if (_copies.empty()) return;
  glBindBufferRange(GL_UNIFORM_BUFFER, GLuint(binding), _copies.back().gl, GLintptr(offset), GLsizeiptr(size));
}

}  // namespace engine
