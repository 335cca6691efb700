/*
 * Gives the kinds of passive items their effects by overriding what PassiveItemSystem calls:
 * CanBeTriggered before an item fires, TriggerPassiveEffect when its effect runs. The base version
 * of TriggerPassiveEffect stamps the time, raises the event and empties the slot of an item that
 * is destroyed on use. So it matters where a class calls it: returning before that call leaves the
 * item unspent, and after it the item reference may point into an emptied slot.
 */
namespace Draskel.Simulation;

/// <summary>An item that does nothing but give its bonuses.</summary>
[AssetFolder("passives/bonuses")]
public sealed class StatPassiveItemConfig : PassiveItemConfig
{
    public override void Check(CheckReport report)
    {
        base.Check(report);
        // Only 0 counts as missing, so a penalty such as -20 passes as well.
        if (BonusMoveSpeedPercentage == 0 && BonusReloadSpeedPercentage == 0 && BonusSprintSpeedPercentage == 0)
            report.Problem(
                nameof(BonusMoveSpeedPercentage),
                "is missing, and so are BonusReloadSpeedPercentage and BonusSprintSpeedPercentage: it would do nothing. Write one.");
    }
}

/// <summary>Leaves something behind when its wearer dashes: a trail of fire, for instance.</summary>
[AssetFolder("passives/dash-trails")]
public sealed class ElementalDashPassiveItemConfig : PassiveItemConfig
{
    public override void TriggerPassiveEffect(Frame frame, EntityHandle wearer, ref PassiveItem item, int slotIndex)
    {
        // The copy also gets the time that the base call is about to set, so that both events show
        // the item in the same state.
        var copy = item with { EffectLastOccurrenceFrameNumber = frame.Clock }; // the item itself may be used up
        base.TriggerPassiveEffect(frame, wearer, ref item, slotIndex);
        if (!frame.TryGet(wearer, out Transform3D transform)) return;

        // The offset is given in the wearer's axes, so the trail keeps its place relative to him
        // whichever way he faces.
        var place = transform.Position + (transform.Rotation * EffectOffset);
        var trail = frame.SpawnFor(wearer, SubEntityPrototype.Id, place, transform.Rotation * FixedQuaternion.Euler(EffectRotation));
        frame.Events.PassiveItemSubEntitySpawned(wearer, Id, copy, slotIndex, trail);
    }
}

/// <summary>Loads the weapon in its wearer's hands.</summary>
[AssetFolder("passives/reload-boots")]
public sealed class ReloadBootsPassiveItemConfig : PassiveItemConfig
{
    public override void TriggerPassiveEffect(Frame frame, EntityHandle wearer, ref PassiveItem item, int slotIndex)
    {
        if (frame.Has<WeaponSlot>(wearer))
        {
            // If the weapon is full, the boots keep their effect for later.
            ref var held = ref frame.Ref<WeaponSlot>(wearer).WeaponInventoryItem;
            // Returning before the base call starts no cooldown and uses nothing up. With a
            // ClipSize of 30, a weapon with 30 rounds returns here, and one with 29 is reloaded.
            if (held.Config.Find(frame) is not WeaponConfig config || held.Data.Weapon.CurrentAmmo >= config.ClipSize) return;
            ref var weapon = ref held.Data.Weapon;
            // Overheating ends separately and with an event of its own, before the reload is
            // completed.
            if (weapon.OverHeatTimer > 0)
            {
                config.EndOverHeating(ref weapon);
                frame.Events.WeaponOverheatingEnded(weapon, wearer);
            }

            config.EndReloading(frame, ref weapon);
            frame.Events.WeaponReloadingEnded(weapon, wearer);
        }

        base.TriggerPassiveEffect(frame, wearer, ref item, slotIndex);
    }
}

/// <summary>Gives a dash back.</summary>
[AssetFolder("passives/dasher-boots")]
public sealed class DasherBootsPassiveItemConfig : PassiveItemConfig
{
    public override void TriggerPassiveEffect(Frame frame, EntityHandle wearer, ref PassiveItem item, int slotIndex)
    {
        if (frame.Has<Dash>(wearer))
        {
            ref var dash = ref frame.Ref<Dash>(wearer);
            // With all charges there, 2 of 2 for instance, the boots are neither used up nor put
            // on cooldown.
            if (dash.CurrentCharges >= dash.GetCurrentMaxCharges(frame, wearer)) return;
            dash.RecoverDashCharge(frame, wearer);
        }

        base.TriggerPassiveEffect(frame, wearer, ref item, slotIndex);
    }
}

/// <summary>Makes the nearest enemy vulnerable: the next hit on it is critical. <c>EffectDelay</c> also says within how many seconds that hit has to
/// come.</summary>
[AssetFolder("passives/scouters")]
public sealed class ScouterPassiveItemConfig : PassiveItemConfig
{
    public override void TriggerPassiveEffect(Frame frame, EntityHandle wearer, ref PassiveItem item, int slotIndex)
    {
        // The base call comes first, so the item is spent even if no enemy is found.
        base.TriggerPassiveEffect(frame, wearer, ref item, slotIndex);
        if (!frame.IsVerified || Targeting != TargetingStrategy.NearestEnemy) return;
        if (FindTarget(frame, wearer) is { IsNone: false } target && frame.Has<Health>(target))
            frame.Signals.OnVulnerabilityApplied(target, EffectDelay);
    }
}

/// <summary>Spawns something again and again.</summary>
[AssetFolder("passives/spawners")]
public sealed class PeriodicSpawnerPassiveItemConfig : PassiveItemConfig
{
    /// <summary>
    /// An item that aims at the nearest enemy waits until there is one, instead of being spent on
    /// nothing.
    /// </summary>
    public override bool CanBeTriggered(Frame frame, EntityHandle wearer, in PassiveItem item) =>
        Targeting != TargetingStrategy.NearestEnemy || !FindTarget(frame, wearer).IsNone;

    public override void TriggerPassiveEffect(Frame frame, EntityHandle wearer, ref PassiveItem item, int slotIndex)
    {
        var copy = item with { EffectLastOccurrenceFrameNumber = frame.Clock }; // the item itself may be used up
        base.TriggerPassiveEffect(frame, wearer, ref item, slotIndex);
        // The check for a verified frame comes first, so predicted frames don't spawn the effect.
        if (frame.IsVerified && SpawnEffect(frame, wearer) is { IsNone: false } effect)
            frame.Events.PassiveItemSubEntitySpawned(wearer, Id, copy, slotIndex, effect);
    }
}

/// <summary>Brings its dead wearer back, but not in the raid's last seconds.</summary>
[AssetFolder("passives/defibrillators")]
public sealed class DefibrillatorPassiveItemConfig : PassiveItemConfig
{
    private const int LastSeconds = 10;

    /// <summary>
    /// The cooldown is checked here because PassiveItemSystem doesn't check it for deaths. A
    /// RaidTimer of exactly 10 still allows the revival; anything below doesn't.
    /// </summary>
    public override bool CanBeTriggered(Frame frame, EntityHandle wearer, in PassiveItem item) =>
        frame.Global.RaidTimer >= LastSeconds && IsReady(frame, item.EffectLastOccurrenceFrameNumber);

    /// <summary>
    /// Revival.IsAtHand gets its answer from here, so this has to stay the same test that lets the
    /// trigger pass.
    /// </summary>
    public override bool CanRevive(Frame frame, EntityHandle owner, in PassiveItem item) => CanBeTriggered(frame, owner, item);

    public override void TriggerPassiveEffect(Frame frame, EntityHandle wearer, ref PassiveItem item, int slotIndex)
    {
        base.TriggerPassiveEffect(frame, wearer, ref item, slotIndex);
        // Needs only the wearer, so it still works when the base call has used the item up.
        HealthSystem.StartReviving(frame, wearer);
    }
}
