/*
 * Parses the project's settings.json into a protobuf message and hands out a reference to it
 * through engine::Run.
 */
#include "server/content/Settings.h"

#include <google/protobuf/util/json_util.h>

#include "engine/core/Files.h"
#include "engine/core/Run.h"
#include "game/protocol/game/session.pb.h"

namespace server {

namespace {

struct Settings {
  Settings() {
    const std::string file = engine::Files::Project("server/content/settings.json");
    // The parser's default options refuse unknown names, so a misspelt setting throws below
    // instead of being dropped.
    const auto read =
        google::protobuf::util::JsonStringToMessage(engine::Files::Read(file).value_or(""), &values);
    if (!read.ok()) throw std::runtime_error(fmt::format("{}: {}", file, read.ToString()));
  }
  ::game_social_sdk::GameConfig values;
};

}  // namespace

const ::game_social_sdk::GameConfig& GameSettings() { return engine::Run::Get<Settings>().values; }

}  // namespace server
