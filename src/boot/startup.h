#pragma once

/// Makes the start-up's component classes known to scenes, and puts what runs at the start of the program into its
/// phases.
void RegisterBoot();
