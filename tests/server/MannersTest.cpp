// What no player can do to others, and what is left of players who delete their account.
#include <gtest/gtest.h>

#include "engine/core/Database.h"
#include "game/protocol/Game.h"
#include "game/protocol/Social.h"
#include "game/rules/ChatConst.h"
#include "game/rules/ItemIds.h"
#include "game/rules/SocialRules.h"
#include "game/rules/UnlockModuleType.h"
#include "server/Calendar.h"
#include "server/content/Content.h"
#include "server/features/Items.h"
#include "server/neighbours/Habits.h"
#include "server/social/Chat.h"
#include "server/social/Friendships.h"
#include "server/social/Traces.h"
#include "tests/SecondPlayer.h"
#include "tests/TempFolder.h"
#include "tests/TestServer.h"

namespace game {
namespace {

namespace sdk = social_sdk_ws;

// Players send requests to a server whose data is in a file of its own, and the tests check the
// reply code or read the rows of that file. Names are tried against look-alikes, empty ones and
// names kept from an earlier run; talk in the world channel against limits on count and level.
// Deleting a player is checked through the file, because a trace may sit in rows that belong to
// somebody else. Refusals come as a code other than 0, and a name that was accepted stays taken
// until its bearer changes it.
constexpr int kLevel = 12;

// A base class rather than a member: bases are built first and in the order they are listed, and
// TestServer needs the path in its constructor. For the same reason the folder outlives the server
// that writes into it.
struct Folder {
  const TempFolder folder;
};

class MannersTest : public testing::Test, protected Folder, protected TestServer {
 protected:
  MannersTest() : TestServer(std::string(folder) + "/server.db") {}

  int Say(SecondPlayer& who, const std::string& text, int group = server::WorldChannel().id) {
    // Player and counter together give each message an id of its own, so that saying the same
    // words again isn't taken for the same message.
    const sdk::MsgData message({.groupid = std::to_string(group),
                                .clientmsgid = fmt::format("{}-{}", who.id, ++said_),
                                .sessiontype = ChatConst::WorldChannelChatType,
                                .contenttype = sdk::Text,
                                .content = text});
    return who.social.Ask("chat.send", message).code;
  }
  int Rename(SecondPlayer& who, const std::string& name) {
    return who.social.Ask("user.nickname.change", sdk::NicknameChangeReq({.nickname = name})).code;
  }
  // Rows of the server's file.
  int RowsWith(const std::string& text) {
    int count = 0;
    // Opens the file a second time beside the running server. The search is for exact letters, so
    // a spelling in capitals has to be looked for separately.
    engine::Database(std::string(folder) + "/server.db")
        .Execute(
            "SELECT owner || name || key || value FROM lists WHERE instr(owner || name || key || value, ?)",
            std::vector<engine::DbValue>{text}, [&](std::span<engine::DbValue> cells) {
              // Keeps the beginning of the last row found, so that a failed check can show where
              // the text was left.
              ++count;
              last_ = std::get<std::string>(cells[0]).substr(0, 300);
            });
    return count;
  }

  SecondPlayer anna{server, kLevel}, ben{server, kLevel};
  std::string last_;
  int said_ = 0;
};

TEST_F(MannersTest, NothingIsLeftOfADeletedPlayer) {
  const std::string name = "Zebulon", words = "Quinces are ripe";
  ASSERT_EQ(Rename(ben, name), 0);
  // Name and words are spread over as many places as possible: a friendship, a post, the world
  // channel, a message on her page, a follow and a like. Several of them concern Anna, who stays.
  server.realm.Do([&] {
    server::Befriend(server.realm, anna.id, ben.id);
    server::PostToUser(server.realm, ben.id, anna.id, words);
  });
  ASSERT_EQ(Say(ben, words), 0);
  const ws::SendUserMessageReq post({.receiveid = std::to_string(anna.id), .content = words});
  ASSERT_EQ(ben.game.Ask("social.add.message", post).code, 0);
  const ws::UserFollowActionReq follow({.otherid = std::to_string(anna.id)});
  ASSERT_EQ(ben.game.Ask("social.follow.action", follow).code, 0);
  ASSERT_EQ(ben.game.Ask("friend.like", ws::FriendLikeReq({.touserid = std::to_string(anna.id)})).code, 0);
  // The pattern finds the row that holds the name in plain capitals, as LIKE ignores the case of
  // such letters. It is copied under a key with an accent, which has to be forgotten as well.
  engine::Database(std::string(folder) + "/server.db")
      .Execute(
          "INSERT INTO lists SELECT owner, name, 'Z\u00C9BULON', value, 0 FROM lists"
          " WHERE name LIKE 'Bearer%' AND key LIKE 'ZEB%'");  // as older versions spelled it
  // The traces must be there before the deletion, or finding none afterwards would prove nothing.
  ASSERT_EQ(RowsWith("Z\u00C9BULON"), 1);
  ASSERT_GT(RowsWith(name), 2);
  ASSERT_GT(RowsWith(words), 2);

  server.realm.Do([&] { server::ForgetPlayer(ben.player); });
  EXPECT_EQ(RowsWith(name), 0) << last_;
  EXPECT_EQ(RowsWith("Z\u00C9BULON"), 0);
  EXPECT_EQ(RowsWith(words), 0) << last_;
  // The friendship has to be gone from her side too, which leaves the friend that the system
  // provides.
  EXPECT_EQ(server::FriendsOf(server.realm, anna.id), std::vector{server::kSystemFriend});
}

TEST_F(MannersTest, NobodyIsCalledLikeSomebodyElse) {
  ASSERT_EQ(Rename(ben, "Rosalind"), 0);
  // Ben has the name now. The list tries it with other case and spacing, with Cyrillic letters,
  // accents and mathematical ones; it also has a neighbour's name, a mark that turns the writing
  // direction so that "neb" reads as "ben", and names in which nothing can be read.
  for (const char* name :
       {"Rosalind", "ROSA LIND", "R\u043Es\u0430lind", "Granny Maple", "Granny\u200B", "\u202Eneb", "\u3164",
        "Rosa\u00A0lind", "Rosa\u2009lind", "Ros\u0323alind", "Ros\u00E1lind", "Rosal\u026And",
        "Rosa\u04CFind", "\U0001D411osalind", "Granny \u13B7aple", " ", "...", "\u2764"})
    EXPECT_NE(Rename(anna, name), 0) << name;
  // These are missed when names are compared in capitals: a small Greek nu looks like a v, but its
  // capital looks like an N. The small shape has to be compared as well.
  for (const char* name : {"Granny \U0001D426aple", "Ra\u03BDi", "G\u03C5s", "Rosali\u03B7d"})
    EXPECT_NE(Rename(anna, name), 0) << name << " has a small letter that looks like another one";
  // Hyphens, digits, accents and other scripts are welcome as long as they resemble nobody. Each
  // success also gives up the name she had before.
  for (const char* name : {"Mei-Lin 2", "\u8336", "Zo\u00EB", "\u042E\u043B\u044F"})
    EXPECT_EQ(Rename(anna, name), 0) << name;
  // A name made of "Player_" and a number is open to the player with that id alone, even if the
  // other one doesn't use it.
  EXPECT_NE(Rename(anna, fmt::format("Player_{}", ben.id)), 0);
  EXPECT_EQ(Rename(anna, fmt::format("Player_{}", anna.id)), 0);
  sdk::CreateGroupReq team;
  team.mutable_groupinfo()->set_grouptype(int(GroupType::Team));
  // Teams follow rules for names as well: neither a player's name in disguise, nor one without
  // letters.
  for (const char* name : {"Rosa\u00A0lind", "Clan!", "\u2764"}) {
    team.mutable_groupinfo()->set_groupname(name);
    EXPECT_NE(anna.social.Ask("group.create", team).code, 0) << name;
  }
  // Ben has to take another name first; that releases "Rosalind" for Anna.
  EXPECT_EQ(Rename(ben, "Ben"), 0);
  EXPECT_EQ(Rename(anna, "Rosalind"), 0) << "it is free again";
}

TEST_F(MannersTest, WhatIsFoundedHasANameToRead) {
  // With diamonds in her purse, a refusal below can't be for want of them.
  server.realm.Do([&] { server::GiveItems(anna.player, {{kDiamondKey, 100}}); });
  const auto found = [&](const std::string& name) {
    sdk::CreateGroupReq clan;
    clan.mutable_groupinfo()->set_grouptype(int(GroupType::Clan));
    clan.mutable_groupinfo()->set_groupname(name);
    return anna.social.Ask("group.create", clan);
  };
  // These have to fail before the clan is founded, since afterwards being in a clan would be
  // another reason to refuse. The last one consists of a filler character that shows as blank.
  for (const char* name : {"", "   ", "...", "\u3164\u3164\u3164"}) EXPECT_NE(found(name).code, 0) << name;
  const std::string clan = found("Tea").As<sdk::CreateGroupResp>().groupinfo().groupid();
  const auto addRole = [&](const std::string& name) {
    return anna.social.Ask("group.role.add", sdk::GroupRoleAddReq({.groupid = clan, .rolename = name})).code;
  };
  EXPECT_EQ(addRole("Baker"), 0);
  for (const char* name : {"", " "}) EXPECT_NE(addRole(name), 0) << name;
  sdk::GroupRoleUpdateReq change({.groupid = clan});
  // No name is set in this change. For a custom role that is refused, while the same request for
  // the ordinary member's role is accepted.
  change.mutable_roleinfo()->set_roleid(GroupRoleType::GroupCustom);
  EXPECT_NE(anna.social.Ask("group.role.update", change).code, 0);
  change.mutable_roleinfo()->set_roleid(GroupRoleType::GroupMember);
  EXPECT_EQ(anna.social.Ask("group.role.update", change).code, 0);
}

// Opens the same file again, without what only this version keeps.
TEST(NamesTest, AnUpdateLeavesPlayersTheirNames) {
  const TempFolder folder;
  const std::string file = std::string(folder) + "/server.db";
  const auto rename = [](SecondPlayer& who, const char* name) {
    return who.social.Ask("user.nickname.change", sdk::NicknameChangeReq({.nickname = name})).code;
  };
  {
    // The braces end this server before its file is changed and opened by the next one.
    TestServer before(file);
    SecondPlayer ben(before.server, kLevel);
    ASSERT_EQ(rename(ben, "Jos\u00E9"), 0);
  }
  // Without these rows the second server can't look up who bears a name and has to find it out
  // from the players it has stored.
  engine::Database(file).Execute("DELETE FROM lists WHERE name LIKE 'Bearer%' OR name LIKE 'WayOfLooking%'");
  TestServer now(file);
  SecondPlayer anna(now.server, kLevel);
  // The name differs by an accent from one whose player hasn't entered since. "Josefa" is merely
  // longer and therefore free.
  EXPECT_NE(rename(anna, "Jose"), 0) << "its bearer hasn't come back yet";
  EXPECT_EQ(rename(anna, "Josefa"), 0);
}

TEST_F(MannersTest, TheWorldHearsPeopleRatherThanNeighbours) {
  std::vector<std::unique_ptr<SecondPlayer>> crowd;
  for (int i = 0; i < 20; ++i) crowd.push_back(std::make_unique<SecondPlayer>(server, 6));
  // What was said while the crowd arrived doesn't count towards the hour.
  anna.social.Pushes().clear();
  for (int minute = 0; minute < 60; ++minute) {
    clock.SetUtc(clock.Utc() + 60);
    Play(0.1);
  }
  EXPECT_LE(anna.social.Pushes<sdk::MsgData>("im.msg.receive").size(), 20u) << "in an hour";
  int heard = 0;
  // Of a hundred tries in a row thirty are let through. Ten seconds later there is room again for
  // at least one message.
  for (int i = 0; i < 100; ++i) heard += Say(ben, "Buy my corn!") == 0;
  EXPECT_EQ(heard, 30);
  clock.SetUtc(clock.Utc() + 10);
  EXPECT_EQ(Say(ben, "Sorry"), 0);
}

TEST_F(MannersTest, TheSheetSaysWhoMayWriteToTheWorld) {
  // She has to speak before the level is raised, as this shows that the channel was open to her.
  ASSERT_EQ(Say(anna, "Hello"), 0);
  auto& features = engine::Run::Get<server::Content>().features;
  // Changes the content of the running server. Both players are of level 12 and the channel now
  // asks for 13, so Dora, who enters afterwards, is refused.
  std::ranges::find(features, int(UnlockModuleType::WorldChatSend), &server::Feature::module)->level =
      kLevel + 1;
  SecondPlayer dora(server, kLevel);
  EXPECT_NE(Say(dora, "Am I too young?"), 0);
  Play(1);
  EXPECT_EQ(Say(anna, "You will be heard as I am"), 0) << "nobody loses what was open to them";
}

}  // namespace
}  // namespace game
