// What players can do on the server. A feature is a file of this folder that ends like this; no list names
// it:
//
//   FEATURE(Guides) {
//     game.Answer("user.guide.start", BeginGuide);  // Service.h; `social` is the other socket
//     on.Snapshot(AddGuides);                       // Hooks.h
//     on.Deeds(FinishProvenGuides);
//   }
//
// Its data is a sheet of its own: see Rows() in server/content/Content.h. Buffs.cpp is one to imitate.
#pragma once
#include "server/Hooks.h"
#include "server/Service.h"

namespace server {

// All of them: those that let the player in, then the others by their names.
void AddFeatures(Service& game, Service& social);

bool RegisterFeature(std::string_view name, void (*add)(Service& game, Service& social, Hooks& on));

}  // namespace server

#define FEATURE(Name)                                                                               \
  static void Plug##Name(::server::Service& game, ::server::Service& social, ::server::Hooks& on);  \
  [[maybe_unused]] static const bool kFeature##Name = ::server::RegisterFeature(#Name, Plug##Name); \
  static void Plug##Name(::server::Service& game, ::server::Service& social, ::server::Hooks& on)
