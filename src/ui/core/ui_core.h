#pragma once

// Makes the classes of this folder known to files, and layouts to templates that name them. Main calls it.
void RegisterUiCore();
