namespace Draskel.Simulation;

/// <summary>Dresses and arms a bot with random items. The draws must keep their order: all later random numbers depend on it.</summary>
internal static class BotLoadout
{
    private const string Weapon = "StartingWeaponRarityBounds", QuickItem = "StartingQuickActionItemRarityBounds";
    private const string Armor = "StartingArmorRarityBounds";

    /// <summary>Reports a bot's configuration that lacks the bounds for its items' rarity. Such bots would get the commonest items, or none.</summary>
    public static void Check(CheckReport report, string field, AgentConfig config)
    {
        config.Loaded(report.Assets);
        foreach (var key in new[] { Weapon, QuickItem, Armor })
        {
            var isRange = config.TryGet<FixedVector2>(key, out var bounds) && bounds.X >= 0 && bounds.X <= bounds.Y;
            if (isRange && bounds.X <= (int)Rarity.Legendary) continue;
            report.Problem(
                field,
                $"names {config.Name}, which needs \"{key}\": two rarities such as \"(0,2)\", from 0 for Common to 4 for Legendary.");
        }
    }

    public static void Give(Frame frame, EntityHandle bot)
    {
        if (frame.GameplaySettings is not { } settings) return;

        frame.Ref<PlayerCharacter>(bot).SetLooks(
            frame, bot, frame.RNG.Next(0, 2) != 0, frame.RNG.Next(0, 2) != 0,
            frame.RNG.Next(0, 4), frame.RNG.Next(0, 4), frame.RNG.Next(0, 7));

        var config = frame.FindAsset<AgentConfig>(frame.Ref<HFSMAgent>(bot).State.Config);
        Wear<OutfitSlot>(frame, bot, Draw(frame, settings.OutfitConfigs, null));
        Wear<WeaponSlot>(frame, bot, Draw(frame, settings.WeaponConfigs, Bounds(frame, bot, config, Weapon)));

        var unlocked = frame.Ref<PlayerCharacter>(bot).UpgradeStatsData.QuickItemSlotUnlock;
        var quickBounds = Bounds(frame, bot, config, QuickItem);
        Wear<QuickActionItemSlot1>(frame, bot, Draw(frame, settings.QuickActionItemConfigs, quickBounds), unlocked >= 1);
        Wear<QuickActionItemSlot2>(frame, bot, Draw(frame, settings.QuickActionItemConfigs, quickBounds), unlocked >= 2);

        var armor = Draw(frame, settings.ArmorItemConfigs, Bounds(frame, bot, config, Armor));
        bool mayWearArmor = frame.Ref<PlayerCharacter>(bot).UpgradeStatsData.ArmorSlotUnlock;
        Wear<ArmorSlot>(frame, bot, armor, mayWearArmor, sendEvent: false);

        // Armour adds health, and the bot begins with all of it. Dead bots are left alone: all bots are equipped again when another bot joins late.
        if (armor != null && mayWearArmor && frame.TryGet(bot, out Health health) && health.CurrentValue > 0)
            frame.Ref<Health>(bot).CurrentValue = health.GetMaxHealth(frame, bot);
        if (frame.Has<TargetProvider>(bot)) frame.Ref<TargetProvider>(bot).TargetEntity = EntityHandle.None;
    }

    /// <summary>Between which rarities the bot's item may be. If its configuration doesn't say so, only common items are allowed.</summary>
    private static FixedVector2 Bounds(Frame frame, EntityHandle bot, AgentConfig? config, string key)
    {
        if (config != null && config.TryGet<FixedVector2>(key, out var bounds)) return bounds;
        frame.Context.Log.Error($"The configuration of bot {bot} has no {key}.");
        return default;
    }

    private static ItemConfig? Draw(Frame frame, AssetRefItemConfig[] choices, FixedVector2? bounds)
    {
        var fitting = 0;
        foreach (var choice in choices) fitting += Fits(choice.Find(frame), bounds) ? 1 : 0;
        if (fitting == 0) return null;

        var drawn = frame.RNG.Next(0, fitting);
        foreach (var choice in choices)
        {
            if (choice.Find(frame) is { } config && Fits(config, bounds) && drawn-- == 0) return config;
        }

        return null;
    }

    private static bool Fits(ItemConfig? config, FixedVector2? bounds) =>
        config != null && (bounds is not { } b || ((int)config.Rarity >= b.X.ToInt() && (int)config.Rarity <= b.Y.ToInt()));

    /// <summary>Equips the bot with an item. The item's id is used up even if the bot can't wear it.</summary>
    private static void Wear<T>(Frame frame, EntityHandle bot, ItemConfig? config, bool isUnlocked = true, bool sendEvent = true)
        where T : unmanaged, IEquipmentSlot<T>
    {
        if (config == null) return;
        var item = new InventoryItem { Config = config, StackSize = 1, InstanceId = frame.NextItemId() };
        if (isUnlocked && frame.Has<T>(bot)) frame.Ref<T>(bot).Set(frame, ref item, sendEvent);
    }
}
