using System.Text.Json.Nodes;

namespace Draskel.Client;

// Which raids are open, and how far the story has come.
public sealed partial class GameManager
{
    /// Whether a raid can be chosen, and whether the player has seen that he can.
    public sealed class LockWorld
    {
        public required string idWorld { get; init; }
        public int indexWorld { get; set; }
        public bool isLock { get; set; }
        public bool isNew { get; set; }

        /// So many raids were played here while the next one was locked.
        public int searches { get; set; }

        /// Nobody found the keycard for it: it was opened all the same.
        public bool isGift { get; set; }

        /// In a row, and nobody has said yet what helps.
        public int falls { get; set; }
    }

    const int ManyFalls = 3;

    readonly UnreadableRecords unread = new();
    List<LockWorld> lockWorlds = [];

    /// The chosen raid's place among those records; -1 for others.
    public int currentWorldIndex => lockWorlds.FindIndex(world => world.idWorld == PlayDataInfo.currentPlayData?.id);
    public Story Story { get; } = new();
    public int StoryIndex => Story.Index;
    public Chapter Chapter => Story.Chapter;
    public Notice<int> OnStoryIndexSet { get; } = new();

    public void SetStoryIndex(int value) => Story.Set(value);

    /// What has no record was never locked.
    public bool IsWorldLock(int index) => Find(index)?.isLock ?? false;
    public bool IsWorldLock(string id) => Find(id)?.isLock ?? false;
    public bool IsCurrentWorldLocked() => PlayDataInfo.currentPlayData is { } current && IsWorldLock(current.id);

    /// The last one that is open on the way from the first. A keycard from a friend's map may have opened one far behind it.
    public string FurthestWorld => PlayDataInfo.availablePlayDatas.TakeWhile(raid => !IsWorldLock(raid.id)).Last().id;
    public bool HasNewWorld() => lockWorlds.Exists(world => world.isNew);

    /// Open, and the player hasn't looked at it since. None: he knows them all.
    public PlayData? NewWorld => Array.FindLast(PlayDataInfo.availablePlayDatas, raid => Find(raid.id) is { isNew: true });

    public void UpdateHasSeenNewWorld(string id)
    {
        if (Find(id) is { } world) world.isNew = false;
    }

    public void UnlockWorld(int index)
    {
        if (Find(index) is { } world) world.isLock = false;
    }

    public void UnlockWorld(string id)
    {
        if (Find(id) is { } world) (world.isLock, world.isNew) = (false, true);
    }

    public bool IsNextWorldLocked() => Find(currentWorldIndex + 1) is { isLock: true };

    /// On a friend's map, which is shut to the player himself, he seeks none: he would skip those before it.
    public bool SeeksKeyCard => IsNextWorldLocked() && !IsCurrentWorldLocked();

    /// After each raid: a keycard that was carried out opens the next one, and so does a search that was long enough.
    public void EndSearch(bool hasKeyCard, PlayData? raid = null)
    {
        raid ??= PlayData;
        if (Find(raid.id) is not { } here || (here.isLock && !hasKeyCard) || Find(here.indexWorld + 1) is not { isLock: true } next) return;
        if (!raid.OpensNext(hasKeyCard, ++here.searches)) return;
        next.isGift = !hasKeyCard;
        Unlock(next);
    }

    /// No map is easier than the first.
    public void CountFall(string raid, bool hasFallen)
    {
        if (Find(raid) is { } here) here.falls = hasFallen && here.indexWorld > 0 ? here.falls + 1 : 0;
    }

    /// Whoever loses his kit here again and again sets out with less each time. True once: the count begins anew.
    public bool TakeManyFalls()
    {
        if (Find(PlayData.id) is not { falls: >= ManyFalls } here) return false;
        here.falls = 0;
        return true;
    }

    /// Opened without a keycard; unseen: the player hasn't looked at it since.
    public bool IsGift(int index) => Find(index) is { isGift: true };
    public bool HasUnseenGift() => lockWorlds.Exists(static world => world is { isGift: true, isNew: true });

    /// False when there is nothing left to open.
    public bool TryUnlockNextWorld()
    {
        if (Find(currentWorldIndex + 1) is not { isLock: true } next) return false;
        Unlock(next);
        return true;
    }

    static void Unlock(LockWorld world)
    {
        (world.isLock, world.isNew) = (false, true);
        Tracking.SetUserProperty("MAP_Selector_Last_unlocked", world.idWorld);
    }

    LockWorld? Find(int index) => lockWorlds.Find(world => world.indexWorld == index);
    LockWorld? Find(string id) => lockWorlds.Find(world => world.idWorld == id);

    JsonArray WriteWorlds() => unread.WriteAll(lockWorlds.Select(static world => new JsonObject
    {
        ["idWorld"] = world.idWorld, ["indexWorld"] = world.indexWorld,
        ["isLock"] = world.isLock ? 1 : 0, ["isNew"] = world.isNew ? 1 : 0,
        ["searches"] = world.searches, ["isGift"] = world.isGift ? 1 : 0, ["falls"] = world.falls,
    }));

    void ReadWorlds(JsonNode? saved)
    {
        unread.Clear();
        var known = unread.ReadAll(saved, static world => new LockWorld
        {
            idWorld = (string?)world["idWorld"] ?? throw new FormatException("a raid without its name"),
            isLock = (int)world["isLock"]! == 1, isNew = (int?)world["isNew"] == 1,
            searches = (int?)world["searches"] ?? 0, isGift = (int?)world["isGift"] == 1, falls = (int?)world["falls"] ?? 0,
        });

        // In today's order, since a version may bring a map between two others: each opens the one behind it.
        var offered = PlayDataInfo.availablePlayDatas.Select(static raid => raid.id).ToArray();
        lockWorlds =
        [
            .. offered.Select(id => known.Find(world => world.idWorld == id) ?? new() { idWorld = id, isLock = true }),
            .. known.Where(world => !offered.Contains(world.idWorld)),
        ];
        for (var i = 0; i < lockWorlds.Count; i++) lockWorlds[i].indexWorld = i;

        // Whatever was saved: without it there would be nothing to play.
        if (PlayDataInfo.availablePlayDatas is [var first, ..]) Find(first.id)!.isLock = false;
    }
}
