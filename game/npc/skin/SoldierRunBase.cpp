/*
 * Dresses a figure from a list of fashion ids. RefreshNpcData sorts them into one skin and one
 * piece for each part of the body; then SetSkin swaps the meshes of the limbs and SetPieces hangs
 * models on the bones. Both compare with what is worn already and leave alone what stays the same.
 * NpcFashionController chooses the list for an avatar and, unless a friend is being visited,
 * follows its changes.
 */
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
namespace {

FashionPartType PartOf(NpcFashionType type) {
  switch (type) {
    case NpcFashionType::Hat:
      return FashionPartType::Hat;
    case NpcFashionType::Eyeglass:
      return FashionPartType::Glasses;
    case NpcFashionType::Bag:
      return FashionPartType::Backpack;
    default:
      return FashionPartType::None;
  }
}

}  // namespace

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
  // The table is indexed by the value of FashionPartType, so the two must keep the same order. A
  // value beyond the end gives an empty name, and so does a negative one, which the cast makes
  // huge.
  return size_t(part) < std::size(kPoints) ? kPoints[size_t(part)] : "";
}

Object* DressUpUtil::Attach(Object& figure, FashionPartType part, std::string_view model) {
  Object* point = figure.FindDeep(GetBonePoint(part));
  if (!point || !HasModel(model)) return nullptr;
  Object* piece = Object::Create(model, point);
  // Without the figure's layer, a camera that draws that layer alone would miss the piece.
  piece->layer = figure.layer;
  piece->Add<Drawable>(Run::Get<ModelLibrary>().Get(model).parts.front().mesh);
  return piece;
}

void SoldierRunBase::RefreshNpcData(const std::vector<int>& fashionIds) {
  // The list is the whole outfit: what isn't in it comes off. Of two hats the later one wins.
  bigAnimalData = {};
  for (const int id : fashionIds) {
    const NpcFashionsData* fashion = NpcSkinModule::GetNpcFashionsData(id);
    // Ids that pass have both data and a model, which SetSkin and SetPieces count on when they
    // follow the pointer untested.
    if (!fashion || !HasModel(fashion->path)) continue;
    if (fashion->typeId == NpcFashionType::Clothes)
      bigAnimalData.skinId = id;
    else if (const FashionPartType part = PartOf(fashion->typeId); part != FashionPartType::None)
      bigAnimalData.fashionDict[part] = id;
  }
  RefreshDressUp();
}

void SoldierRunBase::RefreshDressUp() {
  SetSkin(bigAnimalData.skinId);
  SetPieces(bigAnimalData.fashionDict);
}

void SoldierRunBase::ClearDressUp() {
  ClearSkin();
  SetPieces({});
}

void SoldierRunBase::SetSkin(int skinId) {
  if (std::exchange(skinInUse_, skinId) == skinId) return;
  // Skin 0 means the figure's own model, whose meshes undress it again. Parts are matched to limbs
  // by name, and one without a match is passed over.
  const std::string& model =
      skinId != 0 ? NpcSkinModule::GetNpcFashionsData(skinId)->path : object->Get<ModelView>()->Model();
  for (const Model::Part& part : Run::Get<ModelLibrary>().Get(model).parts) {
    const Object* limb = object->FindDeep(part.name);
    if (auto* shown = limb ? limb->Get<Drawable>() : nullptr) shown->SetMesh(part.mesh);
  }
}

void SoldierRunBase::SetPieces(const std::map<FashionPartType, int>& fashions) {
  // Wearing hat 12 and bag 30, with hat 12 and glasses 20 wanted, they lose the bag here, keep the
  // hat object and get the glasses below. A piece that couldn't be attached has a null object but
  // keeps its entry, so it isn't tried again while the id stays.
  std::erase_if(pieces_, [&](const auto& worn) {
    const auto wanted = fashions.find(worn.first);
    const bool stays = wanted != fashions.end() && wanted->second == worn.second.itemId;
    if (!stays && worn.second.object) worn.second.object->DestroyNow();
    return !stays;
  });
  for (const auto& [part, id] : fashions)
    if (!pieces_.contains(part))
      pieces_[part] = {id, DressUpUtil::Attach(*object, part, NpcSkinModule::GetNpcFashionsData(id)->path)};
  if (Object* ownHat = object->FindDeep("Hat")) ownHat->SetActive(!fashions.contains(FashionPartType::Hat));
}

void NpcFashionController::SetFashionData(int avatarId) {
  // Ended first, or an event for the former avatar would put their clothes on this figure.
  subscriptions_.End();
  if (const VisitHomeModule& visit = GameManager::VisitHomeModule(); visit.IsVisitingFriend())
    return RefreshNpcData(visit.GetVisitNpcFashionList(avatarId));
  const auto dress = [this, avatarId] {
    RefreshNpcData(IdsOf(GameManager::NpcSkinModule().GetNpcFashionData(avatarId)));
  };
  dress();
  // The handler holds a copy of dress, since the local one is gone when an event arrives.
  subscriptions_ += Subscribe<NpcFashionDataRefreshEvent>([=](const NpcFashionDataRefreshEvent& event) {
    if (event.avatarId == avatarId) dress();
  });
}

}  // namespace game
