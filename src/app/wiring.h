#pragma once
#include "boot/client_config.h"

/// Puts the program together: folders, the application's package, where assets come from, what each subsystem adds.
void Wire(const ClientConfig& config);
void WireWindowHooks();  // a part of it
