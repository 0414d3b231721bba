/*
 * Sends a command as one line over the stream and reads until the answer's line is complete.
 */
#include "engine/script/control_port.h"

namespace engine {

std::string ControlPort::Ask(const std::string& command) {
  Tell(command);
  std::string answer;
  // A stream may deliver one answer in several pieces, so reading goes on until the line end.
  while (!answer.ends_with('\n')) {
    std::array<uint8_t, 512> bytes;
    const size_t count = _stream.Read(bytes);
    if (count == 0) throw NetError("the server has ended");
    answer.append(bytes.begin(), bytes.begin() + count);
  }
  answer.pop_back();
  return answer;
}

void ControlPort::Tell(const std::string& command) {
  const std::string line = command + "\n";
  _stream.Write({reinterpret_cast<const uint8_t*>(line.data()), line.size()});
}

}  // namespace engine
