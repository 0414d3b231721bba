// Every body from the front and, below it, from the side.
#include "sheets.h"
#include "world/avatar/body/chr_body.h"
#include "world/avatar/body/chr_select_avatar.h"

namespace {

using Ids = std::vector<std::string_view>;

// Makes two bodies for each id, one per row, and saves them all as one sheet. The caller chooses
// how a body is made and which pose it takes.
void Show(std::string_view name, const Ids& ids, Ref<Node> (*make)(std::string_view, Node*),
          void (QelChrSelectAvatar::*pose)()) {
  constexpr float kPitch = 1.1f, kRow = 2.5f;
  Sheet sheet;
  sheet.FilmFromAfar();

  // Centres the row on zero: three ids stand at 1.1, 0 and -1.1.
  float x = kPitch * float(ids.size() - 1) / 2;
  for (const std::string_view id : ids) {
    for (const bool side : {false, true}) {
      Node& body = *make(id, &sheet.root);
      body.SetPos({x, side ? -kRow : 0.05f, 0});
      body.SetRot(Yaw(side ? 90 : 0));
      auto& avatar = body.Need<QelChrSelectAvatar>();
      // The avatar has to know its id before it is posed.
      avatar.BindAvatarId(id);
      (avatar.*pose)();
    }
    x -= kPitch;
  }
  sheet.Save(name);
}

}  // namespace

void ShowBodies() {
  // A copy, because the second sheet adds an id that the first must not show.
  Ids ids(QelChrBody::GameplayAvatarIds.begin(), QelChrBody::GameplayAvatarIds.end());
  Show("bodies_in_the_hall", ids, QelChrBody::InstantiateSelect, &QelChrSelectAvatar::PlayDummy);
  ids.push_back("ka_pu_wiz");  // has a body of her own only there
  Show("bodies_in_the_world", ids, QelChrBody::Instantiate, &QelChrSelectAvatar::PlayCreateIdle);
}
