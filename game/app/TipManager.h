// Shows the notices of EventTipMessage.h: the toast, and the banners that slide in from the top.
#pragma once
#include <deque>
#include <functional>

#include "engine/animation/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/social/feed/PeopleNews.h"
#include "game/ui/general/Celebration.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

// A kind of banner.
class ComPopupBase : public View {
 public:
  virtual TipType GetTipType() const = 0;
  virtual void InitData(const std::any& data) = 0;
};

class ProductHelpPopup : public ComPopupBase {
 public:
  Part<Image> itemIcon, fromUserIcon;
  Part<StateRoot> look;  // Plain, Closer
  Part<Layout> who;
  Part<Text> itemNum, fromUserTip, fromUserName, friendship;
  FIELDS(look, itemIcon, fromUserIcon, who, itemNum, fromUserTip, fromUserName, friendship)

  TipType GetTipType() const override { return TipType::ProductHelp; }
  void InitData(const std::any& data) override;
  void ShowNames(const std::string& names);  // it is as wide as they are
  void ShowCount(int count);
};

class TipManager : public View {
 public:
  Part<Group> tipCanvasGroup;
  Part<Layout> layoutRect;
  Part<Text> textDescrip;
  Part<Celebration> celebration;
  Part<Object> prizePlace;
  Part<Image> prize;  // what is celebrated
  Part<Group> achievementCanvasGroup;
  Part<Object> iconPanel;
  Part<Image> taskIcon;
  Part<Text> nameText;
  Part<Object> starParent;
  Part<Image> starPre;
  Part<ProductHelpPopup> productHelp;
  // Where a banner hangs, until a moment after it has gone: whoever taps there then means the banner, and not
  // what lies behind it.
  Part<Button> bannerButton;
  FIELDS(tipCanvasGroup, layoutRect, textDescrip, celebration, prizePlace, prize, achievementCanvasGroup,
         iconPanel, taskIcon, nameText, starParent, starPre, productHelp, bannerButton)

  void Awake() override;
  void Update() override;
  void LateUpdate() override;

 private:
  static constexpr float kShown = 2;

  // Banners have a lane of their own, at the top between the counters, where no window has anything. They
  // tell of the farm, so none comes into a mini-game, nor goes along: it waits until the player is back.
  // Where gains land there, they are counted first.
  bool IsLaneClear() const;
  bool HasRoom() const;  // for another: whoever is busy hears it later
  // One award takes the place of another. What other people do keeps its place until no tap can be meant for
  // it any more.
  void OnceThereIsRoom(std::function<void()> tell);
  void ShowPopup(const ComPopupData& event, std::function<void()> onTap = {}, float holdSeconds = kShown);
  void ShowNews(const PeopleNews& news);
  void ShowTip(const Celebration::News& news, float holdSeconds);
  // Where something of that size hides least, so far from the top of the screen: as near to `first` as it can
  // below that.
  float Clearest(float first, Vec2 size, const std::vector<Rect>& kept) const;
  Rect PlaceOf(float down, Vec2 size) const;  // in the window
  // Over a window or the chat it hangs between the counters at the top, as banners do, else below them; or
  // further down, to hide neither a banner nor what the player is busy with. What is celebrated on the
  // island has its name on a board right above it, and in a window a line beside it.
  void PlaceToast();
  bool HidesTitle() const;  // that has come after the toast
  void OnEventAchievementPopup(const AchievementPopup& event);
  void OnNewMedal(int medalId);
  void OnClickAchievementPopup() const;
  void ShowAward(Phrase name, std::string icon, int stars);
  void SlideIn(Group& banner, std::function<void()> onTap, float holdSeconds = kShown);
  void PlaceButton();
  // The banner that is there stays for so long from now on.
  void SlideOutAfter(float seconds);
  void HideBanner();
  void LetGo();  // it has slid out

  std::deque<std::function<void()>> popups_;
  // Calls go first, then what closer friends do, and awards last. What others have pushed back for long is
  // left to the red dots.
  std::deque<PeopleNews> news_;
  // On the screen. It comes back only if it had to go before anybody could tap it.
  std::optional<PeopleNews> told_;
  int64_t toldAt_ = 0;   // in Unix seconds
  double nextLook_ = 0;  // by the clock
  Tween toast_, banner_, bob_;
  Ref<Object> shownBanner_;
  Ref<Object> praised_;            // what the toast speaks of, on the island
  std::optional<Vec2> praisedAt_;  // or in a window: it hangs beside that
  int lastTaskId_ = 0;
  int below_ = 0;  // how many windows, and the chat, lie below the toast
  int banners_ = 0;
};

}  // namespace game
