// The files that the game reads the content from: those that ship with it, and those that it fetches from the
// server.
#pragma once
#include <map>
#include <string>

#include "server/ConfigFiles.h"
#include "server/content/Content.h"

namespace server {

// As engine::Files::BuiltIn finds them, by name.
std::map<std::string, std::string> BuiltInFiles(const Content& content);

// Offers everything for download, the tables for those who know the secret of the files.
void Publish(const Content& content, ConfigFiles& files);

}  // namespace server
