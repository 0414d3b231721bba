#pragma once

// The creature behind the login form: a part of the scene, filmed by a camera of its own.
namespace QelLoginIntroOrc {

void SetVisible(bool);
void PlayNewOrcIdle();  // when the scene has the newer one

}  // namespace QelLoginIntroOrc
