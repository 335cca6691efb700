using System.Text.Json.Nodes;

namespace Draskel.Client;

// Which raids are open, and how far the story has come.
public sealed partial class GameManager
{
    /// <summary>Whether a raid can be chosen, and whether the player has seen that he can.</summary>
    public sealed class LockWorld
    {
        public required string IdWorld { get; init; }
        public int IndexWorld { get; set; }
        public bool IsLock { get; set; }
        public bool IsNew { get; set; }

        /// <summary>The player was told that the map is open.</summary>
        public bool IsTold { get; set; }

        /// <summary>How many raids the player has won or lost here while the next map was locked.</summary>
        public int Searches { get; set; }

        /// <summary>The map was opened without a keycard, after enough raids from which the player had brought none.</summary>
        public bool IsGift { get; set; }

        /// <summary>How many raids in a row the player has lost or left here since he last got advice.</summary>
        public int Falls { get; set; }
    }

    private const int ManyFalls = 3;

    private readonly UnreadableRecords _unread = new();
    private List<LockWorld> _lockWorlds = [];

    /// <summary>The chosen raid's index in <c>_lockWorlds</c>. -1: no raid is chosen, or the chosen one has no record.</summary>
    public int CurrentWorldIndex => _lockWorlds.FindIndex(world => world.IdWorld == PlayDataInfo.CurrentPlayData?.RaidId);
    public Story Story { get; } = new();
    public int StoryIndex => Story.Index;
    public Chapter Chapter => Story.Chapter;
    public Notice<int> OnStoryIndexSet { get; } = new();

    public void SetStoryIndex(int value) => Story.Set(value);

    /// <summary>A raid without a record is open.</summary>
    public bool IsWorldLock(int index) => Find(index)?.IsLock ?? false;
    public bool IsWorldLock(string id) => Find(id)?.IsLock ?? false;
    public bool IsCurrentWorldLocked() => PlayDataInfo.CurrentPlayData is { } current && IsWorldLock(current.RaidId);

    /// <summary>The last raid before the first locked one. A keycard from a friend's map may have opened another one far behind it.</summary>
    public string FurthestWorld => PlayDataInfo.AvailablePlayData.TakeWhile(raid => !IsWorldLock(raid.RaidId)).Last().RaidId;
    public bool HasNewWorld() => _lockWorlds.Exists(world => world.IsNew);

    /// <summary>The last open raid at which the player hasn't looked yet, and of which he wasn't told. Null: he knows them all.</summary>
    public PlayData? NewWorld => Array.FindLast(PlayDataInfo.AvailablePlayData, raid => Find(raid.RaidId) is { IsNew: true, IsTold: false });

    /// <summary>Call it right before the player is told that a raid is open. False: he was told before, perhaps on another day.</summary>
    public bool TellOfWorld(string id) => Find(id) is { IsTold: false } world && (world.IsTold = true);

    public void UpdateHasSeenNewWorld(string id)
    {
        if (Find(id) is { } world) world.IsNew = false;
    }

    public void UnlockWorld(int index)
    {
        if (Find(index) is { } world) world.IsLock = false;
    }

    public void UnlockWorld(string id)
    {
        if (Find(id) is { } world)
        {
            world.IsLock = false;
            world.IsNew = true;
        }
    }

    public bool IsNextWorldLocked() => Find(CurrentWorldIndex + 1) is { IsLock: true };

    /// <summary>Whether the player needs a keycard from the chosen raid, to open the next map. False if the chosen map is still locked for him, and he only
    /// plays it with a friend: with a keycard from there, he would skip maps.</summary>
    public bool SeeksKeyCard => IsNextWorldLocked() && !IsCurrentWorldLocked();

    /// <summary>Called when the player has won or lost a raid. A keycard that was carried out opens the next map, and so do enough raids without one.</summary>
    public void EndSearch(bool hasKeyCard, PlayData? raid = null)
    {
        raid ??= PlayData;
        if (Find(raid.RaidId) is not { } here || (here.IsLock && !hasKeyCard) || Find(here.IndexWorld + 1) is not { IsLock: true } next) return;
        if (!raid.OpensNext(hasKeyCard, ++here.Searches)) return;
        next.IsGift = !hasKeyCard;
        Unlock(next);
    }

    /// <summary>Counts how many raids in a row the player has lost or left on this map. After a win, the count begins again. On the first map nothing is
    /// counted: there is no easier one that he could be advised to play.</summary>
    public void CountFall(string raid, bool hasFallen)
    {
        if (Find(raid) is { } here) here.Falls = hasFallen && here.IndexWorld > 0 ? here.Falls + 1 : 0;
    }

    /// <summary>True: the player loses his kit here again and again, and needs advice, since he starts with less each time. The count restarts.</summary>
    public bool TakeManyFalls()
    {
        if (Find(PlayData.RaidId) is not { Falls: >= ManyFalls } here) return false;
        here.Falls = 0;
        return true;
    }

    /// <summary>Whether the map was opened without a keycard.</summary>
    public bool IsGift(int index) => Find(index) is { IsGift: true };
    public bool HasUnseenGift() => _lockWorlds.Exists(static world => world is { IsGift: true, IsNew: true });

    /// <summary>False: the next map is open already, or there is none.</summary>
    public bool TryUnlockNextWorld()
    {
        if (Find(CurrentWorldIndex + 1) is not { IsLock: true } next) return false;
        Unlock(next);
        return true;
    }

    private static void Unlock(LockWorld world)
    {
        world.IsLock = false;
        world.IsNew = true;
        Tracking.SetUserProperty("MAP_Selector_Last_unlocked", world.IdWorld);
    }

    private LockWorld? Find(int index) => _lockWorlds.Find(world => world.IndexWorld == index);
    private LockWorld? Find(string id) => _lockWorlds.Find(world => world.IdWorld == id);

    private JsonArray WriteWorlds() => _unread.WriteAll(_lockWorlds.Select(static world => new JsonObject
    {
        ["idWorld"] = world.IdWorld, ["indexWorld"] = world.IndexWorld,
        ["isLock"] = world.IsLock ? 1 : 0, ["isNew"] = world.IsNew ? 1 : 0,
        ["isTold"] = world.IsTold ? 1 : 0, ["searches"] = world.Searches, ["isGift"] = world.IsGift ? 1 : 0, ["falls"] = world.Falls,
    }));

    private void ReadWorlds(JsonNode? saved)
    {
        _unread.Clear();
        var known = _unread.ReadAll(saved, static world => new LockWorld
        {
            IdWorld = (string?)world["idWorld"] ?? throw new FormatException("a raid without its name"),
            IsLock = (int)world["isLock"]! == 1, IsNew = (int?)world["isNew"] == 1, IsTold = (int?)world["isTold"] == 1,
            Searches = (int?)world["searches"] ?? 0, IsGift = (int?)world["isGift"] == 1, Falls = (int?)world["falls"] ?? 0,
        });

        // Puts the records into the maps' present order, since each map opens the next one. A new version of the game may have added a map between two others.
        var offered = PlayDataInfo.AvailablePlayData.Select(static raid => raid.RaidId).ToArray();
        _lockWorlds =
        [
            .. offered.Select(id => known.Find(world => world.IdWorld == id) ?? new() { IdWorld = id, IsLock = true }),
            .. known.Where(world => !offered.Contains(world.IdWorld)),
        ];
        for (var i = 0; i < _lockWorlds.Count; i++) _lockWorlds[i].IndexWorld = i;

        // The first map is open, whatever was saved: otherwise, there would be nothing to play.
        if (PlayDataInfo.AvailablePlayData is [var first, ..]) Find(first.RaidId)!.IsLock = false;
    }
}
