// HTTP transfers and connections by libcurl's multi interface, for the real network.
#pragma once
#include <functional>
#include <memory>
#include <stop_token>
#include <vector>

#include "engine/core/Clock.h"
#include "engine/net/Http.h"

namespace engine {

class HttpTransfers {
 public:
  HttpTransfers();
  // Drops what is under way; nobody is told.
  ~HttpTransfers();

  void Send(HttpRequest request, std::function<void(HttpReply)> done, std::stop_token stop);
  // Finds the host and connects to it, for others to talk over. `done` owns the socket that it gets, which is
  // -1 after an error.
  void Connect(const std::string& host, int port,
               std::function<void(int socket, const HttpReply& reply)> done, std::stop_token stop);
  void Poll();
  // How many requests have no reply yet.
  int Requests() const;

 private:
  struct Transfer;
  struct Ended;
  void Start(std::unique_ptr<Transfer> transfer);
  // Takes those out of the list that libcurl has done, and those that are stopped or take too long.
  std::vector<Ended> TakeEnded();
  Ended Take(const Transfer* transfer, HttpError error, std::string text);
  void Finish(std::unique_ptr<Transfer> transfer, HttpError error, std::string text);

  const Clock& clock_;
  void* multi_ = nullptr;  // until the first transfer
  std::vector<std::unique_ptr<Transfer>> transfers_;
};

}  // namespace engine
