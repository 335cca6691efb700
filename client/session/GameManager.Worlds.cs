using System.Text.Json.Nodes;

namespace Draskel.Client;

// Which raids are open, and how far the story has come.
public sealed partial class GameManager
{
    /// <summary>Whether a raid can be chosen, and whether the player has seen that he can.</summary>
    public sealed class LockWorld
    {
        public required string idWorld { get; init; }
        public int indexWorld { get; set; }
        public bool isLock { get; set; }
        public bool isNew { get; set; }

        /// <summary>How many raids the player has won or lost here while the next map was locked.</summary>
        public int searches { get; set; }

        /// <summary>The map was opened without a keycard, after enough raids from which the player had brought none.</summary>
        public bool isGift { get; set; }

        /// <summary>How many raids in a row the player has lost or left here since he last got advice.</summary>
        public int falls { get; set; }
    }

    const int ManyFalls = 3;

    readonly UnreadableRecords unread = new();
    List<LockWorld> lockWorlds = [];

    /// <summary>The chosen raid's index in <c>lockWorlds</c>. -1: no raid is chosen, or the chosen one has no record.</summary>
    public int currentWorldIndex => lockWorlds.FindIndex(world => world.idWorld == PlayDataInfo.currentPlayData?.id);
    public Story Story { get; } = new();
    public int StoryIndex => Story.Index;
    public Chapter Chapter => Story.Chapter;
    public Notice<int> OnStoryIndexSet { get; } = new();

    public void SetStoryIndex(int value) => Story.Set(value);

    /// <summary>A raid without a record is open.</summary>
    public bool IsWorldLock(int index) => Find(index)?.isLock ?? false;
    public bool IsWorldLock(string id) => Find(id)?.isLock ?? false;
    public bool IsCurrentWorldLocked() => PlayDataInfo.currentPlayData is { } current && IsWorldLock(current.id);

    /// <summary>The last raid before the first locked one. A keycard from a friend's map may have opened another one far behind it.</summary>
    public string FurthestWorld => PlayDataInfo.availablePlayDatas.TakeWhile(raid => !IsWorldLock(raid.id)).Last().id;
    public bool HasNewWorld() => lockWorlds.Exists(world => world.isNew);

    /// <summary>The last open raid at which the player hasn't looked yet. Null: he knows them all.</summary>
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
        if (Find(id) is { } world)
        {
            world.isLock = false;
            world.isNew = true;
        }
    }

    public bool IsNextWorldLocked() => Find(currentWorldIndex + 1) is { isLock: true };

    /// <summary>Whether the player needs a keycard from the chosen raid, to open the next map. False if the chosen map is still locked for him, and he only
    /// plays it with a friend: with a keycard from there, he would skip maps.</summary>
    public bool SeeksKeyCard => IsNextWorldLocked() && !IsCurrentWorldLocked();

    /// <summary>Called when the player has won or lost a raid. A keycard that was carried out opens the next map, and so do enough raids without one.</summary>
    public void EndSearch(bool hasKeyCard, PlayData? raid = null)
    {
        raid ??= PlayData;
        if (Find(raid.id) is not { } here || (here.isLock && !hasKeyCard) || Find(here.indexWorld + 1) is not { isLock: true } next) return;
        if (!raid.OpensNext(hasKeyCard, ++here.searches)) return;
        next.isGift = !hasKeyCard;
        Unlock(next);
    }

    /// <summary>Counts how many raids in a row the player has lost or left on this map. After a win, the count begins again. On the first map nothing is
    /// counted: there is no easier one that he could be advised to play.</summary>
    public void CountFall(string raid, bool hasFallen)
    {
        if (Find(raid) is { } here) here.falls = hasFallen && here.indexWorld > 0 ? here.falls + 1 : 0;
    }

    /// <summary>True: the player loses his kit here again and again, and needs advice, since he starts with less each time. The count restarts.</summary>
    public bool TakeManyFalls()
    {
        if (Find(PlayData.id) is not { falls: >= ManyFalls } here) return false;
        here.falls = 0;
        return true;
    }

    /// <summary>Whether the map was opened without a keycard.</summary>
    public bool IsGift(int index) => Find(index) is { isGift: true };
    public bool HasUnseenGift() => lockWorlds.Exists(static world => world is { isGift: true, isNew: true });

    /// <summary>False: the next map is open already, or there is none.</summary>
    public bool TryUnlockNextWorld()
    {
        if (Find(currentWorldIndex + 1) is not { isLock: true } next) return false;
        Unlock(next);
        return true;
    }

    static void Unlock(LockWorld world)
    {
        world.isLock = false;
        world.isNew = true;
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

        // Puts the records into the maps' present order, since each map opens the next one. A new version of the game may have added a map between two others.
        var offered = PlayDataInfo.availablePlayDatas.Select(static raid => raid.id).ToArray();
        lockWorlds =
        [
            .. offered.Select(id => known.Find(world => world.idWorld == id) ?? new() { idWorld = id, isLock = true }),
            .. known.Where(world => !offered.Contains(world.idWorld)),
        ];
        for (var i = 0; i < lockWorlds.Count; i++) lockWorlds[i].indexWorld = i;

        // The first map is open, whatever was saved: otherwise, there would be nothing to play.
        if (PlayDataInfo.availablePlayDatas is [var first, ..]) Find(first.id)!.isLock = false;
    }
}
