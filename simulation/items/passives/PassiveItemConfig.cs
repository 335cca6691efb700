namespace Draskel.Simulation;

/// <summary>An item that works while it is worn. This class only gives the item's bonuses, and raises an event when the item is triggered. Its subclasses do
/// more.</summary>
[AssetFolder("passives")]
public class PassiveItemConfig : EffectItemConfig
{
    public override ItemType ItemType => ItemType.Passive;

    [WithoutRule] public Fixed DetectionRangeReductionPercentage { get; init; }
    [WithoutRule] public Fixed DashCooldownReductionPercentage { get; init; }

    /// <summary>By how many percent the item raises the bonus speed of its wearer's sprint, and shortens the time that he needs to reload.</summary>
    [Allowed(-100, 1000, IsPercent = true)] public Fixed BonusSprintSpeedPercentage { get; init; }
    [Allowed(-100, 1000, IsPercent = true)] public Fixed BonusReloadSpeedPercentage { get; init; }

    protected override EffectTriggerType Triggers =>
        EffectTriggerType.OverTime | EffectTriggerType.OnDash | EffectTriggerType.OnDeath | EffectTriggerType.OnKill;

    /// <summary>Readies an item that is being put on.</summary>
    public virtual void Init(Frame frame, EntityHandle owner, ref PassiveItem passiveItem)
    {
        passiveItem.EffectLastOccurrenceFrameNumber =
            StartOfCooldown(frame, !passiveItem.IsInitialized, passiveItem.EffectLastOccurrenceFrameNumber);
        passiveItem.IsInitialized = true;
    }

    public virtual bool CanBeTriggered(Frame frame, EntityHandle wearer, in PassiveItem item) => true;

    /// <summary>Runs the item's effect. <c>slotIndex</c>: 1 or 2. An item that is used up is gone when this returns.</summary>
    public virtual void TriggerPassiveEffect(Frame frame, EntityHandle wearer, ref PassiveItem item, int slotIndex)
    {
        item.EffectLastOccurrenceFrameNumber = frame.Clock;
        frame.Events.PassiveItemTriggered(wearer, Id, item, slotIndex);
        if (!DestroyOnUse) return;

        frame.Events.PassiveItemUnequipped(wearer, slotIndex, item);
        PassiveItemSystem.ItemIn(frame, wearer, slotIndex) = default;
    }

    /// <summary>Whether the item would bring its dead owner back now.</summary>
    public virtual bool CanRevive(Frame frame, EntityHandle owner, in PassiveItem item) => false;
}
