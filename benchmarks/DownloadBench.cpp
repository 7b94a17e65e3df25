/*
 * Measures the download of a map with 2000 small files and a large one from a server on loopback,
 * against fetching the same files with a single curl handle. Served writes the files, packs them
 * and serves them, and its Clear() removes what an earlier iteration has fetched. Both benchmarks
 * pause the timing for that, so each iteration starts without the files. Real time is compared, so
 * waiting counts too.
 */
#include "benchmarks/Compare.h"
#include "Lib_Base/Inc/MD5.h"
#include "MapLoader/ResourceDownloadManager.h"
#include "platform/Files.h"
#include "practice/folder/Packs.h"
#include "practice/server/Downloads.h"
#include "tests/GameFolder.h"

#include <curl/curl.h>
#include <fstream>

namespace fs = std::filesystem;

namespace
{
constexpr int SmallCount = 2000;
constexpr size_t SmallSize = 8'000, LargeSize = 200 << 20;
const std::string Scene = "Mod/Scene/Large/";

// A map with all its files, on loopback.
class Served
{
public:
    Served()
    {
        std::string content(SmallSize, 'x');
        for (int i = 0; i < SmallCount; ++i)
        {
            const std::string name = "Mesh/" + std::to_string(i) + ".msh";
            // The name makes each content different without changing its size. Later names are
            // never shorter, so nothing of an earlier one remains.
            content.replace(0, name.size(), name);
            Add(name, content);
        }
        // Added last, so Files.back() is the large file, which Download looks for at the end.
        Add("Large.map", std::string(LargeSize, 'y'));
        // Packing comes after all files are written and before they are served.
        PackServed("served");
        Server.Serve("served");
    }

    void Clear() const
    {
        for (const char* folder : {"Mod", "DLTEMP", "Maps"})
        {
            fs::remove_all(folder);
        }
        // Fetch opens its files directly, and a file stream does not create missing folders.
        fs::create_directories(Scene + "Mesh");
    }

    GameFolder Folder;
    PracticeDownloads Server;
    std::vector<std::string> Files;

private:
    void Add(const std::string& name, const std::string& content)
    {
        Files.push_back(Scene + name);
        Folder.Write("served/" + Files.back(), content);
    }
};

struct End : IResourceLoadProgressEvent
{
    void OnFinished(bool whole) override { Result = whole; }
    // Empty until the download is over, then true or false for success or failure.
    std::optional<bool> Result;
};

void Download(benchmark::State& state)
{
    const Served served;
    for (auto _ : state)
    {
        state.PauseTiming();
        // The manager goes before its files are removed, and a new one begins only in the emptied
        // folders.
        ResourceDownloadManager::Destroy();
        served.Clear();
        ResourceDownloadManager& downloads = ResourceDownloadManager::BeginAnew();
        state.ResumeTiming();
        // The manager reports to this object, which therefore has to live until the result is
        // there. The loop below sees to that.
        End end;
        downloads.SetUp(served.Server.GetAddress(), "", "");
        downloads.DownloadMap("Large", end);
        while (!end.Result)
        {
            downloads.Turn(100);
            downloads.Update();
        }
        // Success must be reported and the large file must be found as well.
        if (!*end.Result || !Files::Find(served.Files.back()))
        {
            state.SkipWithError("it did not come");
        }
    }
    // Done while the server still exists, as that goes only at the end of the function.
    ResourceDownloadManager::Destroy();
}

// The same requests over one connection, one after the other: what arrives is written, and its digest made.
void Fetch(benchmark::State& state)
{
    const Served served;
    struct Target
    {
        std::ofstream File;
        MD5 Digest;
    };
    // The plus makes a plain function pointer of the lambda, which curl_easy_setopt needs because
    // it takes its value as a variadic argument. Returning another count than was given would make
    // curl stop the transfer.
    const auto take = +[](char* bytes, size_t one, size_t size, void* target)
    {
        auto& [file, digest] = *static_cast<Target*>(target);
        file.write(bytes, std::streamsize(one * size));
        digest.Add({bytes, one * size});
        return one * size;
    };
    for (auto _ : state)
    {
        state.PauseTiming();
        served.Clear();
        state.ResumeTiming();
        // One handle for all 2001 requests lets curl keep its connection open between them.
        CURL* request = curl_easy_init();
        curl_easy_setopt(request, CURLOPT_WRITEFUNCTION, take);
        curl_easy_setopt(request, CURLOPT_BUFFERSIZE, 200L * 1024);
        for (const std::string& file : served.Files)
        {
            Target target{std::ofstream(file, std::ios::binary), {}};
            curl_easy_setopt(request, CURLOPT_URL, (served.Server.GetAddress() + file).c_str());
            // Set anew for each file, since each has its own target. That target closes its file
            // at the end of the round, within the measured time.
            curl_easy_setopt(request, CURLOPT_WRITEDATA, &target);
            if (curl_easy_perform(request) != CURLE_OK)
            {
                state.SkipWithError("it did not come");
            }
            benchmark::DoNotOptimize(target.Digest.Finish());
        }
        curl_easy_cleanup(request);
    }
}

const bool Added = Compare("download", Download, Fetch, Measured::RealTime);
}
