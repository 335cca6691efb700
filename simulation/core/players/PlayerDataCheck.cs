namespace Draskel.Simulation;

/// <summary>Checks what a player's client says about him and his items. A modified client can say anything, so only what exists in the game gets into a raid.
/// <c>Admit</c> also checks the items that a raid's frame lets a player bring home.</summary>
public static class PlayerDataCheck
{
    /// <summary>Whether the prototype is a character for players, and no bot or boss. In a session for one player every prototype is allowed.</summary>
    public static bool IsPlayable(Frame frame, AssetRefEntityPrototype body)
    {
        if (frame.IsForOne) return true;
        if (frame.FindAsset<EntityPrototype>(body.Id)?.Components is not { } parts) return false;
        return parts.Any(part => part is PlayerCharacterPrototype)
            && parts.Any(part => part is CustomCharacterController3DPrototype)
            && !parts.Any(part => part is HFSMAgentPrototype);
    }

    /// <summary>The player's name, which all players see. If the server's rule calls it unreadable, he is named after his slot.</summary>
    public static QString64 NameOf(PlayerHandle player, RuntimePlayer data) =>
        PlayerName.IsReadable(data.Username) ? data.Username : $"Player {player.Slot + 1}";

    /// <summary>The player's user id. If there is none, or another player has it already, it is made from his slot.</summary>
    public static QString128 IdOf(Frame frame, PlayerHandle player, RuntimePlayer data)
    {
        QString128 own = $"Player_{player.Slot}";
        if (data.UserId is not { Length: > 0 and <= QString128.Capacity }) return own;
        QString128 id = data.UserId;
        foreach (var other in frame.Each<PlayerLink>())
        {
            if (frame.Ref<PlayerLink>(other).UserId == id && frame.Ref<PlayerLink>(other).Player != player) return own;
        }

        return id;
    }

    /// <summary>The item, with its level, stack and charges within the game's limits. Empty for items that players can't have, such as guns of turrets and bosses.</summary>
    public static InventoryItem Admit(Frame frame, InventoryItem item)
    {
        if (item.Config.Find(frame) is not { } config || !config.IsForPlayers) return default;
        item.Type = config.ItemType;
        item.StackSize = (ushort)Math.Clamp((int)item.StackSize, 1, Math.Max(1, (int)config.MaxStackSize));
        if (item.Data.Kind == ItemData.QuickActionItemKind && config is QuickActionItemConfig usable)
        {
            ref var use = ref item.Data.QuickActionItem;
            use.CurrentCharges = Math.Clamp(use.CurrentCharges, 0, usable.MaxCharges);
            use.TimeSinceLastUse = Fixed.Clamp(use.TimeSinceLastUse, 0, usable.CooldownDuration);
        }

        if (frame.GameplaySettings is not { HighestItemLevel: var highest }) return item;
        if (item.Data.Kind == ItemData.WeaponKind) item.Data.Weapon.Level = Math.Min(item.Data.Weapon.Level, highest);
        else if (item.Data.Kind == ItemData.ArmorKind) item.Data.Armor.Level = Math.Min(item.Data.Armor.Level, highest);
        return item;
    }

    /// <summary>Like <c>Admit</c>, for items that a player brings from home. Also empty for items that never lie at home, such as money, treasures and items
    /// that heal at a touch, and for keycards. A keycard is used up at home, and would open the next map for another player who gets it here.</summary>
    public static InventoryItem AdmitGoods(Frame frame, InventoryItem item) =>
        item.Config.Find(frame) is { ItemType.LiesAtHome: false } or KeyCardConfig ? default : Admit(frame, item);

    public static UpgradeStats Admit(Frame frame, in UpgradeStats skills) =>
        frame.GameplaySettings is { MostSkills: var most } && !most.Equals(default(UpgradeStats)) ? skills.AtMost(most) : skills;
}
