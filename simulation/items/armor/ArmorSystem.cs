/*
 * Runs the armour in a character's ArmorSlot along two paths. Effects start in Update when they
 * are due, or in Trigger after a dash, a hit or a death; both call Fire, which lets the effect go
 * off at once or leaves it pending until Update finds its delay over. Points of health go through
 * AddHealth: they are added when armour is put on, raised by an upgrade and subtracted when it
 * comes off. Timers and flags lie in the worn item's Armor data, so methods that change them need
 * it by reference.
 */
namespace Draskel.Simulation;

/// <summary>Lets worn armour do its work, and gives and takes its points of health.</summary>
public sealed class ArmorSystem : EntitySystem<ArmorSlot>,
    ISignalOnDashStarted, ISignalOnKilled, ISignalOnDamage, ISignalOnArmorEquipped, ISignalOnArmorUnequipped,
    ISignalOnItemDroppedFromInventorySlot, ISignalOnInventoryItemRemovedFromSlot, ISignalItemUpgradedSignal
{
    public override void Update(Frame frame, EntityHandle entity, ref ArmorSlot slot)
    {
        if (slot.ArmorInventoryItem.Config.Find(frame) is not ArmorConfig config) return;

        ref var armor = ref slot.ArmorInventoryItem.Data.Armor;
        // While an effect is pending, Update doesn't ask whether the next one is due, so an effect
        // over time can't restart its own delay.
        if (armor.HasBeenTriggered)
        {
            if (config.IsDelayOver(frame, armor.LastTriggerFrameNumber))
            {
                // Cleared before the call, because TriggerArmorEffect copies the armour into its
                // events, and the copy should no longer show a pending effect.
                armor.HasBeenTriggered = false;
                config.TriggerArmorEffect(frame, entity, ref armor);
            }
        }
        else if (config.IsDue(frame, entity, armor.EffectLastOccurrenceFrameNumber) && config.CanBeTriggered(frame, entity, armor))
        {
            Fire(frame, entity, config, ref armor);
        }

        // Heals in steps of a second, not a little in each frame: a HealthRegenPerSecond of 5
        // gives one heal of 5 when a full second has passed since the last.
        if (config.HealthRegenPerSecond <= 0 || frame.SecondsSince(armor.HealthRegenLastOccurrenceFrameNumber) < 1) return;
        armor.HealthRegenLastOccurrenceFrameNumber = frame.Clock;
        frame.Signals.OnHeal(new HealingInfo { Value = config.HealthRegenPerSecond, Source = entity, Target = entity });
    }

    public void OnDashStarted(Frame frame, EntityHandle source) => Trigger(frame, source, EffectItemConfig.EffectTriggerType.OnDash);

    /// <summary>
    /// Skips the cooldown, so the effect goes off at death even if it did so a moment before.
    /// </summary>
    public void OnKilled(Frame frame, EntityHandle character, EntityHandle killer) =>
        Trigger(frame, character, EffectItemConfig.EffectTriggerType.OnDeath, needsCooldown: false);

    public void OnDamage(Frame frame, DamageInfo damageInfo) =>
        Trigger(frame, damageInfo.Target, EffectItemConfig.EffectTriggerType.OnDamaged);

    public void OnArmorEquipped(Frame frame, EntityHandle owner, ref Armor armor) => AddHealth(frame, owner, PointsOf(frame, armor));

    public void OnArmorUnequipped(Frame frame, EntityHandle owner, ref Armor armor) => AddHealth(frame, owner, -PointsOf(frame, armor));

    public void OnInventoryItemRemovedFromSlot(Frame frame, EntityHandle owner, InventoryItem inventoryItem, EquipmentSlotType slot) =>
        TakeOff(frame, owner, inventoryItem);

    public void OnItemDroppedFromInventorySlot(Frame frame, EntityHandle source, ref InventoryItem inventoryItem, EquipmentSlotType slot)
    {
        // Dropped coins and the like raise the same signal, but name another slot.
        if (slot == EquipmentSlotType.Armor) TakeOff(frame, source, inventoryItem);
    }

    /// <summary>Adds the health of the new level, if the armour is worn. In the backpack it protects nobody.</summary>
    public void ItemUpgradedSignal(Frame frame, EntityHandle owner, InventoryItem inventoryItem)
    {
        if (inventoryItem.Config.Find(frame) is not ArmorConfig config || !frame.TryGet(owner, out ArmorSlot slot)) return;
        // The item already has its new level. Subtracting two totals keeps the rounding right:
        // with 25 points and 10 percent per level, levels 1 to 3 give 28, 30 and 33, so the
        // upgrades add 3, 2 and 3, and taking the armour off subtracts just these 33.
        var level = inventoryItem.Data.Armor.Level;
        if (slot.ArmorInventoryItem.InstanceId == inventoryItem.InstanceId)
            AddHealth(frame, owner, config.GetArmorAtLevel(level) - config.GetArmorAtLevel(level - 1));
    }

    private static void Trigger(Frame frame, EntityHandle wearer, EffectItemConfig.EffectTriggerType trigger, bool needsCooldown = true)
    {
        if (!frame.Has<ArmorSlot>(wearer)) return;
        ref var item = ref frame.Ref<ArmorSlot>(wearer).ArmorInventoryItem;
        if (item.Config.Find(frame) is not ArmorConfig config || (config.TriggerType & trigger) == 0) return;
        ref var armor = ref item.Data.Armor;
        if (!needsCooldown || config.IsReady(frame, armor.EffectLastOccurrenceFrameNumber)) Fire(frame, wearer, config, ref armor);
    }

    private static void Fire(Frame frame, EntityHandle wearer, ArmorConfig config, ref Armor armor)
    {
        if (config.EffectDelay <= 0)
        {
            config.TriggerArmorEffect(frame, wearer, ref armor);
            return;
        }

        // Update finishes the effect once the delay is over. The cooldown isn't touched here:
        // TriggerArmorEffect sets its frame when the effect goes off.
        armor.HasBeenTriggered = true;
        armor.LastTriggerFrameNumber = frame.Clock;
    }

    private static void TakeOff(Frame frame, EntityHandle owner, InventoryItem item)
    {
        if (item.Data.Kind != ItemData.ArmorKind || item.Config.Find(frame) is not ArmorConfig) return;
        AddHealth(frame, owner, -PointsOf(frame, item.Data.Armor));
        frame.Events.ArmorUnequipped(owner, item.Data.Armor);
    }

    /// <summary>
    /// Counts the present level, so upgrades are included when the points are taken back. Armour
    /// without a config counts as 0.
    /// </summary>
    private static int PointsOf(Frame frame, in Armor armor) => armor.Config.Find(frame)?.GetArmor(armor) ?? 0;

    /// <summary>Changes the owner's health. A character on the ground has none, whatever it wears.</summary>
    private static void AddHealth(Frame frame, EntityHandle owner, int points)
    {
        if (!frame.Has<Health>(owner) || frame.IsDead(owner)) return;
        // A character who is getting up does get the change, although the last stand is still
        // active.
        if (frame.TryGet(owner, out LastStand stand) && stand.IsActive && !stand.IsGettingUp) return;
        frame.Ref<Health>(owner).CurrentValue += points;
    }
}
