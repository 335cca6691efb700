using System.Text.Json.Nodes;

namespace Draskel.Accounts;

// What becomes of the things that go into a raid.
public sealed partial class Belongings
{
    private readonly List<OpenRaid> _raids = [];

    /// The session's, while it has his kit.
    private OpenRaid? _raid;

    /// Those that aren't over for him, the newest last.
    public IReadOnlyList<OpenRaid> Raids => _raids;

    public UnreadRecords UnreadRaids { get; } = new();

    public OpenRaid SetOut(string mode, string place, DateTime now)
    {
        _raids.Add(new(mode, place, now));
        return _raids[^1];
    }

    /// It is over for him, and comes only once: what he had there is his again, or lost. `fate`: for who wasn't there to see it. Answers what he has
    /// carried out.
    public IReadOnlyList<InventoryItem> Settle(OpenRaid raid, RaidEnd end, PlayerFate? fate = null)
    {
        if (!_raids.Remove(raid)) return [];
        if (end == RaidEnd.CalledOff) _earn(raid.Paid);
        if (raid.Kit is not { } kit) return [];
        if (end == RaidEnd.Won) return fate == null ? Extract() : Receive(fate);
        if (raid == _raid) LetGo();
        if (end == RaidEnd.CalledOff) WearAgain(kit);
        else LostLoadouts.Add(kit, raid.Mode, raid.Since);
        return [];
    }

    public JsonArray SaveRaids() => UnreadRaids.WriteAll(_raids.Select(raid => raid.Save(_rules)));

    public void ReadRaids(JsonNode? saved)
    {
        _raids.Clear();
        UnreadRaids.Clear();
        _raids.AddRange(UnreadRaids.ReadAll(saved, record => OpenRaid.Load(_rules, record)));
    }

    /// The helicopter has left with the player: whatever happens now, his things and his gold are at home.
    /// What finds no place waits in the stash, untold: the end of the raid is to be shown first.
    private InventoryItem[] Extract()
    {
        var (loadout, loose) = Look();
        InventoryItem[] carried = [.. loadout.backpack, .. loose];
        Withdraw(Character);
        if (Frame.TryGet(Character, out PlayerCharacter player)) Withdraw(player.PocketSlots);
        _earn(Haul.GoldOf(Frame, Character));
        loadout.backpack = [];
        loadout.Sanitize();
        (LoadoutInfo, _stage, _raid, _hasFreeWeapon) = (loadout, Stage.Won, null, false);
        for (var i = 0; i < carried.Length; i++) carried[i] = carried[i].AsNew(_rules.ConfigOf(carried[i])!) with { X = 0, Y = 0, IsRotated = false };
        Stash.KeepQuietly(carried);
        return carried;
    }

    /// The same at home.
    private InventoryItem[] Receive(PlayerFate fate)
    {
        var (all, loadout) = (fate.Items.Select(item => Luggage.Admit(Frame, item)).Where(static item => !item.IsNull()).ToList(), new LoadoutInfo());
        foreach (var slot in LoadoutSlot.All.Where(static known => known.CanBeLost))
        {
            var place = all.FindIndex(item => item.Type == slot.ItemType);
            if (place < 0) continue;
            loadout[slot.Slot] = all[place];
            all.RemoveAt(place);
        }

        _earn(Math.Clamp(fate.Gold, 0, PlayerLink.MostGold));
        loadout.backpack = [.. all.Select(item => item.AsNew(_rules.ConfigOf(item)!))];
        loadout.Sanitize();
        WearAgain(loadout);
        return loadout.backpack;
    }

    /// Or it could still be dropped for others.
    private void Withdraw(EntityHandle owner)
    {
        if (!Frame.TryGet(owner, out Inventory grid)) return;
        foreach (ref var item in Frame.Heap.List(grid.InventoryItems)) Tell(new RemoveInventoryItemCommand { Owner = owner, InstanceID = item.InstanceID });
    }

    /// His outfit is all that he surely keeps. His character has the rest.
    private void LetGo() => (LoadoutInfo, _stage, _raid, _hasFreeWeapon) = (OutfitOf(LoadoutInfo), Stage.Apart, null, false);

    /// He wears what he had worn, where he has put on nothing else. What he carried is in his backpack when he comes home, and in the stash if he is
    /// there already.
    private void WearAgain(LoadoutInfo kit)
    {
        var left = PutOn(kit.Gear, kit);
        if (_stage == Stage.Apart) LoadoutInfo.backpack = [.. LoadoutInfo.backpack, .. kit.backpack];
        else left.AddRange(kit.backpack);
        Stash.Keep(left);
    }

    /// All that a player keeps when he dies in a raid.
    private static LoadoutInfo OutfitOf(LoadoutInfo loadout) =>
        new() { [EquipmentSlotType.Outfit] = loadout.outfit, Unread = loadout.Unread };
}
