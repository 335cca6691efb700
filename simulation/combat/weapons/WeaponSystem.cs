namespace Draskel.Simulation;

/// <summary>Turns pulled triggers into shots, for players, bots, enemies, drones and turrets alike.</summary>
public sealed class WeaponSystem : EntitySystem<WeaponSlot>, ISignalOnWeaponEquipped
{
    private static readonly Fixed SecondsToReload = Fixed.Half;
    private static readonly Fixed SecondsToCoolDown = Fixed.Ratio(1, 100);

    // A player has to raise the gun before it fires, also after a reload.
    private static readonly Fixed SecondsToAim = Fixed.Ratio(2, 10);
    private static readonly Fixed SecondsAfterReload = Fixed.Ratio(1, 8);

    // How long a player takes to draw a gun. Otherwise, he could change between loaded guns and fire them all at once.
    private static readonly Fixed SecondsToDraw = Fixed.Half;

    public void OnWeaponEquipped(Frame frame, EntityHandle owner, Weapon weapon)
    {
        if (!frame.Has<PlayerCharacter>(owner)) return;
        ref var character = ref frame.Ref<PlayerCharacter>(owner);
        character.IsReloading = weapon.ReloadTimer > 0 || weapon.OverHeatTimer > 0;
        character.PostReloadingTimer = SecondsAfterReload - SecondsToDraw;
    }

    public override void Update(Frame frame, EntityHandle entity, ref WeaponSlot slot)
    {
        if (slot.WeaponInventoryItem.Data.Kind != ItemData.WeaponKind) return;

        ref var weapon = ref slot.WeaponInventoryItem.Data.Weapon;
        if (weapon.Config.Find(frame) is not { } config) return;
        if ((frame.Has<Health>(entity) && frame.Ref<Health>(entity).CurrentValue <= 0) || frame.IsAboard(entity))
        {
            BreakOff(frame, entity, ref weapon);
            LoseCharge(frame, ref weapon);
            return;
        }

        var mayFire = frame.Has<PlayerCharacter>(entity)
            ? HandlePlayer(frame, entity, config, ref weapon)
            : HandleMachine(frame, entity, config, ref weapon);
        if (mayFire)
        {
            Fire(frame, entity, config, ref weapon);
            return;
        }

        BreakOff(frame, entity, ref weapon);
        config.UpdateFireRateTimer(frame, ref weapon);
    }

    /// <summary>Ends a burst or a wind-up. Otherwise, it would go on by itself as soon as its holder can fire again.</summary>
    private static void BreakOff(Frame frame, EntityHandle entity, ref Weapon weapon)
    {
        if (weapon.DoneActions > 0 || weapon.AnticipationTimer > 0) WeaponConfig.EndUse(frame, entity, ref weapon);
    }

    /// <summary>Drops the gathered shots. Otherwise, they would leave by themselves once the trigger is let go.</summary>
    private static void LoseCharge(Frame frame, ref Weapon weapon)
    {
        if (weapon.Charge == 0) return;
        weapon.Charge = 0;
        frame.Events.WeaponChargeChanged(weapon, weapon.Owner, 0);
    }

    private static bool HandlePlayer(Frame frame, EntityHandle entity, WeaponConfig config, ref Weapon weapon)
    {
        ref var character = ref frame.Ref<PlayerCharacter>(entity);
        var isWindingUp = weapon.AnticipationTimer > 0;
        var isLoading = weapon.ReloadTimer > 0 || weapon.OverHeatTimer > 0;
        var secondsToWait = config.CanOverHeat ? SecondsToCoolDown : SecondsToReload;
        if (weapon.CurrentAmmo < config.ClipSize && !isLoading && character.PostAimingTimer > secondsToWait)
        {
            character.IsReloading = true;
            StartReloading(frame, entity, config, ref weapon);
        }

        if (weapon.OverHeatTimer > 0) CoolDown(frame, entity, config, ref weapon);
        else if (weapon.ReloadTimer > 0) Reload(frame, entity, config, ref weapon, ref character);
        else character.PostReloadingTimer += frame.DeltaTime;

        var isTrying = character.IsTryingToUseWeapon || IsTriggerPulled(frame, entity);
        if (config.FireRateAcceleration > 0)
        {
            var change = config.FireRateAcceleration * frame.DeltaTime;
            weapon.FireRateFactor = Fixed.Clamp01(weapon.FireRateFactor + (isTrying ? change : -change));
        }

        if (frame.IsShaken(entity) || frame.IsExecuting(entity))
        {
            LoseCharge(frame, ref weapon);
            return false;
        }

        // A full charge leaves at once. The clip may still have shots: it may have been reloaded since the charge began.
        var isChargeOver = !isTrying || weapon.CurrentAmmo <= 0 || weapon.Charge == config.ClipSize;
        if (config.UseChargedShot && weapon.Charge > 0 && isChargeOver)
        {
            if (!Act(frame, entity, config, ref weapon)) return false;
            weapon.Charge = 0;
        }

        if (!config.CanFire(weapon) || !frame.Has<Health>(entity)) return false;

        // A burst or a wind-up that has begun goes on without the trigger.
        var hasAimed = character.AimingTimer > SecondsToAim && character.PostReloadingTimer > SecondsAfterReload;
        return (isTrying && hasAimed) || isWindingUp || IsBurstRunning(config, weapon);
    }

    /// <summary>Runs the weapon of an enemy, a drone or a turret. They reload only when they have to, and their weapons neither cool down nor speed
    /// up.</summary>
    private static bool HandleMachine(Frame frame, EntityHandle entity, WeaponConfig config, ref Weapon weapon)
    {
        var isTrying = false;
        if (frame.Has<Enemy>(entity)) isTrying = frame.Ref<Enemy>(entity).IsTryingToUseWeapon;
        else if (frame.Has<Drone>(entity)) isTrying = frame.Ref<Drone>(entity).IsTryingToUseWeapon;
        else if (frame.Has<AutomaticTurret>(entity)) isTrying = frame.Ref<AutomaticTurret>(entity).IsTryingToUseWeapon;
        else return false;

        if (weapon.ReloadTimer > 0) GoOnReloading(frame, entity, config, ref weapon);
        return config.CanFire(weapon) && (isTrying || IsBurstRunning(config, weapon));
    }

    private static void CoolDown(Frame frame, EntityHandle entity, WeaponConfig config, ref Weapon weapon)
    {
        config.UpdateOverHeating(frame, ref weapon);
        frame.Events.WeaponOverheatingProgressed(weapon, entity);
        if (weapon.OverHeatTimer > 0) return;

        config.EndOverHeating(ref weapon);
        frame.Events.WeaponOverheatingEnded(weapon, entity);
        StartReloading(frame, entity, config, ref weapon);
    }

    private static void StartReloading(Frame frame, EntityHandle entity, WeaponConfig config, ref Weapon weapon)
    {
        config.StartReloading(frame, ref weapon);
        frame.Events.WeaponReloadingStarted(weapon, entity);
    }

    private static void GoOnReloading(Frame frame, EntityHandle entity, WeaponConfig config, ref Weapon weapon)
    {
        config.UpdateReloading(frame, ref weapon);
        frame.Events.WeaponReloadingProgressed(weapon, entity);
        if (weapon.ReloadTimer > 0) return;

        config.EndReloading(frame, ref weapon);
        frame.Events.WeaponReloadingEnded(weapon, entity);
    }

    private static void Reload(Frame frame, EntityHandle entity, WeaponConfig config, ref Weapon weapon, ref PlayerCharacter character)
    {
        character.PostReloadingTimer = Fixed.Min(character.PostReloadingTimer + frame.DeltaTime, 0); // below 0 while the gun is being drawn
        GoOnReloading(frame, entity, config, ref weapon);
        if (weapon.CurrentAmmo <= 0 || character.AimingTimer <= 0 || weapon.ReloadTimer <= 0) return;
        character.IsReloading = false;
        config.CancelReloading(frame, ref weapon);
        frame.Events.WeaponReloadingEnded(weapon, entity);
    }

    /// <summary>Runs one tick of a shot or burst: winding up, firing, or waiting between two shots.</summary>
    private static void Fire(Frame frame, EntityHandle entity, WeaponConfig config, ref Weapon weapon)
    {
        if (config.Anticipation > 0 && weapon.AnticipationTimer == 0 && weapon.ActionTimer == 0)
        {
            config.WeaponAnticipation(frame, entity, ref weapon);
            frame.Signals.OnWeaponAnticipation(weapon, entity);
            frame.Events.WeaponAnticipation(weapon, entity);
            if (frame.Has<Enemy>(entity)) frame.Ref<Enemy>(entity).IsUsingWeapon = true;
            if (frame.Has<PlayerCharacter>(entity)) frame.Ref<PlayerCharacter>(entity).IsUsingWeapon = true;
        }

        if (weapon.AnticipationTimer < config.Anticipation)
        {
            weapon.AnticipationTimer += frame.DeltaTime;
            return;
        }

        if (weapon.DoneActions < config.ActionsCountPerUse)
        {
            if (weapon.DoneActions > 0 && weapon.ActionTimer < config.DelayBetweenActions)
            {
                weapon.ActionTimer += frame.DeltaTime;
            }
            else
            {
                if (config.UseChargedShot) config.IncrementCharge(frame, ref weapon);
                else if (!Act(frame, entity, config, ref weapon)) return;
                weapon.ActionTimer = 0;
                weapon.DoneActions++;
            }
        }

        if (weapon.DoneActions >= config.ActionsCountPerUse)
        {
            WeaponConfig.EndUse(frame, entity, ref weapon);

            // A long rest doesn't save up shots: more than one tick of surplus waiting time is dropped.
            weapon.FireTimer -= config.UseInterval;
            if (weapon.FireTimer > frame.DeltaTime) weapon.FireTimer = 0;
        }

        if (config.ClipSize != -1 && weapon.CurrentAmmo <= 0) HandleEmptyClip(frame, entity, config, ref weapon);
    }

    private static void HandleEmptyClip(Frame frame, EntityHandle entity, WeaponConfig config, ref Weapon weapon)
    {
        if (frame.Has<PlayerCharacter>(entity)) frame.Ref<PlayerCharacter>(entity).IsReloading = true;
        if (config.CanOverHeat)
        {
            config.StartOverHeating(frame, ref weapon);
            frame.Events.WeaponOverheatingStarted(weapon, entity);
        }
        else
        {
            StartReloading(frame, entity, config, ref weapon);
        }
    }

    /// <summary>Fires one shot. False: the holder has lost the weapon by it, and there may be another item in the slot.</summary>
    private static bool Act(Frame frame, EntityHandle entity, WeaponConfig config, ref Weapon weapon)
    {
        config.WeaponAction(frame, entity, ref weapon);
        frame.Signals.OnWeaponAction(weapon, entity);
        frame.Events.WeaponAction(weapon, entity);
        return frame.Exists(entity) && weapon.Config.Id == config.Id;
    }

    private static bool IsBurstRunning(WeaponConfig config, in Weapon weapon) =>
        weapon.DoneActions >= 1 && weapon.DoneActions < config.ActionsCountPerUse;

    private static bool IsTriggerPulled(Frame frame, EntityHandle entity) =>
        frame.TryGetPlayer(entity, out var player) && frame.GetPlayerInput(player).FireButton.IsDown;
}
