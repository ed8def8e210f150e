/*
 * Keeps users, the player's own record and the player's avatars in the local database. A lookup of
 * somebody unknown stores a placeholder and asks the server; the answer ends in UpdateUsersDB,
 * which stamps, writes, announces and then trims the table. The own record lives in a table of its
 * own, and the functions that write it announce nothing. For avatars, the row itself means
 * unlocked, and its flag only says whether it is still new.
 */
#include "game/socialsdk/users/UserDB.h"

#include "game/socialsdk/SocialController.h"
#include "game/socialsdk/Transfer.h"
#include "game/socialsdk/WSUtils.h"
#include "game/socialsdk/store/DB.h"

namespace game {
namespace {

DB& Db() { return SocialSdk::Db(); }

// Leaves updateTime at 0, by which DoRequestNewUserInfo tells a placeholder from a real record.
LocalUser Placeholder(const std::string& userId) {
  return {.userID = userId, .nickname = "Player_" + userId};
}

// Reads the whole record, changes one field and writes it all back, without an announcement. With
// no own record it does nothing, so no half-filled one comes into being.
template <class T>
void ModifySelf(T LocalUser::*field, const T& value) {
  std::optional<LocalUser> self = UserDB::GetSelfUserInfo();
  if (!self) return;
  *self.*field = value;
  UserDB::WriteSelfLocalUser(*self);
}

}  // namespace

bool LocalUser::IsSelf() const { return SocialHelper::IsSelf(userID); }

bool LocalUser::operator==(const LocalUser& other) const {
  // Both sides go through the same list. A field added to LocalUser counts in comparisons only
  // once it is added here too.
  const auto compared = [](const LocalUser& u) {
    return std::tie(u.userID, u.nickname, u.faceURL, u.avf, u.country, u.regTime, u.lastLogin,
                    u.disallowStrangerChat, u.ex, u.extInfo, u.onlineStatus, u.stealth, u.bpTag,
                    u.customStatus);
  };
  return compared(*this) == compared(other);
}

LocalUser UserDB::GetUserInfo(const std::string& userId, bool disableRequest) {
  return GetUserInfos({userId}, disableRequest).front();
}

// Gives one user for each id, in the order of the ids and with repeated ones repeated, after a
// single query for all of them.
std::vector<LocalUser> UserDB::GetUserInfos(const std::vector<std::string>& userIds, bool disableRequest) {
  std::map<std::string, LocalUser> known;
  for (const LocalUser& user : Db().Query<LocalUser>().WhereIn(&LocalUser::userID, userIds).All())
    known[user.userID] = user;
  std::vector<LocalUser> users;
  for (const std::string& id : userIds) {
    if (SocialHelper::IsSelf(id)) {
      // The own placeholder is neither stored nor asked for; the own record comes by the boot
      // sync.
      users.push_back(GetSelfUserInfo().value_or(Placeholder(id)));
      continue;
    }
    // The placeholder enters known as well, so an id that is in the list twice is asked for once.
    // With disableRequest nothing is stored, and a later call can still ask.
    const auto [user, isUnknown] = known.try_emplace(id, Placeholder(id));
    if (isUnknown && !disableRequest) {
      // Has to come before the request: if sending fails, DoRequestNewUserInfo deletes this row,
      // and inserted afterwards it would stay.
      Db().InsertItem(user->second);
      DoRequestNewUserInfo(id);
    }
    users.push_back(user->second);
  }
  return users;
}

std::optional<LocalUser> UserDB::GetSelfUserInfo() {
  return Db().Get(SelfLocalUser{{.userID = SocialHelper::UserId()}});
}

// When sending fails, only a row whose updateTime is 0 is deleted, so a record that the server has
// once filled survives.
void UserDB::DoRequestNewUserInfo(const std::string& userId) {
  const sdk::GetUsersReq request({.operationid = userId, .content = userId});
  // A placeholder that stayed would keep anybody from asking again.
  if (!WSUtils::SendEvent("user.info", request))
    Db().Query<LocalUser>().Where(&LocalUser::userID, userId).Where(&LocalUser::updateTime, 0).Delete();
}

void UserDB::WriteSelfLocalUser(const LocalUser& user) { Db().InsertOrReplace(SelfLocalUser{user}); }

LocalUser UserDB::UpdateSelfLocalUser(const sdk::UserInfo& info) {
  const LocalUser user = Transfer(info);
  WriteSelfLocalUser(user);
  return user;
}

void UserDB::ModifyBpTag(int64_t bpTag) { ModifySelf(&LocalUser::bpTag, bpTag); }
void UserDB::ModifyName(const std::string& nickname) { ModifySelf(&LocalUser::nickname, nickname); }
void UserDB::ModifyAvatar(const std::string& faceURL) { ModifySelf(&LocalUser::faceURL, faceURL); }
void UserDB::ModifyAvf(const std::string& avf) { ModifySelf(&LocalUser::avf, avf); }

void UserDB::UpdateUsersDB(std::vector<LocalUser> users) {
  if (users.empty()) return;
  const int64_t now = SocialSdk::Get().getServerTimestampFunc();
  // The stamp also ends the placeholder state, as updateTime is no longer 0. The list is the
  // function's own copy, so the caller's users stay unstamped.
  for (LocalUser& user : users) user.updateTime = now;
  Db().InsertOrReplaceAll(users);
  SocialController::Instance().socialSdkMsgDispatcher.PublishUserInfoUpdate({std::move(users)});
  UserDataEviction();
}

void UserDB::UserDataEviction() {
  // With 2003 rows the surplus is 3, and the three with the lowest updateTime go. Placeholders, at
  // 0, are the first of them. They are counted too, and may take the table past the limit until
  // the next UpdateUsersDB.
  const DbQuery<LocalUser>& all = Db().Query<LocalUser>();
  if (const int surplus = all.Count() - kMaxRow; surplus > 0)
    all.OrderBy(&LocalUser::updateTime).Take(surplus).Delete();
}

LocalUser UserDB::Transfer(const sdk::UserInfo& info) {
  auto user = game::Transfer::Adapt<LocalUser>(info);
  // Comes after the common fields are filled, so the host's implementation can add to them or
  // override them.
  SocialSdk::UsersMgr().Transfer(info, user);
  return user;
}

LocalUser UserDB::Transfer(const sdk::FriendRequest& request) {
  const LocalUser key{.userID = request.fromuserid()};
  // A request brings just a name and a face. The other fields are kept from the stored row, or
  // stay at their defaults if there is none.
  LocalUser user = Db().Get(key).value_or(key);
  user.nickname = request.fromnickname();
  user.faceURL = request.fromfaceurl();
  return user;
}

bool UserDB::AvatarUnlock(const std::string& avatar) { return Db().Get(LocalUserAvatar{avatar}).has_value(); }

bool UserDB::IsNewAvatar(const std::string& avatar) {
  return Db().Get(LocalUserAvatar{avatar}).value_or(LocalUserAvatar()).isNew;
}

// The row is written with isNew at its default, false, which is what clears the mark.
void UserDB::CloseNewAvatar(const std::string& avatar) { Db().InsertOrReplace(LocalUserAvatar{avatar}); }

void UserDB::AddAvatars(const std::vector<std::string>& avatars) {
  Db().Transaction([&] {
    // Skipping stored avatars keeps one that was already looked at from becoming new again.
    for (const std::string& avatar : avatars)
      if (!AvatarUnlock(avatar)) Db().InsertItem(LocalUserAvatar{avatar, true});
  });
}

void UserDB::UpdateLocalAvatar(const std::vector<std::string>& avatars) {
  std::vector<LocalUserAvatar> rows;
  std::set<std::string> taken;
  // The rows are built before ReplaceAll because IsNewAvatar reads the old ones. If a is stored as
  // new and b as seen, the list a, c, a leaves a still new and c not new, and b is gone. The set
  // drops the second a.
  for (const std::string& avatar : avatars)
    if (taken.insert(avatar).second) rows.push_back({avatar, IsNewAvatar(avatar)});
  Db().ReplaceAll(rows);
}

std::vector<LocalUserAvatar> UserDB::GetAllAvatars() { return Db().Query<LocalUserAvatar>().All(); }

void DefaultSocialUsersImpl::UpdateUserInfoEx(const sdk::UserInfo& info) {
  if (const auto& action = SocialSdk::Get().updateUserInfoExAction) action(info);
}

}  // namespace game
