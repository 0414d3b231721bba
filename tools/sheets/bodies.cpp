// Every body from the front and, below it, from the side.
#include "engine/render/camera.h"
#include "sheets.h"
#include "world/avatar/body/chr_body.h"
#include "world/avatar/body/chr_select_avatar.h"

namespace {

using Ids = std::vector<std::string_view>;

void Show(std::string_view name, const Ids& ids, Ref<Node> (*make)(std::string_view, Node*),
          void (QelChrSelectAvatar::*pose)()) {
  constexpr float kPitch = 1.1f, kRow = 2.5f;
  Sheet sheet;
  Node& eye = Node::Create("Camera", &sheet.root);
  eye.SetPos({0, 0, 40});
  eye.SetRot(Yaw(180));
  auto& camera = eye.Add<Camera>();
  camera.fov = 7.4f;
  camera.nearClip = 30;
  camera.farClip = 50;
  camera.background = Rgb(0x59626B);
  Node& sun = Node::Create("Sun", &sheet.root);
  sun.SetEuler({30, 200, 0});
  sun.Add<Light>();

  float x = kPitch * float(ids.size() - 1) / 2;
  for (const std::string_view id : ids) {
    for (const bool side : {false, true}) {
      Node& body = *make(id, &sheet.root);
      body.SetPos({x, side ? -kRow : 0.05f, 0});
      body.SetRot(Yaw(side ? 90 : 0));
      auto& avatar = body.Need<QelChrSelectAvatar>();
      avatar.BindAvatarId(id);
      (avatar.*pose)();
    }
    x -= kPitch;
  }
  sheet.Save(name);
}

}  // namespace

void ShowBodies() {
  Ids ids(QelChrBody::GameplayAvatarIds.begin(), QelChrBody::GameplayAvatarIds.end());
  Show("sheet_2_bodies_in_the_hall", ids, QelChrBody::InstantiateSelect, &QelChrSelectAvatar::PlayDummy);
  ids.push_back("ka_pu_wiz");  // has a body of her own only there
  Show("sheet_2_bodies_in_the_world", ids, QelChrBody::Instantiate, &QelChrSelectAvatar::PlayCreateIdle);
}
