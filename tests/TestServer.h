// The stand-in server on a real port, a client's network, and time that passes only when it is told to.
#pragma once
#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/core/Scheduler.h"
#include "server/Server.h"
#include "server/WebServer.h"

struct TestServer {
  engine::Run run;
  engine::Clock& clock = engine::Run::Get<engine::Clock>();
  server::Server server;
  server::WebServer web{server.routes};

  // Keeps the server's state in that file; without one, only until the server's end.
  explicit TestServer(const std::string& file = "") : server(file) { clock.SetUtc(1'700'000'000); }

  // Frames of 50 ms. Everything that either side sends in one of them arrives in the next.
  void Play(double seconds) {
    for (int frame = 0; frame < seconds * 20; ++frame) {
      clock.Step(0.05);
      server.Update();
      web.Settle(engine::Network::Get());
      engine::Run::Get<engine::Scheduler>().Step();
    }
  }
};
