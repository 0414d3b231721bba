// A font that is there before any file is: the first start has to tell why it waits.
#pragma once

namespace engine {
class Font;
}

std::shared_ptr<engine::Font> MakeBuiltInFont();
