// Stands in for src/world/shader_bind.h until it is built.
#include "world/shader_bind.h"

#include "kit/engine.h"
#include "kit/unbuilt.h"

void QelShaderBind::Apply(Node&) { Unbuilt("QelShaderBind::Apply"); }
