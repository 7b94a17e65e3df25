/*
 * Carries wishes for missing packs from the game to a worker and brings the news back to the
 * listeners. Wish() puts a wish on the board, the worker's turn hands it to the PackDownload of
 * its kind, and Update() later tells the listeners on the caller's own thread. SetUp() has to come
 * before Start(), which does nothing without a worker. With no worker everything counts as there,
 * and a wish is answered with Whole.
 */
#include "MapLoader/ResourceDownloadManager.h"

#include "Lib_Base/Inc/IQ4Thread.h"
#include "Lib_Base/Inc/Log.h"
#include "MapLoader/PackDownload.h"
#include "platform/Text.h"
#include "platform/Window.h"

#include <cerrno>
#include <chrono>
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

using namespace std::chrono;

namespace
{
constexpr std::string_view Scheme = "http://";

// "host" with the folders "a" and "" becomes the scheme followed by "host/a/": an empty folder
// leaves no double slash. The slash at the end lets names be appended directly.
std::string MakeAddress(std::string address, std::initializer_list<std::string> folders)
{
    if (!address.starts_with(Scheme))
    {
        address.insert(0, Scheme);
    }
    if (address.size() == Scheme.size())
    {
        address += "127.0.0.1";
    }
    if (!address.ends_with('/'))
    {
        address += '/';
    }
    for (const std::string& folder : folders)
    {
        address += folder.empty() ? "" : folder + '/';
    }
    return address;
}
}

// Games that are played in the same folder would spoil each other's downloads: the first one brings them for all.
class ResourceDownloadManager::FolderLock
{
public:
    FolderLock()
    {
        std::error_code error;
        std::filesystem::create_directory(DownloadFolder, error);
        // The lock hangs on this open descriptor and ends with it, even when the game crashes.
        // O_CLOEXEC keeps programs that the game starts from inheriting it.
        Folder = open(DownloadFolder, O_RDONLY | O_DIRECTORY | O_CLOEXEC);
        // EWOULDBLOCK alone means that another game holds the folder. After a different error,
        // such as EBADF when the folder could not be opened, this game goes on as if the lock were
        // its own.
        IsOurs = flock(Folder, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK; // some disks know no locks
    }
    ~FolderLock()
    {
        if (Folder >= 0)
        {
            close(Folder);
        }
    }
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

    explicit operator bool() const { return IsOurs; }

private:
    int Folder;
    bool IsOurs;
};

struct ResourceDownloadManager::Worker
{
    Worker(std::string address, PackBoard& board) : Board(board), Queue(Session, std::move(address))
    {
        // The order is that of PackKind, as Turn() finds the pack of a wish by its number. This
        // runs in SetUp(), before there is a thread.
        for (size_t i = 0; i < PackKindCount; ++i)
        {
            Packs[i] = std::make_unique<PackDownload>(PackKind(i), Session, Queue, Board);
        }
        Board.SetIdle(false);
    }

    bool HasWork() const
    {
        return std::ranges::any_of(Packs, [](const auto& packs) { return packs->HasWork(); });
    }

    // Files are read and unpacked in short pieces, so that the next one is on its way meanwhile.
    void Turn(uint32_t milliseconds)
    {
        constexpr auto longestWork = 8ms;
        for (const PackWish& wish : Board.TakeWishes())
        {
            Packs[size_t(wish.Kind)]->Want(wish.Pack, wish.How);
        }
        Queue.Turn();
        // With files to read or unpack it just looks at the network; otherwise it may sleep there
        // for the whole time given.
        Session.Turn(HasWork() ? 0 : milliseconds);
        const auto end = steady_clock::now() + longestWork;
        // The packs get one round even when none has work, since their lists and waiting wishes
        // need turns as well. The time is looked at between rounds, so a slow round may exceed the
        // 8 ms.
        do
        {
            std::ranges::for_each(Packs, [](auto& packs) { packs->Turn(); });
        } while (HasWork() && steady_clock::now() < end);
        Board.SetIdle(std::ranges::all_of(Packs, [](const auto& packs) { return packs->IsIdle(); }));
    }

    PackBoard& Board;
    HttpSession Session;
    HttpDownloader Queue;
    std::array<std::unique_ptr<PackDownload>, PackKindCount> Packs;
};

class ResourceDownloadManager::WorkerThread final : public IQ4Thread
{
public:
    explicit WorkerThread(Worker& work) : Work(work) {}
    // Joins while Run() and Work still exist. It does not ask the thread to stop: that has to be
    // done before.
    ~WorkerThread() override { Join(); }

private:
    void Run() override
    {
        constexpr uint32_t patience = 100;
        while (!IsStopRequested())
        {
            Work.Turn(patience);
        }
    }

    Worker& Work;
};

// Defined here, where FolderLock, Worker and WorkerThread are complete, as the unique_ptr members
// need them to be.
ResourceDownloadManager::ResourceDownloadManager() = default;

ResourceDownloadManager::~ResourceDownloadManager()
{
    // Stop comes before Wake, so that the thread finds the request when it leaves its wait. The
    // members then go in reverse order: the thread is joined, the worker ends, and the folder is
    // unlocked last.
    if (Thread)
    {
        Thread->Stop();
        Work->Session.Wake();
    }
}

void ResourceDownloadManager::SetUp(const std::string& address, const std::string& firstFolder,
                                    const std::string& secondFolder)
{
    if (address.empty())
    {
        return;
    }
    // Taken before the worker is made, because its packs already move files in the folder when
    // they are constructed.
    Lock = std::make_unique<FolderLock>();
    if (*Lock)
    {
        Work = std::make_unique<Worker>(MakeAddress(address, {firstFolder, secondFolder}), Board);
    }
    else
    {
        WriteLog("ResourceDownload", "Another game downloads into this folder.");
    }
}

void ResourceDownloadManager::Start()
{
    if (Work)
    {
        // From here on the thread calls Work->Turn(). Calling Turn() of the manager as well would
        // put two threads into the same worker.
        Thread = std::make_unique<WorkerThread>(*Work);
        Thread->Start();
    }
}

void ResourceDownloadManager::Turn(uint32_t milliseconds)
{
    if (Work)
    {
        Work->Turn(milliseconds);
    }
}

void ResourceDownloadManager::Update()
{
    // How far the thread has got differs from run to run, so the news is taken after it has come
    // to rest. Without a thread nobody would end this wait.
    if (Thread && GameWindow::IsRepeatable()) // each run is the same
    {
        Board.AwaitIdle();
    }
    for (const PackNews& news : Board.TakeNews())
    {
        Tell(news);
    }
}

void ResourceDownloadManager::Tell(const PackNews& news)
{
    const auto found = Listeners.find({news.Kind, news.Pack});
    const auto notify = [&](auto call)
    {
        if (found != Listeners.end())
        {
            found->second.Notify(call);
        }
    };
    switch (news.What)
    {
    case PackNews::Progress:
        notify([&](IResourceLoadProgressEvent& listener) { listener.OnProgress(news.Percent); });
        break;
    case PackNews::Unpacking: notify([](IResourceLoadProgressEvent& listener) { listener.OnUnpacking(); }); break;
    case PackNews::Whole:
    case PackNews::Failed:
    {
        const bool isWhole = news.What == PackNews::Whole;
        if (found != Listeners.end())
        {
            const auto ended = Listeners.extract(found); // who asks again inside waits for another end
            ended.mapped().Notify([=](IResourceLoadProgressEvent& listener) { listener.OnFinished(isWhole); });
        }
        // These listeners hear of objects whether or not somebody awaited that one, but not of
        // failures.
        if (news.Kind == PackKind::Object && isWhole)
        {
            ObjectListeners.Notify([&](IObjectLoadedEvent& listener) { listener.OnObjectLoaded(news.Pack); });
        }
        break;
    }
    }
}

bool ResourceDownloadManager::IsThere(PackKind kind, const std::string& pack)
{
    return !Work || !Board.IsLacking(kind, ToLower(pack));
}

void ResourceDownloadManager::Wish(PackKind kind, const std::string& pack, Haste haste)
{
    if (Work)
    {
        Board.Wish({kind, ToLower(pack), haste});
        // The wish has to be on the board first, or the worker could wake, find nothing and wait
        // again.
        Work->Session.Wake();
    }
    else
    {
        // The answer goes through the board, too, so a listener hears it in the next Update() and
        // not from within its own request.
        Board.Tell({kind, ToLower(pack), PackNews::Whole});
    }
}

void ResourceDownloadManager::Await(PackKind kind, const std::string& pack, IResourceLoadProgressEvent& listener)
{
    Listeners[{kind, ToLower(pack)}].Add(&listener);
}

void ResourceDownloadManager::DownloadMap(const std::string& scene, IResourceLoadProgressEvent& listener)
{
    Await(PackKind::Map, scene, listener);
    Wish(PackKind::Map, scene, Haste::Held);
}

void ResourceDownloadManager::PrefetchMaps(const std::vector<std::string>& scenes)
{
    for (const std::string& scene : scenes)
    {
        // A map that is there makes no wish and so brings no news.
        if (!IsMapDownloaded(scene))
        {
            Wish(PackKind::Map, scene, Haste::None);
        }
    }
}

bool ResourceDownloadManager::IsRolePackReady()
{
    if (Thread && GameWindow::IsRepeatable())
    {
        Board.AwaitIdle();
    }
    return IsThere(PackKind::Role, "");
}

void ResourceDownloadManager::DownloadRolePack(IResourceLoadProgressEvent& listener)
{
    AwaitRolePack(listener);
    Wish(PackKind::Role, "", Haste::Held);
}
