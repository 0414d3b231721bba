#pragma once

namespace engine {
class Node;
}

namespace QelShaderBind {
void Apply(engine::Node& root);  // the materials below it, which came from a pack, get the program's own shaders
}
