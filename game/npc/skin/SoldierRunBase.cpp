#include "game/npc/skin/SoldierRunBase.h"

#include "engine/core/EventBus.h"
#include "engine/stage/Drawable.h"
#include "game/art/Catalogue.h"
#include "game/art/ModelLibrary.h"
#include "game/art/ModelView.h"
#include "game/npc/NpcSkinModule.h"
#include "game/shell/GameManager.h"
#include "game/social/VisitHomeModule.h"

namespace game {

std::string_view DressUpUtil::GetBonePoint(FashionPartType part) {
  constexpr std::string_view kPoints[] = {"",
                                          "Hat_root",
                                          "Glass_root",
                                          "Back Point",
                                          "Mouth_root",
                                          "Hand_L_root",
                                          "Hand_R_root",
                                          "Earring_L_root",
                                          "Earring_R_root",
                                          "Waist_L_root",
                                          "Tie_root",
                                          "Waist_R_Root"};
  return size_t(part) < std::size(kPoints) ? kPoints[size_t(part)] : "";
}

Object* DressUpUtil::Attach(Object& figure, FashionPartType part, std::string_view model) {
  Object* point = figure.FindDeep(GetBonePoint(part));
  if (!point || !HasModel(model)) return nullptr;
  Object* piece = Object::Create(model, point);
  piece->layer = figure.layer;
  piece->Add<Drawable>(Run::Get<ModelLibrary>().Get(model).parts.front().mesh);
  return piece;
}

void SoldierRunBase::RefreshNpcData(const std::vector<int>& fashionIds) {
  std::map<NpcFashionType, const NpcFashionsData*> outfit;
  for (const int id : fashionIds) {
    const NpcFashionsData* fashion = NpcSkinModule::GetNpcFashionsData(id);
    if (fashion && HasModel(fashion->path)) outfit[fashion->typeId] = fashion;
  }
  SetSkin(outfit[NpcFashionType::Clothes]);
  SetPiece(FashionPartType::Hat, outfit[NpcFashionType::Hat]);
  SetPiece(FashionPartType::Glasses, outfit[NpcFashionType::Eyeglass]);
  SetPiece(FashionPartType::Backpack, outfit[NpcFashionType::Bag]);
  if (Object* ownHat = object->FindDeep("Hat")) ownHat->SetActive(!outfit[NpcFashionType::Hat]);
}

void SoldierRunBase::SetSkin(const NpcFashionsData* clothes) {
  const int skinId = clothes ? clothes->id : 0;
  if (std::exchange(skinInUse_, skinId) == skinId) return;
  const std::string& model = clothes ? clothes->path : object->Get<ModelView>()->Model();
  for (const Model::Part& part : Run::Get<ModelLibrary>().Get(model).parts) {
    const Object* limb = object->FindDeep(part.name);
    if (auto* shown = limb ? limb->Get<Drawable>() : nullptr) shown->SetMesh(part.mesh);
  }
}

void SoldierRunBase::SetPiece(FashionPartType part, const NpcFashionsData* fashion) {
  Piece& piece = pieces_[part];
  if (piece.itemId == (fashion ? fashion->id : 0)) return;
  if (piece.object) piece.object->DestroyNow();
  piece = fashion ? Piece{fashion->id, DressUpUtil::Attach(*object, part, fashion->path)} : Piece();
}

void NpcFashionController::SetFashionData(int avatarId) {
  subscriptions_.End();
  if (const VisitHomeModule& visit = GameManager::VisitHomeModule(); visit.IsVisitingFriend())
    return RefreshNpcData(visit.GetVisitNpcFashionList(avatarId));
  const auto dress = [this, avatarId] {
    RefreshNpcData(IdsOf(GameManager::NpcSkinModule().GetNpcFashionData(avatarId)));
  };
  dress();
  subscriptions_ += Subscribe<NpcFashionDataRefreshEvent>([=](const NpcFashionDataRefreshEvent& event) {
    if (event.avatarId == avatarId) dress();
  });
}

}  // namespace game
