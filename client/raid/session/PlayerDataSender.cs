namespace Draskel.Client;

/// Tells every new session who plays and what he brings along.
public sealed class PlayerDataSender : SessionCallbacks
{
    public AssetRefEntityPrototype CharacterPrototype { get; init; } = AssetGuid.Of("player");

    protected override void OnGameStarted(Game game)
    {
        foreach (var slot in game.LocalSlots) game.SetPlayerData(slot, Describe());
    }

    protected override void OnResynced(Game game) => Log.Info($"Detected Resync. Verified tick: {game.Verified.Number}");

    /// Everybody begins with the same things until there is a stash to choose from.
    RuntimePlayer Describe() => new()
    {
        CharacterPrototype = CharacterPrototype, Username = "You", UserID = "local",
        weapon = Item("rifle"), quickAction_1 = Item("bandage"), quickAction_2 = Item("grenade"), outfit = Item("outfit_1"),
        statsUpgrade = new UpgradeStats { DashAvailable = true, ArmorSlotUnlock = true, GearSlotUnlock = 2, QuickItemSlotUnlock = 2 },
    };

    static InventoryItem Item(string name)
    {
        var config = GameAssets.Find<ItemConfig>(name);
        return InventoryItem.FromConfig(config, config.ItemType, nextId--, 1);
    }

    // Items from outside of raids count down, so that they never meet those from inside.
    static int nextId = -2000;
}
