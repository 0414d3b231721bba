// Components of older avatar templates, which carry every armour piece, face and hair as a child and switch between
// them. The templates fill their lists; the dresser doesn't use them.
#pragma once
#include "engine/base/math.h"
#include "engine/scene/node.h"
#include "kit/engine.h"

namespace engine {
class Texture;
}

enum eArmorSlot { SlotNone = -1, SlotUpper, SlotLower, SlotHelmet, SlotHand, SlotFeet };

class ArmorController : public Component {
 public:
  std::vector<int> m_ItemResourceID;  // of each piece in m_objResourceRef
  std::vector<Ref<Node>> m_objResourceRef;
  std::array<int, 5> m_iCurResourceIndex{};
  std::array<Ref<Node>, 5> m_CurResourceRef;

  void SetArmor(int iResourceID, eArmorSlot eSlot, bool isRobe);  // id 0: the slot's plain piece, or no helmet
  static void Fields(FieldList&);

 private:
  void ShowHair(bool on);
};

class FaceHairController : public Component {
 public:
  int m_iCurFaceIndex = 0, m_iCurHairIndex = 0;
  std::vector<Ref<Node>> m_arFace, m_arHair;
  Ref<Node> m_objCurrentFace, m_objCurrentHair;
  Color m_cCurHairColor = kWhite;

  void Hair_SetActive(bool on);
  void SetHair(int index, Color color);
  void ChangeHairColor(Color color);  // opaque black changes nothing
  void SetFace(int index);
  static void Fields(FieldList&);
};

// Paints a cloak's texture anew whenever its type or colour changes.
class Cloak : public Component {
 public:
  int type = 0;  // the last two digits name the cloth, the two before them the mark
  Color color = kWhite;
  std::string symbol;

  static inline std::map<std::string, std::shared_ptr<Texture>> textureMap;  // cloths and marks by path

  void Started();
  void Update();
  static void Fields(FieldList&);

 private:
  std::shared_ptr<Texture> Compose() const;

  static inline std::map<int, std::shared_ptr<Texture>> textureTypeMap;  // undyed cloaks by type
  int typeNow = 0;
  Color colorNow = kWhite;
  std::string symbolNow;
};
