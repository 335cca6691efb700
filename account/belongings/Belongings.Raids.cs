using System.Text.Json.Nodes;

namespace Draskel.Accounts;

// What becomes of the things that go into a raid.
public sealed partial class Belongings
{
    private readonly List<UnfinishedRaid> _raids = [];
    private readonly UnreadableRecords _unreadRaids = new();

    /// The session's, while it has his kit.
    private UnfinishedRaid? _raid;

    /// Those that aren't over for him, the newest last.
    public IReadOnlyList<UnfinishedRaid> Raids => _raids;

    /// Kits that lie in other raids than the session's, to be shown beside the lost ones.
    public IEnumerable<LoadoutRetrieval> Away => _raids.Where(raid => raid != _raid && raid.Kit is { } kit && !kit.IsEmpty())
        .Select(static raid => new LoadoutRetrieval { NameMap = raid.Mode, TimeDate = $"{raid.HeardAt}", LoadoutInfoSave = raid.Kit!, Raid = raid });

    /// Also single things in their kits.
    public int UnreadInRaids => _unreadRaids.Count + _raids.Sum(static raid => raid.Kit?.Unread.Count ?? 0);

    public UnfinishedRaid SetOut(string mode, string place, DateTime now)
    {
        _raids.Add(new(mode, place, now));
        return _raids[^1];
    }

    /// The only road home, whoever has seen the end. It comes once: what the raid leaves him is his again, and all else lost. Answers what he has
    /// carried out, or of a raid that was called off what he has back.
    public IReadOnlyList<InventoryItem> Settle(UnfinishedRaid raid, PlayerFate fate)
    {
        if (!_raids.Remove(raid)) return [];
        if (fate.End == RaidEnd.CalledOff) _earn(raid.Paid);
        if (raid.Kit is not { } kit) return [];

        // His outfit is all that he surely keeps.
        if (raid == _raid) (_apart, _stage, _raid, _hasFreeWeapon) = (OutfitOf(_apart), fate.End == RaidEnd.Won ? Stage.Won : Stage.Apart, null, false);
        if (fate.End == RaidEnd.Won) return BringHome(fate);
        if (fate.End == RaidEnd.CalledOff)
        {
            _apart.Unread.Add(kit.Unread);
            return WearAgain(kit, fate);
        }

        LostLoadouts.Add(kit, raid.Mode, raid.HeardAt);
        return [];
    }

    public JsonArray SaveRaids() => _unreadRaids.WriteAll(_raids.Select(raid => raid.Save(_rules)));

    public void ReadRaids(JsonNode? saved)
    {
        _raids.Clear();
        _unreadRaids.Clear();
        _raids.AddRange(_unreadRaids.ReadAll(saved, record => UnfinishedRaid.Load(_rules, record)));
    }

    /// What finds no place waits in the stash, untold: the end of the raid is to be shown first.
    private InventoryItem[] BringHome(PlayerFate fate)
    {
        var worn = new LoadoutInfo();
        foreach (var (slot, type) in LoadoutSlot.All.Where(static known => known.CanBeLost).Select(static known => (known.Slot, known.ItemType)))
        {
            foreach (var item in Admit(fate.Worn.Skip((int)slot).Take(1))) worn[slot] = item with { Type = type };
        }

        InventoryItem[] carried = [.. Admit(fate.Carried).Select(item => item.AsNew(_rules.ConfigOf(item)!) with { X = 0, Y = 0, IsRotated = false, InstanceID = ItemIds.Next() })];
        worn.Sanitize();
        _earn(Math.Clamp(fate.Gold, 0, PlayerLink.MostGold));
        Stash.KeepQuietly([.. PutOn(worn.Gear, worn), .. carried]);
        return carried;
    }

    /// What he had brought, or what he still has of it, where he has put on nothing else. The rest is in his backpack when he comes home, and in the stash
    /// if he is there already.
    private InventoryItem[] WearAgain(LoadoutInfo kit, PlayerFate fate)
    {
        var brought = kit.Losable.Select(static item => item.Config).ToList();
        InventoryItem[] back = [.. fate.HasAll ? kit.Losable : Admit([.. fate.Worn, .. fate.Carried, .. fate.LaidDown]).Where(item => brought.Remove(item.Config))];
        var left = PutOn(back, kit);
        if (_stage == Stage.Apart) _apart.backpack = [.. _apart.backpack, .. left];
        else Stash.Keep(left);
        return back;
    }

    /// A raid's word may be another machine's: nothing counts that no rule can have written. Between two sessions the next one sees to that.
    private IEnumerable<InventoryItem> Admit(IEnumerable<InventoryItem> items) =>
        items.Select(item => _game == null ? item : PlayerDataCheck.Admit(Frame, item)).Where(static item => !item.IsNull());

    /// All that a player keeps when he dies in a raid.
    private static LoadoutInfo OutfitOf(LoadoutInfo loadout) =>
        new() { [EquipmentSlotType.Outfit] = loadout.outfit, Unread = loadout.Unread };
}
