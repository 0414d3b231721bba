// Stands in for src/boot/mobile_perf.h until it is built.
#include "boot/mobile_perf.h"

#include "kit/unbuilt.h"

// Each tuning call passes its name to Unbuilt and touches no setting itself; the camera and node
// arrive by non-const reference but are left unchanged here.
void QelMobilePerf::ApplyQuality() { Unbuilt("QelMobilePerf::ApplyQuality"); }
void QelMobilePerf::ApplyQualityCaps() { Unbuilt("QelMobilePerf::ApplyQualityCaps"); }
void QelMobilePerf::ApplyCameraLens(engine::Camera&) { Unbuilt("QelMobilePerf::ApplyCameraLens"); }
void QelMobilePerf::DisableHudAnimators(engine::Node&) { Unbuilt("QelMobilePerf::DisableHudAnimators"); }
