// The other files only register their benchmarks.
#include <benchmark/benchmark.h>

#include <memory>
#include <string_view>

#include "benchmarks/FirstFrame.h"

namespace {

// One that couldn't do its work has measured nothing: the program fails, too.
class Reporter : public benchmark::BenchmarkReporter {
 public:
  bool ReportContext(const Context& context) override { return shown_->ReportContext(context); }
  void ReportRuns(const std::vector<Run>& runs) override {
    for (const Run& run : runs) hasFailed |= run.error_occurred;
    shown_->ReportRuns(runs);
  }
  void Finalize() override { shown_->Finalize(); }

  bool hasFailed = false;

 private:
  const std::unique_ptr<BenchmarkReporter> shown_{benchmark::CreateDefaultDisplayReporter()};
};

}  // namespace

int main(int count, char** arguments) {
  if (count == 2 && arguments[1] == kFirstFrame) return PlayFirstFrame();
  benchmark::Initialize(&count, arguments);
  if (benchmark::ReportUnrecognizedArguments(count, arguments)) return 1;
  Reporter reporter;
  benchmark::RunSpecifiedBenchmarks(&reporter);
  return reporter.hasFailed;
}
