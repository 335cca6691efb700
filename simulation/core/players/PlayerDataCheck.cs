namespace Draskel.Simulation;

/// What a player's client says that he is and has. It may say anything, so nothing comes in that the game doesn't have. On his way home
/// the same holds for what the raid's frame says: see `Admit`.
public static class PlayerDataCheck
{
    /// A body that a person can steer: no bot, no boss. Who plays alone may be what he likes.
    public static bool IsPlayable(Frame frame, AssetRefEntityPrototype body)
    {
        if (frame.IsForOne) return true;
        return frame.FindAsset<EntityPrototype>(body.Id)?.Components is { } parts
            && parts.Any(part => part is PlayerCharacter_Prototype) && parts.Any(part => part is CustomCharacterController3D_Prototype)
            && !parts.Any(part => part is HFSMAgent_Prototype);
    }

    /// By the server's own rule: everybody reads it.
    public static QString64 NameOf(PlayerHandle player, RuntimePlayer data) =>
        PlayerName.IsReadable(data.Username) ? data.Username : $"Player {player.Slot + 1}";

    /// The id, unless it is none or somebody else goes by it already.
    public static QString128 IdOf(Frame frame, PlayerHandle player, RuntimePlayer data)
    {
        QString128 own = $"Player_{player.Slot}";
        if (data.UserID is not { Length: > 0 and <= QString128.Capacity }) return own;
        QString128 id = data.UserID;
        foreach (var other in frame.Each<PlayerLink>())
        {
            if (frame.Ref<PlayerLink>(other).UserID == id && frame.Ref<PlayerLink>(other).Player != player) return own;
        }

        return id;
    }

    /// No guns of turrets and bosses, no level that can't be reached, no stack that can't be made, and no more uses than there are.
    public static InventoryItem Admit(Frame frame, InventoryItem item)
    {
        if (item.Config.Find(frame) is not { } config || !config.IsForPlayers) return default;
        item.Type = config.ItemType;
        item.StackSize = (ushort)Math.Clamp((int)item.StackSize, 1, Math.Max(1, (int)config.MaxStackSize));
        if (item.Data.Kind == ItemData.QUICKACTIONITEM && config is QuickActionItemConfig usable)
        {
            ref var use = ref item.Data.QuickActionItem;
            use.CurrentCharges = Math.Clamp(use.CurrentCharges, 0, usable.MaxCharges);
            use.TimeSinceLastUse = Fixed.Clamp(use.TimeSinceLastUse, 0, usable.CooldownDuration);
        }

        if (frame.GameplaySettings is not { HighestItemLevel: var highest }) return item;
        if (item.Data.Kind == ItemData.WEAPON) item.Data.Weapon.Level = Math.Min(item.Data.Weapon.Level, highest);
        else if (item.Data.Kind == ItemData.ARMOR) item.Data.Armor.Level = Math.Min(item.Data.Armor.Level, highest);
        return item;
    }

    /// The same for what comes from home: neither money and treasures, nor what heals whoever steps on it, nor keycards. They have done their work
    /// there, and would open the next map for whoever gets them here.
    public static InventoryItem AdmitGoods(Frame frame, InventoryItem item) =>
        item.Config.Find(frame) is { ItemType.LiesAtHome: false } or KeyCardConfig ? default : Admit(frame, item);

    public static UpgradeStats Admit(Frame frame, in UpgradeStats skills) =>
        frame.GameplaySettings is { MostSkills: var most } && !most.Equals(default(UpgradeStats)) ? skills.AtMost(most) : skills;
}
