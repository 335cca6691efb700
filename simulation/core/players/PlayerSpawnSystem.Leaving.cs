namespace Draskel.Simulation;

// Who leaves the session leaves the raid.
public sealed partial class PlayerSpawnSystem : ISignalOnPlayerDisconnected, IKnowsEnds
{
    public bool IsWaiting(Frame frame) => frame.IsAwaited;

    public bool IsOver(Frame frame, PlayerHandle player) => OneLife.IsOver(frame, player);

    public StartData? FateOf(Frame frame, PlayerHandle player)
    {
        foreach (var self in frame.Each<PlayerLink>())
        {
            if (frame.Ref<PlayerLink>(self).Player != player) continue;
            if (frame.IsAboard(self)) return WhatIsCarriedOut(frame, self);
            if (frame.TryGet(self, out Health health) && health.IsDead && !health.IsReviving) return new PlayerFate { End = RaidEnd.Fallen };

            // Where nobody else is there is no raid any more that he could have left.
            return frame.IsAwaited || !frame.HasOthersThan(player) ? null : new PlayerFate { End = RaidEnd.Left };
        }

        return null;
    }

    private static PlayerFate WhatIsCarriedOut(Frame frame, EntityHandle self)
    {
        var fate = new PlayerFate { End = RaidEnd.Won, Gold = frame.Ref<PlayerLink>(self).Gold };
        foreach (var slot in Enum.GetValues<EquipmentSlotType>())
        {
            if (slot != EquipmentSlotType.Outfit && EquipmentSlots.ItemOf(frame, self, slot) is var item && !item.IsNull()) fate.Items.Add(item);
        }

        if (frame.TryGet(self, out Inventory bag)) fate.Items.AddRange([.. frame.Heap.List(bag.InventoryItems)]);
        if (frame.TryGet(self, out PlayerCharacter me) && frame.TryGet(me.PocketSlots, out Inventory pocket)) fate.Items.AddRange([.. frame.Heap.List(pocket.InventoryItems)]);
        return fate;
    }

    /// The character goes with everything that hangs on it.
    public void OnPlayerDisconnected(Frame frame, PlayerHandle player)
    {
        foreach (var entity in frame.Each<PlayerLink>())
        {
            if (frame.Ref<PlayerLink>(entity).Player == player) Remove(frame, entity);
        }
    }

    /// Bots have taken the places of those who weren't there yet. One of them goes for whoever comes, if he hasn't taken its seat.
    private static void MakeRoom(Frame frame)
    {
        if (IsOvercrowded(frame) && TeamSystem.FindSpareBot(frame) is { IsNone: false } bot) Remove(frame, bot);
    }

    internal static bool IsOvercrowded(Frame frame)
    {
        var count = 0;
        foreach (var character in frame.Each<PlayerLink, PlayerCharacter>()) count += frame.IsOutOfRaid(character) ? 0 : 1;
        return count > frame.RuntimeConfig.MaxBots + frame.RuntimeConfig.PlayerCount;
    }

    internal static void Remove(Frame frame, EntityHandle entity)
    {
        frame.Events.PlayerDisconnect(entity);
        TeamSystem.FreeSeat(frame, entity);
        if (frame.TryGet(entity, out PlayerCharacter character)) frame.Destroy(character.PocketSlots);
        frame.Destroy(entity);
    }
}
