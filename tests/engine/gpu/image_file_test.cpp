/*
 * Builds small PNG, JPEG and TGA files in memory and checks what ImageSize and DecodeImage make of
 * them. Each helper returns a whole file as a string, and the cases pass a span over its bytes, so
 * the string has to live as long as the span is used. Row 0 of the decoded pixels is the bottom of
 * the picture, which the helpers take into account when they lay out their rows.
 */
#include "engine/gpu/image_file.h"

#include <doctest/doctest.h>
#include <jpeglib.h>
#include <png.h>
#include <stdio.h>

#include "engine/platform/files.h"

using namespace engine;

namespace {

const Pixel kRed{255, 0, 0, 255}, kBlue{0, 0, 255, 128};

std::string Png() {
  std::string path = "image_file_test.png";
  REQUIRE(WritePng(path, 1, 2, std::vector<Pixel>{kBlue, kRed}));
  std::string file = *Files::Read(path);
  Files::Delete(path);
  return file;
}

constexpr int kSide = 9;
// From 40 up to 40 + 8 * 20 + 8 = 208, so it fits a byte, and as x stays below 20 no two places
// share a value: a swapped row or column shows.
uint8_t GreyAt(int x, int y) { return uint8_t(40 + y * 20 + x); }

// A gamma of 0 writes no gAMA chunk at all.
std::string GreyPng(int bits, bool interlaced, double gamma) {
  std::string file;
  png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
  png_infop info = png_create_info_struct(png);
  auto append = [](png_structp p, png_bytep data, size_t count) {
    static_cast<std::string*>(png_get_io_ptr(p))->append(reinterpret_cast<char*>(data), count);
  };
  png_set_write_fn(png, &file, append, [](png_structp) {});
  png_set_IHDR(png, info, kSide, kSide, bits, PNG_COLOR_TYPE_GRAY, interlaced, 0, 0);
  if (gamma > 0) png_set_gAMA(png, info, gamma);
  png_write_info(png, info);
  // An interlaced image takes seven passes, any other just one, and libpng wants every row in each
  // of them. PNG stores the top row first, so y counts down and y = 0 ends up at the bottom.
  for (int pass = png_set_interlace_handling(png); pass > 0; --pass)
    for (int y = kSide - 1; y >= 0; --y) {
      std::vector<uint8_t> row;
      // For 16 bits the same byte goes in twice: 40 becomes 0x2828, which is 40 * 257 and comes
      // back as exactly 40 in 8 bits.
      for (int x = 0; x < kSide; ++x) row.insert(row.end(), size_t(bits / 8), GreyAt(x, y));
      png_write_row(png, row.data());
    }
  png_write_end(png, info);
  png_destroy_write_struct(&png, &info);
  return file;
}

// 16 x 16: red above, blue below.
std::string Jpeg() {
  jpeg_compress_struct info;
  jpeg_error_mgr errors;
  info.err = jpeg_std_error(&errors);
  jpeg_create_compress(&info);
  unsigned char* memory = nullptr;
  unsigned long size = 0;
  // As memory is null, the library allocates the buffer itself and may move it while it grows.
  // Pointer and size hold only after jpeg_finish_compress, and the buffer is ours to free.
  jpeg_mem_dest(&info, &memory, &size);
  info.image_width = info.image_height = 16;
  info.input_components = 3;
  info.in_color_space = JCS_RGB;
  jpeg_set_defaults(&info);
  jpeg_start_compress(&info, TRUE);
  for (int y = 0; y < 16; ++y) {
    std::vector<unsigned char> row;
    for (int x = 0; x < 16; ++x) row.insert(row.end(), {uint8_t(y < 8 ? 255 : 0), 0, uint8_t(y < 8 ? 0 : 255)});
    JSAMPROW at = row.data();
    jpeg_write_scanlines(&info, &at, 1);
  }
  jpeg_finish_compress(&info);
  jpeg_destroy_compress(&info);
  std::string file(reinterpret_cast<char*>(memory), size);
  free(memory);
  return file;
}

// Two pixels, one above the other; the upper one packed as a run.
std::string Tga() {
  // The lengths are given because the bytes contain zeros, at the first of which a plain literal
  // would end.
  return std::string("\0\0\x0A\0\0\0\0\0\0\0\0\0\1\0\2\0\x20\x20", 18) + std::string("\x80\0\0\xFF\xFF", 5) +
         std::string("\0\xFF\0\0\x80", 5);
}

}  // namespace

TEST_CASE("images come with their bottom row first; broken ones are refused") {
  for (const std::string& file : {Png(), Jpeg(), Tga()}) {
    auto bytes = std::as_bytes(std::span(file));
    glm::ivec2 size = ImageSize(bytes);
    auto pixels = DecodeImage(bytes);
    REQUIRE(pixels.size() == size_t(size.x * size.y));
    CHECK(pixels.front().b > 250);
    CHECK(pixels.front().r < 5);
    CHECK(pixels.back().r > 250);
    // Only the two-row files can match exactly: JPEG is lossy and has no alpha, hence the looser
    // bounds above.
    if (size.y == 2) CHECK(pixels.front() == kBlue);
    for (size_t cut : {size_t(0), size_t(9), file.size() / 2})
      CHECK_THROWS_AS(DecodeImage(bytes.first(cut)), ImageError);
  }
}

TEST_CASE("a tiny file that claims a huge image is refused before memory is taken for it") {
  // 0x1FFF is 8191 each way, low byte first here and high byte first in the JPEG. Neither text has
  // a zero byte in it, which would cut the replacement short.
  const std::string tga = Tga().replace(12, 4, "\xFF\x1F\xFF\x1F");
  std::string jpeg = Jpeg();
  jpeg.replace(jpeg.find("\xFF\xC0") + 5, 4, "\x1F\xFF\x1F\xFF");
  for (const std::string& file : {tga, jpeg}) CHECK_THROWS_AS(ImageSize(std::as_bytes(std::span(file))), ImageError);
}

TEST_CASE("a PNG gives its stored values, whatever its depth, interlacing and gamma") {
  std::vector<Pixel> stored;
  for (int y = 0; y < kSide; ++y)
    for (int x = 0; x < kSide; ++x) stored.push_back({GreyAt(x, y), GreyAt(x, y), GreyAt(x, y), 255});
  for (const std::string& file :
       {GreyPng(16, false, 0), GreyPng(16, true, 0), GreyPng(8, true, 0), GreyPng(8, false, 1)})
    CHECK(DecodeImage(std::as_bytes(std::span(file))) == stored);
}
