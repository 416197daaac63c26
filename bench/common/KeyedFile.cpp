#include <benchmark/benchmark.h>

#include <filesystem>
#include <fstream>
#include <string>

#include "common/keyedfile/DataXStorage.h"

namespace quorvel {
namespace {

// A database-like file of 50 MB: 100,000 elements, every tenth with a name of its own.
class LargeFile {
 public:
  static constexpr int Elements = 100000;

  LargeFile() : path_((std::filesystem::temp_directory_path() / "quorvel-large.infx").string()) {
    std::ofstream file(path_, std::ios::binary);
    file << "<QUORVEL_Datafile>\r\n<Header>\r\n<filetype>DATA</filetype>\r\n<version>1</version>\r\n</Header>\r\n";
    std::string profile = "0.50000";
    for (int n = 1; n < 50; ++n) profile += ",0.50000";
    for (int n = 0; n < Elements; ++n) {
      const std::string name = NameOf(n);
      file << "  <" << name << ">\r\n     <ID> " << n << " </ID>\r\n     <Profile> " << profile
           << " </Profile>\r\n     <Remark> something about it </Remark>\r\n  </" << name << ">\r\n";
    }
    file << "</QUORVEL_Datafile>\r\n";
  }
  ~LargeFile() { std::filesystem::remove(path_); }

  const std::string& Path() const { return path_; }
  static std::string NameOf(int n) { return n % 10 == 0 ? "E" + std::to_string(n) : "PROFILE"; }

 private:
  std::string path_;
};

const LargeFile& File() {
  static const LargeFile file;
  return file;
}

void CountBytes(benchmark::State& state) {
  state.SetBytesProcessed(state.iterations() * std::filesystem::file_size(File().Path()));
}

// What everything else is measured against.
void PlainLines(benchmark::State& state) {
  for (auto _ : state) {
    std::ifstream file(File().Path());
    std::size_t length = 0;
    for (std::string line; std::getline(file, line);) length += line.size();
    benchmark::DoNotOptimize(length);
  }
  CountBytes(state);
}

void OpenFile(benchmark::State& state) {
  for (auto _ : state) {
    TDataXStorage file;
    file.InitXFileReader(File().Path());
    benchmark::DoNotOptimize(file);
  }
  CountBytes(state);
}

// Every tag of every occurrence of every name.
void ReadEverything(benchmark::State& state) {
  for (auto _ : state) {
    TDataXStorage file;
    file.InitXFileReader(File().Path());
    double sum = 0;
    const auto read = [&](const std::string& name) {
      const int count = file.Collectelements(name);
      for (int n = 0; n < count; ++n)
        sum += file.GetTagValueAsInt(n, "ID", 0) + file.GetTagValueAsFloatCollection(n, "Profile").back();
    };
    read("PROFILE");
    for (int n = 0; n < LargeFile::Elements; n += 10) read(LargeFile::NameOf(n));
    benchmark::DoNotOptimize(sum);
  }
  CountBytes(state);
}

BENCHMARK(PlainLines)->Unit(benchmark::kMillisecond);
BENCHMARK(OpenFile)->Unit(benchmark::kMillisecond);
BENCHMARK(ReadEverything)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace quorvel
