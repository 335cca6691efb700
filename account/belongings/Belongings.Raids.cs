using System.Text.Json.Nodes;

namespace Draskel.Accounts;

// What becomes of the items that the player takes into a raid.
public sealed partial class Belongings
{
    private readonly List<UnfinishedRaid> _raids = [];
    private readonly UnreadableRecords _unreadRaids = new();

    /// <summary>The raid of the running session. Null at home, and once it is decided what the player keeps of his kit.</summary>
    private UnfinishedRaid? _raid;

    /// <summary>Raids that aren't over for the player, the newest last.</summary>
    public IReadOnlyList<UnfinishedRaid> Raids => _raids;

    /// <summary>Kits that the player has in unfinished raids other than the session's. They are shown beside the lost ones.</summary>
    public IEnumerable<LoadoutRetrieval> Away => _raids.Where(raid => raid != _raid && raid.Kit is { } kit && !kit.IsEmpty())
        .Select(static raid => new LoadoutRetrieval { NameMap = raid.Mode, TimeDate = $"{raid.HeardAt}", LoadoutInfoSave = raid.Kit!, Raid = raid });

    /// <summary>How many records of unfinished raids, and of items in their kits, this game can't read.</summary>
    public int UnreadInRaids => _unreadRaids.Count + _raids.Sum(static raid => raid.Kit?.Unread.Count ?? 0);

    public UnfinishedRaid SetOut(string mode, string place, DateTime now)
    {
        _raids.Add(new(mode, place, now));
        return _raids[^1];
    }

    /// <summary>Ends an unfinished raid: the player gets back what <c>fate</c> leaves him, and loses the rest. A second call for the same raid changes nothing.
    /// Returns the items that he has carried out or, if the raid was called off, that he has got back.</summary>
    public IReadOnlyList<InventoryItem> Settle(UnfinishedRaid raid, PlayerFate fate)
    {
        if (!_raids.Remove(raid)) return [];
        if (fate.End == RaidEnd.CalledOff) _earn(raid.Paid);
        if (raid.Kit is not { } kit) return [];

        if (raid == _raid)
        {
            // For now the player keeps only his outfit. What else the raid leaves him is added below.
            _storedLoadout = OutfitOf(_storedLoadout);
            _stage = fate.End == RaidEnd.Won ? Stage.Won : Stage.Outside;
            _raid = null;
            _hasFreeWeapon = false;
        }

        if (fate.End == RaidEnd.Won) return BringHome(fate);
        if (fate.End == RaidEnd.CalledOff)
        {
            _storedLoadout.Unread.Add(kit.Unread);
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

    /// <summary>Gives the player what he has brought out of a raid. What he wore there goes back into his free slots, and the rest into the stash. He isn't
    /// notified yet of items that find no place there, since he first sees the end of the raid.</summary>
    private InventoryItem[] BringHome(PlayerFate fate)
    {
        var worn = new LoadoutInfo();
        foreach (var slot in LoadoutSlot.All.Where(static slot => slot.CanBeLost))
        {
            foreach (var item in Admit(fate.Worn.Skip((int)slot.Slot).Take(1))) worn[slot.Slot] = item with { Type = slot.ItemType };
        }

        InventoryItem[] carried =
        [
            .. Admit(fate.Carried).Select(item =>
                item.AsNew(_rules.ConfigOf(item)!) with { X = 0, Y = 0, IsRotated = false, InstanceId = ItemIdGenerator.Next() }),
        ];
        worn.Sanitize();
        _earn(Math.Clamp(fate.Gold, 0, PlayerLink.MostGold));
        Stash.KeepQuietly([.. PutOn(worn.Gear, worn), .. carried]);
        return carried;
    }

    /// <summary>Equips the kit that the player had brought, or what he still has of it. Items that he has chosen himself since then stay on. Items that aren't
    /// equipped go into his backpack, or into the stash if he is already at home.</summary>
    private InventoryItem[] WearAgain(LoadoutInfo kit, PlayerFate fate)
    {
        var brought = kit.Losable.Select(static item => item.Config).ToList();
        InventoryItem[] back = fate.HasAll
            ? [.. kit.Losable]
            : [.. Admit([.. fate.Worn, .. fate.Carried, .. fate.LaidDown]).Where(item => brought.Remove(item.Config))];
        var left = PutOn(back, kit);
        if (_stage == Stage.Outside) _storedLoadout.Backpack = [.. _storedLoadout.Backpack, .. left];
        else Stash.Keep(left);
        return back;
    }

    /// <summary>Removes or corrects items that the rules don't allow, since the list may come from another machine. Without a session nothing is checked here:
    /// the next session does it.</summary>
    private IEnumerable<InventoryItem> Admit(IEnumerable<InventoryItem> items) =>
        items.Select(item => _game == null ? item : PlayerDataCheck.Admit(Frame, item)).Where(static item => !item.IsNull());

    /// <summary>All that a player keeps when he dies in a raid.</summary>
    private static LoadoutInfo OutfitOf(LoadoutInfo loadout) =>
        new() { [EquipmentSlotType.Outfit] = loadout.Outfit, Unread = loadout.Unread };
}
