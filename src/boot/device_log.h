#pragma once

// Lines for a tester who holds the phone: they also go to "qel-device.log" in the data folder. For rare events.
namespace QelDeviceLog {
void Line(std::string_view message);
}
