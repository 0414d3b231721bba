/*
 * Tells PNG and JPEG by their first bytes, takes everything else for TGA, and turns each into RGBA
 * pixels with the bottom row first. Sizes pass through Checked before pixels are allocated, so a
 * few bytes can't ask for a huge image. Errors inside libpng and libjpeg come back by longjmp and
 * become ImageError at the setjmp. WritePng goes the other way and reports failure by its result.
 */
#include "engine/gpu/image_file.h"

#include <jpeglib.h>
#include <png.h>
#include <setjmp.h>
#include <stdio.h>

namespace engine {

namespace {

using Bytes = std::span<const std::byte>;

constexpr int kLargest = 8192;

// The most pixels that one byte of a file can stand for. A tiny file must not claim a huge image.
constexpr int64_t kMostPixelsCompressed = 8 * 1100;  // one bit a pixel, compressed about 1 to 1000
// A packed run spends at least 4 bytes, one for its head and three for a colour, on up to 128
// pixels: 32 pixels a byte.
constexpr int64_t kMostPixelsInRuns = 128 / 4;

// Takes 64 bits so that PNG's unsigned sizes don't turn negative and the product can't overflow.
// For example, a TGA of 100 bytes may have 3200 pixels, so one that claims 64 x 64 = 4096 is
// refused.
glm::ivec2 Checked(int64_t width, int64_t height, Bytes file, int64_t mostPixelsPerByte) {
  if (width <= 0 || height <= 0) throw ImageError("an image without pixels");
  if (width > kLargest || height > kLargest) throw ImageError(fmt::format("an image of {} x {} pixels", width, height));
  if (width * height > std::ssize(file) * mostPixelsPerByte) throw ImageError("cut short");
  return {int(width), int(height)};
}

std::vector<Pixel> Room(glm::ivec2 size) { return std::vector<Pixel>(size_t(size.x) * size_t(size.y)); }

// ---- PNG

bool IsPng(Bytes file) {
  // png_sig_cmp reads eight bytes, so the length is tested first.
  return file.size() >= 8 && png_sig_cmp(reinterpret_cast<png_const_bytep>(file.data()), 0, 8) == 0;
}

// Gives the stored values as they are: gamma and colour profiles are ignored. The library reports errors by longjmp, so
// nothing between a setjmp and its calls has a destructor.
class PngReader {
 public:
  explicit PngReader(Bytes file) : _file(file), _rest(file) {
    // The reader itself is handed over as the error pointer, where Fail finds it. Warnings are
    // dropped.
    _png = png_create_read_struct(PNG_LIBPNG_VER_STRING, this, Fail, [](png_structp, png_const_charp) {});
    _info = png_create_info_struct(_png);
    // png_create_info_struct gives null for a null _png, so this covers both.
    if (!_info) throw std::bad_alloc();
    png_set_read_fn(_png, this, Take);
  }
  ~PngReader() { png_destroy_read_struct(&_png, &_info, nullptr); }
  PngReader(const PngReader&) = delete;
  PngReader& operator=(const PngReader&) = delete;

  glm::ivec2 ReadSize() {
    if (setjmp(png_jmpbuf(_png))) throw ImageError(_reason);
    png_read_info(_png, _info);
    return Checked(png_get_image_width(_png, _info), png_get_image_height(_png, _info), _file, kMostPixelsCompressed);
  }

  std::vector<Pixel> Read() {
    glm::ivec2 size = ReadSize();
    auto pixels = Room(size);
    std::vector<png_bytep> rows;
    // Row pointers run from the last row to the first: with three rows they are 2, 1, 0, and the
    // file's top row lands at the end.
    for (int y = size.y - 1; y >= 0; --y) rows.push_back(&pixels[size_t(y) * size_t(size.x)].r);
    ReadRows(rows.data());
    return pixels;
  }

 private:
  // Apart from Read, whose vectors then lie outside the frames that a longjmp skips. It needs a
  // setjmp of its own because the one in ReadSize died when that returned.
  void ReadRows(png_bytepp rows) {
    if (setjmp(png_jmpbuf(_png))) throw ImageError(_reason);
    // These steps bring every kind of PNG to four bytes a pixel, the layout that Room allocated:
    // palettes and small greys are widened, 16 bits become 8, and 0xFF is added where there is no
    // alpha. png_read_update_info must follow them to make them count.
    png_set_expand(_png);
    png_set_scale_16(_png);
    png_set_gray_to_rgb(_png);
    png_set_add_alpha(_png, 0xFF, PNG_FILLER_AFTER);
    png_set_interlace_handling(_png);
    png_read_update_info(_png, _info);
    png_read_image(_png, rows);
  }

  static void Take(png_structp png, png_bytep to, size_t count) {
    Bytes& rest = static_cast<PngReader*>(png_get_io_ptr(png))->_rest;
    if (count > rest.size()) png_error(png, "cut short");
    std::memcpy(to, rest.data(), count);
    rest = rest.subspan(count);
  }

  // Must not return to libpng. The reason is copied first, as the message may not outlive the
  // jump.
  static void Fail(png_structp png, png_const_charp reason) {
    static_cast<PngReader*>(png_get_error_ptr(png))->_reason = reason;
    png_longjmp(png, 1);
  }

  Bytes _file;
  Bytes _rest;
  std::string _reason;
  png_structp _png = nullptr;
  png_infop _info = nullptr;
};

// ---- JPEG. The library leaves by longjmp, so nothing between needs a destructor.

struct JpegFault {
  // Has to stay first: LeaveJpeg casts the library's pointer to it back to the whole JpegFault.
  jpeg_error_mgr base;
  jmp_buf back;
  char reason[JMSG_LENGTH_MAX];
};

void LeaveJpeg(j_common_ptr info) {
  auto* fault = reinterpret_cast<JpegFault*>(info->err);
  info->err->format_message(info, fault->reason);
  longjmp(fault->back, 1);
}

// Without a destination only the size is read.
bool RunJpeg(Bytes file, int& width, int& height, Pixel* to, JpegFault& fault) {
  jpeg_decompress_struct info;
  // Fills in all the default handlers, so the two replacements come after it.
  info.err = jpeg_std_error(&fault.base);
  fault.base.error_exit = LeaveJpeg;
  fault.base.emit_message = [](j_common_ptr c, int level) {
    if (level < 0) LeaveJpeg(c);  // data cut short or damaged
  };
  jpeg_create_decompress(&info);
  if (setjmp(fault.back)) {
    jpeg_destroy_decompress(&info);
    return false;
  }
  jpeg_mem_src(&info, reinterpret_cast<const unsigned char*>(file.data()), file.size());
  jpeg_read_header(&info, TRUE);
  width = int(info.image_width);
  height = int(info.image_height);
  if (to) {
    info.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&info);
    while (info.output_scanline < info.output_height) {
      // Scanlines arrive from the top, so of 100 rows the first goes to row 99.
      auto* row = reinterpret_cast<JSAMPROW>(to + size_t(height - 1 - int(info.output_scanline)) * size_t(width));
      jpeg_read_scanlines(&info, &row, 1);
    }
  }
  jpeg_destroy_decompress(&info);
  return true;
}

bool IsJpeg(Bytes file) { return file.size() >= 2 && file[0] == std::byte(0xFF) && file[1] == std::byte(0xD8); }

// With a destination the pixels are written before the size is checked, so callers first ask for
// the size without one.
glm::ivec2 ReadJpeg(Bytes file, Pixel* to) {
  JpegFault fault;
  int width = 0, height = 0;
  if (!RunJpeg(file, width, height, to, fault)) throw ImageError(fault.reason);
  return Checked(width, height, file, kMostPixelsCompressed);
}

// ---- TGA: 24 or 32 bits, plain or packed in runs.

struct Tga {
  glm::ivec2 size;
  bool packed, topDown;
  size_t start, depth;  // bytes a pixel
};

// A TGA has no signature at its start, so the head's fields have to do. The length test comes
// first because the others read up to byte 16. Sizes are little-endian: bytes 0x2C, 0x01 make 300.
// Byte 0 is the length of a text between head and pixels.
Tga TgaHead(Bytes file) {
  auto at = [&](size_t i) { return std::to_integer<int>(file[i]); };
  if (file.size() < 18 || at(1) || (at(2) != 2 && at(2) != 10) || (at(16) != 24 && at(16) != 32))
    throw ImageError("not an image");
  return {.size = Checked(at(12) | at(13) << 8, at(14) | at(15) << 8, file, kMostPixelsInRuns),
          .packed = at(2) == 10,
          .topDown = (at(17) & 0x20) != 0,
          .start = 18 + size_t(at(0)),
          .depth = size_t(at(16) / 8)};
}

std::vector<Pixel> ReadTga(Bytes file) {
  Tga head = TgaHead(file);
  auto pixels = Room(head.size);
  size_t at = head.start, done = 0;
  auto take = [&](size_t n) {
    if (at + n > file.size()) throw ImageError("cut short");
    return file.data() + std::exchange(at, at + n);
  };
  auto color = [&] {
    auto* b = reinterpret_cast<const uint8_t*>(take(head.depth));
    return Pixel{b[2], b[1], b[0], head.depth == 4 ? b[3] : uint8_t(255)};
  };
  while (done < pixels.size()) {
    // The low seven bits are the count less one and the high bit means one repeated colour: 0x83
    // is one colour four times, 0x03 four separate colours. Unpacked files act as runs of one. A
    // run past the last pixel is clipped.
    auto run = head.packed ? std::to_integer<size_t>(*take(1)) : 0;
    size_t count = std::min((run & 127) + 1, pixels.size() - done);
    Pixel first = color();
    for (size_t i = 0; i < count; ++i) pixels[done++] = i == 0 || run & 128 ? first : color();
  }
  // Swaps rows pairwise from the outside in; the middle one of an odd number stays.
  if (head.topDown)
    for (int y = 0; y < head.size.y / 2; ++y)
      std::swap_ranges(&pixels[size_t(y * head.size.x)], &pixels[size_t(y * head.size.x)] + head.size.x,
                       &pixels[size_t((head.size.y - 1 - y) * head.size.x)]);
  return pixels;
}

}  // namespace

glm::ivec2 ImageSize(Bytes file) {
  if (IsPng(file)) return PngReader(file).ReadSize();
  if (IsJpeg(file)) return ReadJpeg(file, nullptr);
  return TgaHead(file).size;
}

std::vector<Pixel> DecodeImage(Bytes file) {
  if (IsPng(file)) return PngReader(file).Read();
  if (!IsJpeg(file)) return ReadTga(file);
  // The first pass yields a checked size to allocate by, the second fills it.
  auto pixels = Room(ReadJpeg(file, nullptr));
  ReadJpeg(file, pixels.data());
  return pixels;
}

bool WritePng(const std::string& path, int width, int height, std::span<const Pixel> pixels) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = uint32_t(width);
  image.height = uint32_t(height);
  image.format = PNG_FORMAT_RGBA;
  if (width <= 0 || height <= 0 || pixels.size() != size_t(width) * size_t(height)) return false;
  // The negative stride tells libpng that the rows lie bottom first.
  return png_image_write_to_file(&image, path.c_str(), 0, pixels.data(), -width * 4, nullptr);
}

}  // namespace engine
