#include "engine/gpu/image_file.h"

#include <doctest/doctest.h>
#include <jpeglib.h>
#include <stdio.h>

#include "engine/platform/files.h"

using namespace engine;

namespace {

const Pixel kRed{255, 0, 0, 255}, kBlue{0, 0, 255, 128};

std::string Png() {
  std::string path = "picture_file_test.png";
  REQUIRE(WritePng(path, 1, 2, std::vector<Pixel>{kBlue, kRed}));
  std::string file = *Files::Read(path);
  Files::Delete(path);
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
  return std::string("\0\0\x0A\0\0\0\0\0\0\0\0\0\1\0\2\0\x20\x20", 18) + std::string("\x80\0\0\xFF\xFF", 5) +
         std::string("\0\xFF\0\0\x80", 5);
}

}  // namespace

TEST_CASE("pictures come with their bottom row first; broken ones are refused") {
  for (const std::string& file : {Png(), Jpeg(), Tga()}) {
    auto bytes = std::as_bytes(std::span(file));
    glm::ivec2 size = ImageSize(bytes);
    auto pixels = DecodeImage(bytes);
    REQUIRE(pixels.size() == size_t(size.x * size.y));
    CHECK(pixels.front().b > 250);
    CHECK(pixels.front().r < 5);
    CHECK(pixels.back().r > 250);
    if (size.y == 2) CHECK(pixels.front() == kBlue);
    for (size_t cut : {size_t(0), size_t(9), file.size() / 2})
      CHECK_THROWS_AS(DecodeImage(bytes.first(cut)), ImageError);
  }
}
