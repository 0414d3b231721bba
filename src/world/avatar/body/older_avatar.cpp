/*
 * Switches between pieces that an avatar already carries, and paints cloak textures on the
 * processor. Armour, faces and hair share SwitchTo, which hides the current piece, shows the
 * chosen one and remembers it. ArmorController reaches the hair through the FaceHairController on
 * the same node. Cloak compares its wishes with the last ones applied in each Update and calls
 * Compose only when no painted texture can be reused.
 */
#include "world/avatar/body/older_avatar.h"

#include "engine/assets/field_types.h"
#include "engine/gpu/texture.h"
#include "engine/render/renderer.h"

namespace {

constexpr int kCloakSide = 256;

// Compares the squared distance, so colours less than about 0.00001 apart count as equal. A single
// step of an 8-bit channel, about 0.004, still counts as a change.
bool Alike(Color a, Color b) {
  const Vec4 difference(a.r - b.r, a.g - b.g, a.b - b.b, a.a - b.a);
  return glm::dot(difference, difference) < 1e-10f;
}

void Show(Ref<Node> piece, bool on) {
  if (piece) piece->SetActive(on);
}

bool Inside(const std::vector<Ref<Node>>& pieces, int index) { return index >= 0 && size_t(index) < pieces.size(); }

// The caller must have checked the index with Inside. Hiding comes before showing, so choosing the
// current piece again leaves it visible.
void SwitchTo(const std::vector<Ref<Node>>& pieces, int index, int& currentIndex, Ref<Node>& current) {
  Show(current, false);
  currentIndex = index;
  current = pieces[size_t(index)];
  Show(current, true);
}

std::optional<Pixel> PixelAt(const std::shared_ptr<Texture>& texture, int x, int y) {
  if (!texture || x >= texture->Width() || y >= texture->Height() || texture->Pixels().empty()) return std::nullopt;
  return texture->Pixels()[size_t(y * texture->Width() + x)];
}

// Adds half of the dye to the channel: 100 with a dye of 0.5 gives 163.75, stored as 163. The
// clamp keeps 200 with a dye of 1 at 255, where the cast alone couldn't hold 327.5.
uint8_t Dyed(uint8_t channel, float dye) { return uint8_t(std::clamp(channel + dye * 255 / 2, 0.f, 255.f)); }

}  // namespace

void ArmorController::SetArmor(int iResourceID, eArmorSlot eSlot, bool isRobe) {
  if (eSlot == SlotNone || m_ItemResourceID.empty() || m_objResourceRef.empty()) return;
  // Id 0 turns into the slot's own number, so SlotLower looks for a piece with id 1. For
  // SlotHelmet that number is 2, which isn't looked up but takes the helmet off.
  const int value = iResourceID ? iResourceID : eSlot;
  Ref<Node>& shown = m_CurResourceRef[size_t(eSlot)];
  if (value == SlotHelmet) {
    m_iCurResourceIndex[size_t(eSlot)] = 0;
    Show(shown, false);
    return ShowHair(true);
  }
  const auto found = std::ranges::find(m_ItemResourceID, value);
  const int index = int(found - m_ItemResourceID.begin());
  if (found == m_ItemResourceID.end() || !Inside(m_objResourceRef, index)) return;
  if (!shown && eSlot == SlotHelmet) ShowHair(false);
  SwitchTo(m_objResourceRef, index, m_iCurResourceIndex[size_t(eSlot)], shown);
  // Setting the lower slot shows its piece again, so a robe has to be put on after it.
  if (isRobe) Show(m_CurResourceRef[SlotLower], false);
}

void ArmorController::ShowHair(bool on) {
  if (auto head = node().Get<FaceHairController>()) head->Hair_SetActive(on);
}

void ArmorController::Fields(FieldList& f) {
  f("m_ItemResourceID", &ArmorController::m_ItemResourceID);
  f("m_objResourceRef", &ArmorController::m_objResourceRef);
}

void FaceHairController::Hair_SetActive(bool on) {
  if (Inside(m_arHair, m_iCurHairIndex)) Show(m_arHair[size_t(m_iCurHairIndex)], on);
}

void FaceHairController::SetHair(int index, Color color) {
  if ((index == m_iCurHairIndex && Alike(color, m_cCurHairColor)) || !Inside(m_arHair, index)) return;
  // The switch comes before the dye, because ChangeHairColor works on m_objCurrentHair. With
  // opaque black the new hair is shown in the colour it has.
  if (index != m_iCurHairIndex) SwitchTo(m_arHair, index, m_iCurHairIndex, m_objCurrentHair);
  ChangeHairColor(color);
}

void FaceHairController::ChangeHairColor(Color color) {
  if (Alike(color, kBlack)) return;
  m_cCurHairColor = color;
  const auto dye = [&](Renderer& part) {
    for (size_t slot = 0; slot < part.shared.size(); ++slot)
      if (part.shared[slot]) part.Own(int(slot)).Set("baseColorFactor", color);
  };
  if (m_objCurrentHair) m_objCurrentHair->Each<Renderer>(dye, Inactive::No);
}

void FaceHairController::SetFace(int index) {
  if (index != m_iCurFaceIndex && Inside(m_arFace, index)) SwitchTo(m_arFace, index, m_iCurFaceIndex, m_objCurrentFace);
}

void FaceHairController::Fields(FieldList& f) {
  f("m_arFace", &FaceHairController::m_arFace);
  f("m_arHair", &FaceHairController::m_arHair);
  f("m_objCurrentFace", &FaceHairController::m_objCurrentFace);
  f("m_objCurrentHair", &FaceHairController::m_objCurrentHair);
}

void Cloak::Started() {
  textureMap.clear();
  textureTypeMap.clear();
}

void Cloak::Update() {
  // The remembered values start as type 0, white and no symbol, so a cloak with just these keeps
  // the texture it came with.
  if (type == typeNow && Alike(color, colorNow) && symbol == symbolNow) return;
  typeNow = type;
  colorNow = color;
  symbolNow = symbol;
  const auto known = textureTypeMap.find(type);
  const auto texture = known != textureTypeMap.end() && Alike(color, kWhite) ? known->second : Compose();
  const auto renderer = node().Get<MeshRenderer>();
  if (renderer && !renderer->shared.empty() && renderer->shared[0]) renderer->Own().Set("baseColorTexture", texture);
}

std::shared_ptr<Texture> Cloak::Compose() const {
  // Type 1203 takes cloth 03 and mark 12. Looking up a path that isn't in the map adds an empty
  // entry for it, which then counts as no texture.
  const auto cloth = textureMap[fmt::format("Assets/Textures/Item/Cloak_C_{:02}.asset", type % 100)];
  if (!cloth) return Texture::Make(kCloakSide, kCloakSide);
  const int markNumber = type % 10000 / 100;
  const auto mark =
      markNumber > 0 ? textureMap[fmt::format("Assets/Textures/Item/Cloak_M_{:02}.asset", markNumber)] : nullptr;
  const bool undyed = Alike(color, kWhite);
  // White means undyed. Used as a dye it would brighten each channel by 127, so black, which adds
  // nothing, takes its place.
  const Color dye = undyed ? kBlack : color;

  std::vector<Pixel> pixels(kCloakSide * kCloakSide);
  for (int i = 0; i < int(pixels.size()); ++i) {
    const auto base = PixelAt(cloth, i % kCloakSide, i / kCloakSide);
    const auto over = PixelAt(mark, i % kCloakSide, i / kCloakSide);
    if (!base) continue;
    Pixel& pixel = pixels[size_t(i)];
    // The mark covers the cloth from alpha 128 on, without blending and without dye. Alpha comes
    // from the cloth in either case, so the mark can't fill holes in it.
    pixel = over && over->a >= 128 ? *over : Pixel{Dyed(base->r, dye.r), Dyed(base->g, dye.g), Dyed(base->b, dye.b)};
    pixel.a = base->a;
  }
  auto made = Texture::Make(kCloakSide, kCloakSide, pixels);
  // The key is the type alone, so a dyed texture kept here would be given to undyed cloaks as
  // well.
  if (undyed) textureTypeMap[type] = made;
  return made;
}

void Cloak::Fields(FieldList& f) {
  f("type", &Cloak::type);
  f("color", &Cloak::color);
  f("symbol", &Cloak::symbol);
}
