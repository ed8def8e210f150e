// Messages with random fields: plausible ones, so that they get past the first checks, and extreme ones.
// Every request and every bound event gets them by itself.
// FUZZ=50 ./test --gtest_filter='*Fuzz*' tries fifty times as many.
#pragma once
#include <map>
#include <memory>
#include <random>
#include <string>
#include <string_view>
#include <vector>

namespace google::protobuf {
class FieldDescriptor;
class Message;
}  // namespace google::protobuf

class Fuzz {
 public:
  // The same seed gives the same messages.
  explicit Fuzz(int seed) : random_(static_cast<unsigned>(seed)) {}
  // How many seeds a test is to try.
  static int Seeds();

  // Bytes that no message type can read. Client and server complain of them, and name the type that they
  // expected.
  static constexpr const char* kBroken = "\x0a";
  // The message type that such a complaint names at its end; empty when it names none.
  static std::string TypeIn(std::string_view complaint);

  // Remembers the values in this message: they are plausible for fields of the same name or meaning.
  void Learn(const google::protobuf::Message& message);
  // A message of that type, serialized.
  std::string Make(const std::string& type);
  // To be called when the last message got further than others: many of the next ones are like it but for one
  // field. The very next ones have money among their goods, which may pay for itself.
  void Keep() { Keep(made_); }
  void Keep(const google::protobuf::Message& message);
  // The last message, as text for people.
  const std::string& Last() const { return last_; }
  int Below(size_t count) { return static_cast<int>(random_() % count); }

 private:
  using Field = google::protobuf::FieldDescriptor;
  void Keep(const std::shared_ptr<google::protobuf::Message>& message);
  void PlanMoneyIn(const google::protobuf::Message& message);
  void Fill(google::protobuf::Message& message, int depth);
  void Add(google::protobuf::Message& message, const Field& field, int depth);
  bool IsWild() { return Below(100) < wildness_; }
  int64_t Number(const Field& field);
  std::string Text(const Field& field);

  std::mt19937 random_;
  int wildness_ = 0;                                     // percent of extreme fields in the message at hand
  std::map<std::string, std::vector<int64_t>> numbers_;  // by the field's name
  std::map<std::string, std::vector<std::string>> texts_;
  std::shared_ptr<google::protobuf::Message> made_;
  std::map<std::string, std::vector<std::shared_ptr<google::protobuf::Message>>> kept_, planned_;  // by type
  std::string last_;
};
