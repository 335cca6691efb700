namespace Draskel.Simulation;

/// <summary>What a quick item is for. When one is used up, another one moves from the backpack into its slot, if possible one of the same type.</summary>
public enum QuickActionItemType { Heal, Grenade, Other }

public enum QuickActionItemBehaviour { TapToUse, ToggleOnOff, DragAndRelease }

/// <summary>When a use costs a charge.</summary>
public enum QuickActionItemChargesConsumptionType { OnAnticipation, OverTime, OnAction }

/// <summary>What interrupts a use, or keeps it from beginning.</summary>
[Flags]
public enum CancelCauses
{
    None = 0, OnMove = 1, OnAim = 2, OnDash = 4, OnDamage = 8, OnFullLife = 16, OnInventoryOpened = 32, OnWeaponUse = 64,
}

/// <summary>An item that is used at the press of a button: wind-up, action, recovery, then a pause. Its subclasses say what the action does.</summary>
[AssetFolder("quick-actions")]
public class QuickActionItemConfig : ItemConfig
{
    public override ItemType ItemType => ItemType.QuickActionItem;
    public QuickActionItemType Type { get; init; }
    public QuickActionItemBehaviour Behaviour { get; init; }
    public QuickActionItemAnimation Animation { get; init; }
    public QuickActionItemChargesConsumptionType ChargesConsumptionType { get; init; }
    public CancelCauses PreventUseCauses { get; init; }
    public CancelCauses CancelCauses { get; init; }

    /// <summary>How many seconds each part of a use takes: the wind-up, the action, the recovery, and the pause until the next use.</summary>
    [Allowed(0, 60)] public Fixed AnticipationDuration { get; init; }
    [Allowed(0, 600)] public Fixed ActionDuration { get; init; }
    [Allowed(0, 60)] public Fixed RecoveryDuration { get; init; }
    [Allowed(0, 3600)] public Fixed CooldownDuration { get; init; }

    /// <summary>How many times a second the item works: it heals, for instance, or calls down a missile.</summary>
    [Allowed(0, 60)] public Fixed TickRate { get; init; }
    [Allowed(0, 100)] public Fixed MaxRange { get; init; }
    [Allowed(0, 100)] public Fixed Radius { get; init; }
    [Allowed(0, 100)] public Fixed UpwardFactor { get; init; }
    public FixedVector3 Offset { get; init; }

    /// <summary>How often the item can be used. 0: once. 1: without a limit.</summary>
    [Allowed(0, 1000)] public int MaxCharges { get; init; }

    /// <summary>Can be used as soon as it is put on.</summary>
    public bool Prewarm { get; init; }
    public bool DeactivateAfterOneTick { get; init; }

    /// <summary>True: the user stands still for the moment in which the item begins to work.</summary>
    public bool StopOnUse { get; init; }

    /// <summary>True: the user can't turn while the item is in use.</summary>
    public bool LockRotationOnUse { get; init; }
    public LayerMask TargetsLayerMask { get; init; }
    public LayerMask ObstaclesLayerMask { get; init; }

    public bool IsToggle => Behaviour == QuickActionItemBehaviour.ToggleOnOff;

    public override void Check(CheckReport report)
    {
        base.Check(report);
        if (GetType() == typeof(QuickActionItemConfig))
            report.Problem(
                "", "lies in quick-actions/ itself, where an item does nothing. Move it to the folder below for what it shall do.");
        if (Behaviour == QuickActionItemBehaviour.DragAndRelease)
            report.Problem(nameof(Behaviour), "does nothing as DragAndRelease. Write TapToUse.");
        if (Behaviour == QuickActionItemBehaviour.TapToUse && AnticipationDuration <= 0)
        {
            report.Problem(
                nameof(AnticipationDuration),
                "is 0: a tapped item without a wind-up has no pause and is never used up. Write 0.3, for instance.");
        }

        if (TickRate > 0 && ActionDuration > 0)
            report.Problem(nameof(ActionDuration), "shares its clock with TickRate. Leave one of them out.");
    }

    public virtual void Init(Frame frame, EntityHandle owner, ref QuickActionItem item)
    {
        item.ActionTimer = 0;
        item.AnticipationTimer = 0;
        item.RecoveryTimer = 0;
        item.IsInUse = false;
        item.Owner = owner;
        if (!item.IsInitialized)
        {
            if (Prewarm) item.TimeSinceLastUse = CooldownDuration;
            item.CurrentCharges = MaxCharges;
            item.IsInitialized = true;
        }

        // The pause after the last use also counts for other items of the same type. Otherwise, a backpack full of them could be used without a pause.
        if (LastUse.SecondsAgo(frame, owner, Type) is { } seconds) item.TimeSinceLastUse = Fixed.Min(item.TimeSinceLastUse, seconds);
    }

    /// <summary>Switches the item on.</summary>
    public virtual void Activate(Frame frame, EntityHandle owner, ref QuickActionItem item, int slotIndex)
    {
        if (AnticipationDuration <= 0) Spend(ref item, QuickActionItemChargesConsumptionType.OnAnticipation);
        item.ActionTimer = 0;
        item.AnticipationTimer = 0;
        item.RecoveryTimer = 0;
        item.TimeSinceLastUse = 0;
        item.IsInUse = true;
        var copy = item;
        frame.Events.QuickActionItemActivated(owner, Id, copy, slotIndex);
        frame.Signals.OnQuickActionItemActivated(owner, Id, copy, slotIndex);
    }

    /// <summary>Switches the item off. <c>consumeCooldown</c>: the whole pause has to pass again. Otherwise, the item can be used at once, unless it is a
    /// tapped item that has already done its work.</summary>
    public virtual void Deactivate(Frame frame, EntityHandle owner, ref QuickActionItem item, int slotIndex, bool consumeCooldown)
    {
        if (consumeCooldown) item.TimeSinceLastUse = 0;
        else if (IsToggle || !HasActed(item)) item.TimeSinceLastUse = CooldownDuration;
        item.AnticipationTimer = 0;
        item.RecoveryTimer = 0;
        item.ActionTimer = 0;
        item.IsInUse = false;
        frame.Events.QuickActionItemDeactivated(owner, Id, item, slotIndex);
    }

    public virtual void QuickActionAnticipation(Frame frame, EntityHandle owner, ref QuickActionItem item, int slotIndex)
    {
        Spend(ref item, QuickActionItemChargesConsumptionType.OnAnticipation);
        item.AnticipationTimer = 0;
        item.TimeSinceLastUse = 0;
        item.IsInUse = true;
        frame.Events.QuickActionItemAnticipation(owner, Id, item, slotIndex);
    }

    public virtual void QuickAction(Frame frame, EntityHandle owner, ref QuickActionItem item, FixedVector3 position, int slotIndex)
    {
        Spend(ref item, QuickActionItemChargesConsumptionType.OnAction);
        LastUse.Note(frame, owner, Type);
        frame.Events.QuickActionItemUsed(owner, Id, item, slotIndex);
    }

    public virtual void QuickActionOverTime(Frame frame, EntityHandle owner, ref QuickActionItem item, FixedVector3 position, int slotIndex)
    {
        Spend(ref item, QuickActionItemChargesConsumptionType.OverTime);
        LastUse.Note(frame, owner, Type);
        frame.Events.QuickActionItemUsedOverTime(owner, Id, item, slotIndex);
    }

    /// <summary>Whether the item can be used now. If not, its owner is shown why.</summary>
    public virtual bool CanBeUsed(Frame frame, in QuickActionItem item)
    {
        if (!frame.CanUseHands(item.Owner))
        {
            frame.Events.QuickActionFailed(item.Owner, "Can't use this now");
            return false;
        }

        if (!PreventUseCauses.HasFlag(CancelCauses.OnFullLife) || !frame.TryGet(item.Owner, out Health health)
            || health.CurrentValue != health.GetMaxHealth(frame, item.Owner)) return true;
        frame.Events.QuickActionFailed(item.Owner, "Nothing to heal");
        return false;
    }

    public virtual bool IsDone(Frame frame, in QuickActionItem item) =>
        item.AnticipationTimer >= AnticipationDuration && item.RecoveryTimer >= RecoveryDuration;

    /// <summary>Whether the item is used up. If so, it is removed when its use ends, even if that is interrupted.</summary>
    internal bool IsSpent(in QuickActionItem item) => item.CurrentCharges < 1 && (MaxCharges > 0 || HasActed(item));

    /// <summary>Lets <c>time</c> of the item's cooldown pass. This is called for items in slots as well as in backpacks.</summary>
    public virtual void Reload(Frame frame, ref QuickActionItem item, Fixed time)
    {
        if (item.TimeSinceLastUse < CooldownDuration) item.TimeSinceLastUse += time;
    }

    /// <summary>A share of the owner's full health, rounded up.</summary>
    protected static int HealthOf(Frame frame, EntityHandle owner, Fixed percent) =>
        frame.Has<Health>(owner) ? Fixed.Ceil(percent * frame.Ref<Health>(owner).GetMaxHealth(frame, owner) / 100).ToInt() : 0;

    /// <summary>Starts a heal over time in the place of a running one.</summary>
    protected static void HealOverTime(Frame frame, EntityHandle owner, HealingOverTime healing)
    {
        frame.Remove<HealingOverTime>(owner);
        frame.Set(owner, healing);
        frame.Ref<HealingOverTime>(owner).Play(frame, owner);
    }

    /// <summary>Whether the current use has got past its wind-up and the item has acted. An item that is switched on may still be working.</summary>
    private static bool HasActed(in QuickActionItem item) => item.RecoveryTimer > 0;

    private void Spend(ref QuickActionItem item, QuickActionItemChargesConsumptionType moment)
    {
        if (MaxCharges >= 2 && ChargesConsumptionType == moment && item.CurrentCharges > 0) item.CurrentCharges--;
    }
}
