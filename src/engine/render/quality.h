// How much work a frame may take. Changes show in the next frame.
//
//   quality.SetLevel(2);
//   quality.shadowDistance = std::min(quality.shadowDistance, 20.f);
#pragma once

namespace engine {

struct Quality {
  enum class Shadows { Off, Hard, Soft };  // soft ones are drawn like hard ones
  static constexpr int kLevels = 6;

  void SetLevel(int wanted);  // clamped; resets the shadows, their distance and the detail bias

  int level = kLevels - 1;
  Shadows shadows = Shadows::Hard;
  float shadowDistance = 20;  // metres in front of the camera
  int shadowResolution = 2;   // 0 to 3: a shadow map of 512 to 2048 pixels
  int textureMipLimit = 0;    // how many of their largest mip levels the world's large textures leave out
  float renderScale = 1;      // of the world on the screen; the interface is always sharp
  float lodBias = 1;          // only stored: nothing has levels of detail
};
extern Quality quality;

}  // namespace engine
