/*
 * Stamps a message with the UTC time and sends it to the ordinary log, then appends it to a file.
 */
#include "boot/device_log.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/platform/files.h"
#include "kit/engine.h"

void QelDeviceLog::Line(std::string_view message) {
  auto now = Clock::Utc();
  auto line = fmt::format("{:02}:{:02}:{:02} {}", now.hour, now.minute, now.second, message);
  LogInfo("[QelDevice] {}", line);
  try {
    Files::Append(Files::Join(Files::DataFolder(), "qel-device.log"), line + "\n");
  } catch (const FileError& error) {
    // A failed write must not disturb the caller; the line is already in the ordinary log.
    LogWarning("[QelDevice] write failed: {}", error.what());
  }
}
