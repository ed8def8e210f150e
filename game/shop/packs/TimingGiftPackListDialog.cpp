/*
 * Shows the gift panels held by the recharge store as pages to slide through, and sells the pack
 * on a page. ShowStart copies the panels, opens at the one whose id came with the context, and
 * lets the dots follow the page. A page gets its copy in RefreshData and keeps the first pack,
 * which the price button wired in Awake buys later.
 */
#include "game/shop/packs/TimingGiftPackListDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/player/CommonItems.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "game/shop/RechargeStoreModule.h"
#include "game/shop/packs/ConfirmBuyDialog.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(TimingGiftPack, SlidingNode)
VIEW(TimingGiftPackListDialog, UI::Dialog)

namespace {

// The values are matched against giftpackagetype and count on from 1 and 8, so Build is 3 and
// AdvancedBuild is 10. A name put in between would shift those after it.
enum class GiftPackageType { Stash = 1, Expand, Build, AdvancedStash = 8, AdvancedExpand, AdvancedBuild };
enum class Scene { Gift, Stash, Expand, Build };

Scene SceneOf(GiftPackageType type) {
  using enum GiftPackageType;
  if (type == Stash || type == AdvancedStash) return Scene::Stash;
  if (type == Expand || type == AdvancedExpand) return Scene::Expand;
  if (type == Build || type == AdvancedBuild) return Scene::Build;
  return Scene::Gift;
}

std::string PictureOf(Scene scene) {
  if (scene == Scene::Stash) return ItemArt::GetItemSprite(kProductStash);
  if (scene == Scene::Build) return ItemArt::GetItemSprite(kFarmhouse);
  return scene == Scene::Expand ? "map" : "gift";
}

void CloseList() { GameManager::UIModule().CloseDialog("TimingGiftPackListDialog"); }

}  // namespace

// The handler reads pack_ at the tap, so it buys whatever the last RefreshData put there.
void TimingGiftPack::Awake() {
  price->GetButton().onClick.Add([this] {
    if (BuyTimedPack(pack_, *picture->object)) CloseList();
  });
}

void TimingGiftPack::RefreshData(const std::any& data, int index) {
  SlidingNode::RefreshData(data, index);
  const auto& panel = std::any_cast<const ws::GiftPanelInfo&>(data);
  pack_ = panel.goodsinfos(0);
  title->Set(LanguageHelper::Text(pack_.key()));
  const Scene what = SceneOf(GiftPackageType(panel.giftpackagetype()));
  picture->sprite = PictureOf(what);
  scene->SetCurrentState(what);
  timeLeft->Until(panel.expiretime());

  const bool isPair = panel.goodsinfos_size() > 1;
  look->SetCurrentState(isPair ? "Pair" : "Single");
  if (isPair) {
    // The two cards take the first and the last pack. The lines after this branch describe a
    // single pack, so a pair returns before them.
    card[0]->SetData(pack_);
    card[1]->SetData(*panel.goodsinfos().rbegin());
    return;
  }
  worth->Set(LanguageHelper::Format("shop_value", pack_.preferentialmultiple()));
  remaining->Set(LanguageHelper::Format("purchase_limit", pack_.limit() - pack_.buynum()));
  NewpieSlot::Fill(contents, ToItemConfs(pack_.itemlist()));
  price->SetPack(pack_);
}

void TimingGiftPackListDialog::ShowDialog(const ws::GiftPanelInfo& first) {
  if (!GameManager::RechargeStoreModule().GetGiftPackageInfos().empty())
    UI::Show<TimingGiftPackListDialog>({first.giftpackageid()});
}

void TimingGiftPackListDialog::ShowStart() {
  std::vector<std::any> panels;
  int first = 0;
  for (const ws::GiftPanelInfo* panel : GameManager::RechargeStoreModule().GetGiftPackageInfos()) {
    // Compared before the copy is appended, so the size is this panel's own index: 2 when two are
    // already in. An id that isn't found leaves the first page open.
    if (panel->giftpackageid() == dialogContext.firstPanel) first = int(panels.size());
    panels.emplace_back(*panel);
  }
  SetPanel("TimingGiftPack", panels, first);
  ShowDots(first);
  subscriptions_ += pageView->onPageChanged.Subscribe([this](int page) { ShowDots(page); });
}

void TimingGiftPackListDialog::ShowDots(int current) {
  for (int page = 0; const Part<Image>& mark : dot) {
    mark->object->SetActive(pageView->Pages() > 1 && page < pageView->Pages());
    mark->sprite = page == current ? "white_dot" : "grey_dot";
    // The count moves on in this last use, after the lines above have read it.
    mark->object->SetLocalScale(page++ == current ? 1 : 0.75f);
  }
}

}  // namespace game
