namespace Draskel.Simulation;

/// The one rule by which a raid ends for a player. His own game asks it while he is there, and the relay for whoever is away.
public static class RaidEnds
{
    /// None: it goes on for him.
    public static PlayerFate? FateOf(Frame frame, EntityHandle player) => EndOf(frame, player) is { } end ? Tell(frame, player, end) : null;

    /// What it leaves him if he goes now. `wantsTo`: by the menu, which costs all wherever it has begun. Else his line broke, or his program ended.
    /// `isLast`: nobody else has a line to this raid either, or it is called off for all. `into`: to be written anew, for whoever asks each frame.
    public static PlayerFate FateWithout(Frame frame, EntityHandle player, bool wantsTo, bool isLast = false, PlayerFate? into = null)
    {
        if (FateOf(frame, player) is { } over) return over;
        if (!IsForLoot(frame) || !frame.TryGet(player, out PlayerLink link)) return PlayerFate.CalledOff;
        var hasBegun = frame.Global.Playing || frame.Global.GameStartFrame != 0;
        if (hasBegun && (wantsTo || (!isLast && frame.HasOthersThan(link.Player)))) return Tell(frame, player, RaidEnd.Left);

        // Where nobody else has ever been, nobody can have taken anything.
        var fate = Tell(frame, player, RaidEnd.CalledOff, into);
        fate.HasAll = !hasBegun || frame.Heap.List(frame.Global.PlacedUsers).Count < 2;
        return fate;
    }

    /// In an arena the dead come back, and the whole match ends at once.
    internal static RaidEnd? EndOf(Frame frame, EntityHandle player)
    {
        if (IsForLoot(frame)) return frame.IsAboard(player) ? RaidEnd.Won : frame.IsDeadForGood(player) ? RaidEnd.Fallen : null;
        if (frame.Global.GameStartFrame == 0 || frame.Global.Playing) return null;

        // The scores stand still from the kill that ended it.
        var best = default(DeathmatchScore);
        foreach (ref var score in frame.Heap.List(frame.Global.listDeathmatchScores)) best = score.Score > best.Score ? score : best;
        return frame.TryGetTeam(player, out var team) && best.Score > 0 && best.TeamID == team ? RaidEnd.Won : RaidEnd.Fallen;
    }

    private static bool IsForLoot(Frame frame) => frame.RuntimeConfig.GameMode is GameMode.Raid or GameMode.FTUE;

    private static PlayerFate Tell(Frame frame, EntityHandle player, RaidEnd end, PlayerFate? into = null)
    {
        _ = frame.TryGet(player, out PlayerCharacter character);
        _ = frame.TryGet(player, out PlayerLink link);
        var fate = into ?? new();
        (fate.End, fate.Seconds, fate.Kills, fate.Map) = (end, frame.Global.TimeSpentInRaid.ToInt(), link.Kills, frame.MapAsset?.Id ?? default);
        (fate.EnemyTable, fate.LootTable) = (frame.Global.enemyTableIndex, frame.Global.lootTableIndex);
        if (end == RaidEnd.Fallen && frame.TryGet(character.LastDamageSource, out PlayerLink killer)) fate.BeatenBy = killer.Username.ToString();
        if (frame.TryGet(player, out Health health)) (fate.Health, fate.MostHealth) = (health.CurrentValue, health.GetMaxHealth(frame, player));
        if (end is not (RaidEnd.Won or RaidEnd.CalledOff)) return fate;
        fate.Gold = Math.Clamp(link.Gold, 0, PlayerLink.MostGold);
        fate.Worn.Clear();
        fate.Carried.Clear();
        for (var slot = EquipmentSlotType.Weapon; slot < EquipmentSlotType.All; slot++)
            fate.Worn.Add(slot == EquipmentSlotType.Outfit ? default : EquipmentSlots.ItemOf(frame, player, slot));
        fate.LaidDown.Clear();
        AddAll(player);
        AddAll(character.PocketSlots);
        if (end == RaidEnd.Won) return fate;
        foreach (var thing in frame.Each<Pickable>())
        {
            if (fate.LaidDown.Count == PlayerFate.MostLaidDown) break;
            if (frame.Ref<Pickable>(thing).Source == player) fate.LaidDown.Add(frame.Ref<Pickable>(thing).InventoryItem);
        }

        return fate;

        void AddAll(EntityHandle owner)
        {
            if (!frame.TryGet(owner, out Inventory grid)) return;
            foreach (ref var item in frame.Heap.List(grid.InventoryItems)) fate.Carried.Add(item);
        }
    }
}
