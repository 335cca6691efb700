namespace Draskel.Simulation;

/// <summary>Decides how a raid ends for a player, and is the only code that does. His own game asks it while he is in the raid, and the relay while he is
/// away.</summary>
public static class RaidEnds
{
    /// <summary>What the raid has left the player. Null: the raid goes on for him.</summary>
    public static PlayerFate? FateOf(Frame frame, EntityHandle player) => EndOf(frame, player) is { } end ? Describe(frame, player, end) : null;

    /// <summary>What the raid leaves the player if he leaves now. <c>wantsTo</c>: he leaves by the menu, which costs him everything once the raid has begun. False: his
    /// connection broke, or his program ended. <c>isLast</c>: no other player is connected to this raid either, or it is called off for all. <c>into</c>: an object to
    /// reuse for the result, for callers that ask in every frame.</summary>
    public static PlayerFate FateIfLeaving(Frame frame, EntityHandle player, bool wantsTo, bool isLast = false, PlayerFate? into = null)
    {
        if (FateOf(frame, player) is { } over) return over;
        if (!IsForLoot(frame) || !frame.TryGet(player, out PlayerLink link)) return PlayerFate.CalledOff;
        var hasBegun = frame.Global.Playing || frame.Global.GameStartFrame != 0;
        var losesAll = hasBegun && (wantsTo || (!isLast && frame.HasOthersThan(link.Player)));
        if (losesAll) return Describe(frame, player, RaidEnd.Left);

        // The player keeps everything if no other player was ever in the raid, who could have taken something.
        var fate = Describe(frame, player, RaidEnd.CalledOff, into);
        fate.HasAll = !hasBegun || frame.Heap.List(frame.Global.PlacedUsers).Count < 2;
        return fate;
    }

    /// <summary>How the raid has ended for the player. Null: it goes on for him. In a deathmatch dead characters come back, so the match ends for all players
    /// at once.</summary>
    internal static RaidEnd? EndOf(Frame frame, EntityHandle player)
    {
        if (IsForLoot(frame))
        {
            if (frame.IsAboard(player)) return RaidEnd.Won;
            return frame.IsDeadForGood(player) ? RaidEnd.Fallen : null;
        }

        if (frame.Global.GameStartFrame == 0 || frame.Global.Playing) return null;

        // The team with the highest score has won. Scores no longer change once the match is over.
        var best = default(DeathmatchScore);
        foreach (ref var score in frame.Heap.List(frame.Global.ListDeathmatchScores)) best = score.Score > best.Score ? score : best;
        return frame.TryGetTeam(player, out var team) && best.Score > 0 && best.TeamId == team ? RaidEnd.Won : RaidEnd.Fallen;
    }

    private static bool IsForLoot(Frame frame) => frame.RuntimeConfig.GameMode is GameMode.Raid or GameMode.FTUE;

    private static PlayerFate Describe(Frame frame, EntityHandle player, RaidEnd end, PlayerFate? into = null)
    {
        _ = frame.TryGet(player, out PlayerCharacter character);
        _ = frame.TryGet(player, out PlayerLink link);
        var fate = into ?? new();
        fate.End = end;
        fate.Seconds = frame.Global.TimeSpentInRaid.ToInt();
        fate.Kills = link.Kills;
        fate.Map = frame.MapAsset?.Id ?? default;
        fate.EnemyTable = frame.Global.EnemyTableIndex;
        fate.LootTable = frame.Global.LootTableIndex;
        if (end == RaidEnd.Fallen && frame.TryGet(character.LastDamageSource, out PlayerLink killer))
            fate.BeatenBy = killer.Username.ToString();
        if (frame.TryGet(player, out Health health))
        {
            fate.Health = health.CurrentValue;
            fate.MostHealth = health.GetMaxHealth(frame, player);
        }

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
