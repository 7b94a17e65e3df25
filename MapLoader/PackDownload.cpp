/*
 * Keeps the packs of one kind up to date. It fetches the server's list (There), compares it with
 * the list of what is installed (Here), and runs a job for each wanted pack that lacks files. A
 * finished job leaves a note on the disk before Install moves its files and enters them in Here,
 * so that an interrupted installation can be taken up by the next constructor. Turn drives all of
 * this and must be called again and again; wishes that cannot be served yet stay in Waiting.
 */
#include "MapLoader/PackDownload.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Log.h"
#include "MapLoader/FileMoves.h"
#include "platform/Clock.h"
#include "platform/Files.h"
#include "platform/Text.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace fs = std::filesystem;
using enum DownloadErrorCode;

namespace
{
constexpr char LogName[] = "ResourceDownload";
constexpr size_t LargestList = 16 << 20;
constexpr uint64_t TimeBetweenTries = 30'000;  // for the list, while the server is away
constexpr char NoteFolder[] = "DLTEMP/Whole/"; // says which packs in the virtual folder are whole

// Where the packs of one kind come from and where their files may go. A source with a Whole
// archive has a single pack, whose name is empty; the others have one for each top folder of the
// list.
struct PackSource
{
    const char* List;                   // on the server, and in the game folder
    const char *Patch, *Whole;          // archives; without them, each file comes by itself
    std::array<const char*, 2> Folders; // where its files may lie, in lower case
    bool HasOwnFolder;                  // in there, each pack has one of its name
    const char* Error;
};
// The kind is the index, so the order must be that of PackKind.
constexpr PackSource Sources[PackKindCount] = {
    {"Packed/RVN.txt",
     "Packed/RPatch.7z",
     "Packed/RPack.7z",
     {"mod/object/avatar/"},
     false,
     "Role pack download error"},
    {"Sound/sndvn.xml", nullptr, "Sound/Sound.7z", {"mod/sound/", "mod/bgm/"}, false, "Sound download error"},
    {"Maps/Maps.vn", nullptr, nullptr, {"mod/scene/"}, true, "Map download error, mapid: "},
    {"Objects/Objects.vn",
     nullptr,
     nullptr,
     {"mod/object/normal/", "mod/object/mount/"},
     false,
     "Object download error, mapname: "},
};

const PackSource& GetSource(PackKind kind)
{
    return Sources[size_t(kind)];
}

// Of a file in the list: below the folder of its pack it has the path of the game folder.
std::string GetPlace(const VnFileInfo& file)
{
    // "m1/mod/scene/m1/a.x" becomes "mod/scene/m1/a.x". Without a slash, npos + 1 is 0 and the
    // path stays whole.
    return file.NameWithPath.substr(file.NameWithPath.find('/') + 1);
}

// Pack and place must be in lower case. The slash behind the pack keeps "m1" from matching the
// folder of "m10".
bool MayLieThere(const PackSource& source, const std::string& pack, const std::string& place)
{
    return std::ranges::any_of(
        source.Folders, [&](const char* folder)
        { return folder && place.starts_with(source.HasOwnFolder ? folder + pack + "/" : folder); });
}

// The top folder has one for each pack, where the source has several.
std::string GetPackName(const PackSource& source, const std::string& folder)
{
    return source.Whole ? "" : folder;
}

// Brings a list into the form that the rest works with: for each pack its files, by their place in
// lower case. NameWithPath loses the folder of the pack but keeps its case. Files without a digest
// or outside the folders of the source are dropped, and a pack that has no others does not appear
// at all.
std::map<std::string, VnFlatList> SortFiles(const PackSource& source, const VnFileList& list)
{
    std::map<std::string, VnFlatList> packs;
    size_t dropped = 0;
    for (const auto& [folder, content] : list.vnInfoList.Dirs)
    {
        VnFlatList files;
        VnFileMng::Flatten(content, files);
        const std::string pack = GetPackName(source, folder);
        for (auto& [path, file] : files)
        {
            file.NameWithPath = GetPlace(file);
            std::string place = ToLower(file.NameWithPath);
            if (file.MD5.empty() || !MayLieThere(source, pack, place))
            {
                ++dropped;
                continue;
            }
            // With a Whole archive, all top folders fall into one pack; where two name the same
            // file, the later folder wins.
            packs[pack].insert_or_assign(std::move(place), std::move(file));
        }
    }
    if (dropped != 0)
    {
        WriteLog(LogName, "%s names %zu files that it may not send.", source.List, dropped);
    }
    return packs;
}

// Only the latest pack with such a file tells what it is like.
void Forget(const VnFlatList& files, VnDirInfo& folder)
{
    std::erase_if(folder.m_FileVnList,
                  [&](const auto& file) { return files.contains(ToLower(GetPlace(file.second))); });
    for (auto& [name, inner] : folder.Dirs)
    {
        Forget(files, inner);
    }
}

// All plain files in it, by their paths from there.
std::vector<std::string> ListFiles(const fs::path& folder)
{
    std::vector<std::string> files;
    std::error_code error;
    // A folder that does not exist sets the error at once and gives an empty list.
    for (fs::recursive_directory_iterator at(folder, error), end; !error && at != end; at.increment(error))
    {
        if (at->is_regular_file(error))
        {
            files.push_back(at->path().lexically_relative(folder));
        }
    }
    return files;
}
}

PackDownload::PackDownload(PackKind kind, HttpSession& session, HttpDownloader& queue, PackBoard& board)
    : Kind(kind), Session(session), Queue(queue), Board(board), List(LargestList)
{
    const std::string list = GetSource(Kind).List;
    if (Files::Find(list))
    {
        VnFileMng::Load(list, Here);
    }
    const std::string notes = NoteFolder + list;
    // A note that is still there belongs to a pack that was fetched but not fully installed. This
    // comes before the server's list is read, so that these packs do not count as lacking.
    for (const std::string& note : ListFiles(notes))
    {
        VnFileList packs;
        if (VnFileMng::Load(notes + "/" + note, packs))
        {
            Install(packs);
        }
    }
    AskForList();
}

PackDownload::~PackDownload()
{
    for (const auto& [pack, job] : Jobs)
    {
        // The queue keeps pointers to the work inside the jobs, which are destroyed right after
        // this.
        Queue.Remove(job.Work);
    }
}

void PackDownload::AskForList()
{
    ListRequest = std::make_unique<HttpRequest>(Session, Queue.GetAddress() + EscapePath(GetSource(Kind).List), List);
}

void PackDownload::OnList()
{
    const DownloadErrorCode result = *ListRequest->GetResult();
    const uint32_t status = ListRequest->GetStatus();
    // Result and status are copied before, since they go with the request. Without a request, Want
    // and Turn may ask for the list again.
    ListRequest.reset();
    There = {};
    // Takes the content out of List, which is then empty for another try.
    KnowsList = result == Complete && VnFileMng::Parse(std::exchange(List.Content, {}), GetSource(Kind).List, There);
    if (KnowsList)
    {
        ReadServerList();
    }
    else if (result != Complete) // else the log has what is wrong in it
    {
        LogError(GetSource(Kind).List, result, status);
        // Only a failed transfer is tried again by the clock. After a list that cannot be read,
        // all wishes are answered with Failed, and only a new one asks for the list again.
        NextTry = Clock::Milliseconds() + TimeBetweenTries;
    }
    // Taken out first, because Want may put wishes back into Waiting while this loop runs.
    for (const PackWish& wish : std::exchange(Waiting, {}))
    {
        if (KnowsList)
        {
            Want(wish.Pack, wish.How);
        }
        else if (result != Complete && wish.How != Haste::Held)
        {
            Waiting.push_back(wish); // the server may come back
        }
        else
        {
            Board.Tell({Kind, wish.Pack, PackNews::Failed});
        }
    }
}

void PackDownload::ReadServerList()
{
    const PackSource& source = GetSource(Kind);
    Packs = SortFiles(source, There);
    // The local list goes through the same sorting, so that both sides have the same places as
    // keys.
    for (const auto& [pack, files] : SortFiles(source, Here))
    {
        for (const auto& [place, file] : files)
        {
            Digests[place] = file.MD5;
        }
    }
    // Needs Packs, or every file would seem to be a stranger.
    RemoveStrangers();
    std::set<std::string> lacking;
    for (const auto& [pack, files] : Packs)
    {
        if (std::ranges::any_of(files, [this](const auto& entry) { return IsLacking(entry); }))
        {
            lacking.insert(pack);
        }
    }
    Board.SetLacking(Kind, std::move(lacking));
    if (source.Whole) // nobody asks for these by name
    {
        Want("", Haste::None);
    }
}

// What is left of files that the server does not have any more.
void PackDownload::RemoveStrangers() const
{
    // Looks through all packs, since a file in the download folders does not tell which pack it
    // belongs to.
    const auto isKnown = [this](const std::string& place)
    { return std::ranges::any_of(Packs, [&](const auto& pack) { return pack.second.contains(place); }); };
    for (const char* root : {PartFolder, VirtualFolder})
    {
        for (const std::string& file : ListFiles(root))
        {
            const std::string place = ToLower(file);
            // Other kinds use the same two roots, so only files below this kind's own folders are
            // touched.
            const auto isOurs = [&](const char* folder) { return folder && place.starts_with(folder); };
            if (std::ranges::any_of(GetSource(Kind).Folders, isOurs) && !isKnown(place))
            {
                std::error_code error;
                fs::remove(root + file, error);
            }
        }
    }
}

// Nobody reads gigabytes at each start: a file that no list here names counts as right.
bool PackDownload::IsLacking(const VnFlatList::value_type& entry) const
{
    const auto& [place, file] = entry;
    // An installation that is newer than the server's list is left as it is.
    if (GetSource(Kind).Whole && Here.Version > There.Version)
    {
        return false;
    }
    const std::string* digest = FindMapValue(Digests, place);
    // Lacking is a file with another digest in the local list, or one that is not on the disk. The
    // digest is not computed from the file itself.
    return (digest && *digest != file.MD5) || !Files::Find(file.NameWithPath);
}

VnFlatList PackDownload::FindLacking(const VnFlatList& files) const
{
    VnFlatList lacking;
    std::ranges::copy_if(files, std::inserter(lacking, lacking.end()),
                         [this](const auto& entry) { return IsLacking(entry); });
    return lacking;
}

// The archives in the order in which they are to be tried; none means that each file is fetched by
// itself.
std::deque<std::string> PackDownload::ChooseArchives() const
{
    const PackSource& source = GetSource(Kind);
    if (!source.Whole)
    {
        return {};
    }
    std::deque<std::string> archives{source.Whole, source.Whole}; // one that was changed on its way is wrong once
    auto next = Here.Version;
    // A patch leads from one version to the next only. If the last number is 4 here and 5 there,
    // the patch is tried before the whole archive; with 3 here, only the whole one will do.
    ++next.back();
    if (source.Patch && next == There.Version)
    {
        archives.push_front(source.Patch);
    }
    return archives;
}

// Once, however often somebody asks for it.
void PackDownload::WantLater(const std::string& pack, Haste haste)
{
    // The latest haste replaces the earlier one.
    std::erase_if(Waiting, [&](const PackWish& wish) { return wish.Pack == pack; });
    Waiting.push_back({Kind, pack, haste});
}

// Sees to it that the pack gets whole, or tells at once that it is or cannot be. Without a list,
// or while another job might write the same files, the wish waits. It may be called at any time
// and as often as wanted.
void PackDownload::Want(const std::string& pack, Haste haste)
{
    if (!KnowsList)
    {
        WantLater(pack, haste);
        if (!ListRequest)
        {
            AskForList();
        }
        return;
    }
    // A pack that is under way only changes its place in the queue, and its job goes on.
    if (Job* job = FindMapValue(Jobs, pack))
    {
        if (haste != job->How)
        {
            job->How = haste;
            Queue.Add(job->Work, haste);
        }
        return;
    }
    if (!GetSource(Kind).HasOwnFolder && !Jobs.empty()) // they may have files in common
    {
        return WantLater(pack, haste);
    }
    const VnFlatList* files = FindMapValue(Packs, pack);
    // A pack that the server does not name has no files, so nothing is lacking and it counts as
    // whole.
    const VnFlatList lacking = files ? FindLacking(*files) : VnFlatList();
    if (lacking.empty())
    {
        Board.SetWhole(Kind, pack); // others may have brought its files
    }
    // What has arrived damaged would do so again, so it is not fetched a second time as long as
    // this object lives.
    if (lacking.empty() || Wrong.contains(pack))
    {
        Board.Tell({Kind, pack, lacking.empty() ? PackNews::Whole : PackNews::Failed});
        return;
    }
    std::error_code error;
    fs::remove(GetNoteFile(pack), error); // of files that could not be moved: the job takes them back
    // The work must be in Jobs before the queue gets it, for the queue keeps its address.
    const auto job = Jobs.try_emplace(pack, lacking, ChooseArchives(), haste).first;
    Queue.Add(job->second.Work, haste);
}

bool PackDownload::HasWork() const
{
    return std::ranges::any_of(Jobs, [](const auto& job) { return job.second.Work.HasWork(); });
}

void PackDownload::Turn()
{
    if (ListRequest && ListRequest->GetResult())
    {
        OnList();
    }
    else if (!ListRequest && !KnowsList && !Waiting.empty() && Clock::Milliseconds() >= NextTry)
    {
        AskForList();
    }
    for (auto next = Jobs.begin(); next != Jobs.end();)
    {
        // Steps on before the job is handled, because the erasure below would invalidate an
        // iterator that still stood on it.
        auto& [pack, job] = *next++;
        const std::optional<DownloadErrorCode> result = job.Work.Turn();
        // Before End, so that the last progress reaches the game ahead of Whole or Failed.
        TellProgress(pack, job);
        if (result)
        {
            Queue.Remove(job.Work);
            End(pack, job, *result);
            // The name is copied, since pack refers to the key inside the very entry that is
            // erased. The queue must have let go of the work by now.
            Jobs.erase(std::string(pack));
            // Wishes may have waited for this job to end. Where packs share folders, the first
            // that lacks files starts a new job, and those behind it go back to waiting.
            for (const PackWish& wish : std::exchange(Waiting, {}))
            {
                Want(wish.Pack, wish.How);
            }
        }
    }
}

void PackDownload::TellProgress(const std::string& pack, Job& job)
{
    if (job.Work.GetPercent() != std::exchange(job.ToldPercent, job.Work.GetPercent()))
    {
        Board.Tell({Kind, pack, PackNews::Progress, job.ToldPercent});
    }
    if (job.Work.IsUnpacking() && !std::exchange(job.ToldUnpacking, true))
    {
        Board.Tell({Kind, pack, PackNews::Unpacking});
    }
}

// Installs what a job has fetched, or reports why it failed. Files that cannot be noted or moved
// count as NotWritten, which does not bar the pack from another try.
void PackDownload::End(const std::string& pack, const Job& job, DownloadErrorCode result)
{
    if (result == Complete)
    {
        const VnFileList packs = Cut(pack);
        // Written before the first file moves: if the game ends during Install, the constructor
        // finds the note and finishes the work.
        const bool isNoted = VnFileMng::Save(packs, GetNoteFile(pack));
        // People who have been seen change only at the next start.
        const bool isUsed = Kind == PackKind::Role && Board.IsRolePackUsed;
        // With OnlyNew, just those files go in that the game does not have yet. The note stays,
        // and the rest follows at the next start.
        if (isNoted && Install(packs, isUsed ? Extent::OnlyNew : Extent::All))
        {
            Board.SetWhole(Kind, pack);
            Board.Tell({Kind, pack, PackNews::Whole});
            return;
        }
        result = NotWritten;
    }
    if (result == BadDigest || result == BadArchive)
    {
        Wrong.insert(pack);
    }
    LogError(GetSource(Kind).Error + pack, result, job.Work.GetStatus());
    Board.Tell({Kind, pack, PackNews::Failed});
}

void PackDownload::LogError(const std::string& what, DownloadErrorCode result, uint32_t status) const
{
    WriteLog(LogName, "%s, error code: %u, error code param: %u", what.c_str(), unsigned(result), status);
}

// The path of the list serves as a folder here: pack "m1" of the maps has
// "DLTEMP/Whole/Maps/Maps.vn/m1.vn".
std::string PackDownload::GetNoteFile(const std::string& pack) const
{
    return NoteFolder + std::string(GetSource(Kind).List) + "/" + pack + ".vn";
}

// The server's list with that pack alone.
VnFileList PackDownload::Cut(const std::string& pack) const
{
    // Keeps the folders as the server names them, because Install sorts this list again.
    VnFileList cut{.Version = There.Version, .vnInfoList = {}};
    for (const auto& folder : There.vnInfoList.Dirs)
    {
        if (GetPackName(GetSource(Kind), folder.first) == pack)
        {
            cut.vnInfoList.Dirs.insert(folder);
        }
    }
    return cut;
}

// Moves all of them to their places, and then adds them to the list here. A game that ends in between goes on with it
// at its next start.
bool PackDownload::Install(const VnFileList& packs, Extent extent)
{
    const PackSource& source = GetSource(Kind);
    std::vector<FileMove> moves;
    const std::map<std::string, VnFlatList> sorted = SortFiles(source, packs);
    for (const auto& [pack, files] : sorted)
    {
        for (const auto& [place, file] : files)
        {
            std::error_code error;
            const fs::path from = VirtualFolder + place;
            const bool isMeant = extent == Extent::All || !Files::Find(file.NameWithPath);
            // A file that is missing from the virtual folder was moved by an earlier attempt, so
            // Install can be repeated after an interruption.
            if (isMeant && fs::exists(from, error)) // else it is there already
            {
                // Without a place the target is empty, and MoveFiles then fails before it moves
                // anything.
                moves.push_back({from, Files::PlaceFor(file.NameWithPath).value_or(""), {}});
            }
        }
    }
    if (!MoveFiles(std::move(moves)))
    {
        return false;
    }
    // The list, the digests and the note stay as they are, since old files are still in use.
    if (extent == Extent::OnlyNew)
    {
        return true;
    }
    for (const auto& [pack, files] : sorted)
    {
        // Must come before the new folders are entered, or it would remove their entries as well.
        Forget(files, Here.vnInfoList);
    }
    for (const auto& [folder, content] : packs.vnInfoList.Dirs)
    {
        Here.vnInfoList.Dirs[folder] = content;
    }
    Here.Version = packs.Version;
    // Only when the list is on the disk may the notes go. If the game ends in between, the next
    // start does it over without harm.
    if (!VnFileMng::Save(Here, source.List))
    {
        return false;
    }
    for (const auto& [pack, files] : sorted)
    {
        for (const auto& [place, file] : files)
        {
            // From now on IsLacking compares with what has just been installed.
            Digests[place] = file.MD5;
        }
        std::error_code error;
        fs::remove(GetNoteFile(pack), error);
    }
    return true;
}
