namespace Draskel.Generation;

public sealed partial class RaidGenerator
{
    private List<AssetRefEntityPairAtPosition> PopulateInteractables(PlayData mode, MapLayoutPrototype layout, FixedVector3[] spawns)
    {
        if (mode.InteractablePool.Length == 0) return [];
        return
        [
            .. layout.InteractableSpawn.Where(_ => mode.InteractablesFrequency.Raw / 65536f >= random.Next())
                .Select(place => new AssetRefEntityPairAtPosition(mode.InteractablePool.WeightedRandomValue(random).Id, place))
                .Where(device => IsFarFrom(spawns, device.Position) || !Shoots(device.AssetGuid)),
        ];
    }

    /// <summary>Whether the device shoots. Such a device isn't placed near a spawn: it would hit players who still hang under their helicopter.</summary>
    private bool Shoots(AssetGuid device) => Find<EntityPrototype>(device).Find<AutomaticTurretPrototype>() != null;

    /// <summary>Puts gold pots at the first of the places that were drawn for devices. <c>GenerateRaid</c> puts devices only at the last ones.</summary>
    private OrderedDictionary<FixedVector3, int> PopulateGoldPots(
        PlayData mode, LootTable loot, List<AssetRefEntityPairAtPosition> interactables)
    {
        var pots = new OrderedDictionary<FixedVector3, int>();
        var amount = loot.GoldPotAmountPerSpawnPoint;
        foreach (var place in interactables.Take(((1 - mode.GoldPotsFrequency) * interactables.Count).ToInt()))
            pots.TryAdd(place.Position, random.Next(amount.X, amount.Y + 1));
        return pots;
    }
}
