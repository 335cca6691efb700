namespace Draskel.Simulation;

// How weapons reload, cool down and get ready. `WeaponConfig` describes a kind of weapon, and `Weapon` is the state of a single one.
public partial class WeaponConfig
{
    private const int EndlessAmmo = int.MaxValue;

    /// <summary>Prepares a weapon that is being put on. A new weapon has a full clip. A used one goes on as it was left: with its last shots, or in the middle
    /// of its reload.</summary>
    public virtual void Init(Frame frame, EntityHandle owner, ref Weapon weapon)
    {
        if (weapon.Owner.IsNone)
        {
            weapon.FireTimer = Fixed.Max(UseInterval, DelayBetweenActions);
            weapon.CurrentAmmo = ClipSize == -1 ? EndlessAmmo : ClipSize;
        }
        else if (weapon.DoneActions > 0)
        {
            weapon.FireTimer = 0; // the pause after a burst is still due if the burst was interrupted
        }

        weapon.Owner = owner;
        weapon.Charge = 0;
        weapon.FireRateFactor = 0;
        EndUse(frame, owner, ref weapon);
    }

    /// <summary>Ends a shot or a burst, whether it is complete or was interrupted.</summary>
    public static void EndUse(Frame frame, EntityHandle holder, ref Weapon weapon)
    {
        weapon.AnticipationTimer = 0;
        weapon.ActionTimer = 0;
        weapon.DoneActions = 0;
        if (frame.Has<Enemy>(holder)) frame.Ref<Enemy>(holder).IsUsingWeapon = false;
        if (frame.Has<PlayerCharacter>(holder)) frame.Ref<PlayerCharacter>(holder).IsUsingWeapon = false;
    }

    public virtual void WeaponAnticipation(Frame frame, EntityHandle owner, ref Weapon weapon) { }

    /// <summary>Fires one shot.</summary>
    public virtual void WeaponAction(Frame frame, EntityHandle owner, ref Weapon weapon) { }

    /// <summary>Whether the next shot or burst may begin.</summary>
    public virtual bool CanFire(in Weapon weapon)
    {
        if (weapon.FireTimer < UseInterval) return false;
        var isLoading = weapon.ReloadTimer > 0 || weapon.OverHeatTimer > 0;
        return !isLoading || weapon.CurrentAmmo > 0;
    }

    public virtual void UpdateFireRateTimer(Frame frame, ref Weapon weapon) =>
        weapon.FireTimer += FireRateAcceleration > 0 ? frame.DeltaTime * weapon.FireRateFactor : frame.DeltaTime;

    public virtual void IncrementCharge(Frame frame, ref Weapon weapon)
    {
        weapon.Charge++;
        if (ClipSize != -1) weapon.CurrentAmmo--;
        frame.Events.WeaponChargeChanged(weapon, weapon.Owner, PartOfClip(weapon.Charge));
    }

    public virtual void StartReloading(Frame frame, ref Weapon weapon)
    {
        weapon.ReloadTimer = weapon.GetReloadDuration(frame);
        if (CanOverHeat) weapon.ReloadTimer *= 1 - Fixed.Clamp01(PartOfClip(weapon.CurrentAmmo));
        if (weapon.CurrentAmmo == 0 && !OnReloadingStartedSubEntityPrototype.Id.IsNone) SpawnOnReload(frame, weapon.Owner);
    }

    public virtual void UpdateReloading(Frame frame, ref Weapon weapon) => weapon.ReloadTimer -= frame.DeltaTime;

    public virtual void EndReloading(Frame frame, ref Weapon weapon)
    {
        if (ResetFireTimerOnReloaded) weapon.FireTimer = 0;
        weapon.ReloadTimer = 0;
        weapon.CurrentAmmo = ClipSize;
        if (frame.Has<PlayerCharacter>(weapon.Owner)) frame.Ref<PlayerCharacter>(weapon.Owner).IsReloading = false;
    }

    /// <summary>Interrupts a reload. A weapon that cools down keeps the shots that it has regained by now. All others keep only the shots that they had before.
    /// <para>Only whole shots count. Otherwise, a player would gain a part of a shot with each interruption.</para></summary>
    public virtual void CancelReloading(Frame frame, ref Weapon weapon)
    {
        var duration = weapon.GetReloadDuration(frame);
        if (CanOverHeat && duration > 0) weapon.CurrentAmmo = ClipSize - Fixed.Ceil(ClipSize * (weapon.ReloadTimer / duration)).ToInt();
        weapon.ReloadTimer = 0;
    }

    public void StartOverHeating(Frame frame, ref Weapon weapon)
    {
        weapon.OverHeatTimer = OverHeatDuration;
        if (!OnOverheatingStartedSubEntityPrototype.Id.IsNone) SpawnOnOverheat(frame, weapon.Owner);
    }

    public void UpdateOverHeating(Frame frame, ref Weapon weapon) => weapon.OverHeatTimer -= frame.DeltaTime;

    public void EndOverHeating(ref Weapon weapon) => weapon.OverHeatTimer = 0;

    protected Fixed PartOfClip(int shots) => ClipSize == 0 ? 0 : (Fixed)shots / ClipSize;
}
