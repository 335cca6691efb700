namespace Draskel.Simulation;

public partial struct Dash
{
    private static readonly Fixed ShortestCooldown = Fixed.Ratio(1, 100);

    public void Init(Frame frame, EntityHandle entity)
    {
        TimeCooldownDash = 0;
        TimeDash = 0;
        IsDashing = false;
        CurrentCharges = GetCurrentMaxCharges(frame, entity);
    }

    /// <summary>How many dashes the character can have ready. Worn armour may add some.</summary>
    public readonly int GetCurrentMaxCharges(Frame frame, EntityHandle entity) =>
        frame.TryGet(entity, out ArmorSlot slot) && slot.ArmorInventoryItem.Config.Find(frame) is ArmorConfig armor
            ? MaxCharges + armor.BonusDashCharges
            : MaxCharges;

    /// <summary>Adapts the charges to the armour that is worn now. Charges beyond the new limit are lost at once, and missing ones come with time.</summary>
    public void FollowArmor(Frame frame, EntityHandle entity)
    {
        if (TimeCooldownDash > 0 && CurrentCharges <= MaxCharges) return;
        var most = GetCurrentMaxCharges(frame, entity);
        if (CurrentCharges > most) CurrentCharges = most;
        else if (CurrentCharges < most && TimeCooldownDash <= 0) TimeCooldownDash = GetCurrentCooldownDash(frame, entity);
    }

    /// <summary>How many seconds it takes until one charge is back, with the character's skills.</summary>
    public readonly Fixed GetCurrentCooldownDash(Frame frame, EntityHandle entity)
    {
        if (!frame.TryGet(entity, out PlayerCharacter character) || character.UpgradeStatsData.DashCooldownModifier == 0)
            return CooldownDash;
        var cooldown = CooldownDash.RaisedBy(character.UpgradeStatsData.DashCooldownModifier);
        return cooldown < 0 ? ShortestCooldown : cooldown;
    }

    /// <summary>Adds a charge. Only to be called while one is missing.</summary>
    public void RecoverDashCharge(Frame frame, EntityHandle entity)
    {
        CurrentCharges++;
        TimeCooldownDash = CurrentCharges < GetCurrentMaxCharges(frame, entity) ? GetCurrentCooldownDash(frame, entity) : 0;
        frame.Events.DashChargeRecovered(entity);
    }

    public void UpdateDashCooldown(Frame frame, EntityHandle entity)
    {
        var before = TimeCooldownDash;
        TimeCooldownDash = Fixed.Clamp(before - frame.DeltaTime, 0, before);
        if (TimeCooldownDash == before) return;

        var whole = GetCurrentCooldownDash(frame, entity);
        frame.Events.DashCooldownUpdate(entity, whole == 0 ? 0 : TimeCooldownDash / whole);
        if (TimeCooldownDash <= 0 && CurrentCharges < GetCurrentMaxCharges(frame, entity)) RecoverDashCharge(frame, entity);
    }

    /// <summary>Starts a dash if the character can dash. <c>direction</c>: if zero, it dashes to where it looks.</summary>
    public void TryStartDash(Frame frame, EntityHandle entity, FixedVector3 direction)
    {
        if (frame.TryGet(entity, out PlayerCharacter character)
            && (character.Extracted || !character.UpgradeStatsData.DashAvailable)) return;

        // A character on the ground or getting up can't dash: it would only crawl, and lose the charge.
        var isOnHisFeet = !frame.IsDown(entity)
            && !(frame.TryGet(entity, out Health health) && (health.IsDead || health.CurrentValue <= 0));
        if (CurrentCharges == 0 || IsDashing || !isOnHisFeet)
        {
            frame.Events.DashAttempted(entity);
            return;
        }

        if (direction == default)
        {
            if (!frame.TryGet(entity, out Transform3D transform)) return;
            direction = transform.Rotation * FixedVector3.Forward;
        }

        TimeDash = DurationDash;
        DirectionDash = direction;
        if (CurrentCharges == GetCurrentMaxCharges(frame, entity)) TimeCooldownDash = GetCurrentCooldownDash(frame, entity);
        if (frame.Has<CustomCharacterController3D>(entity)) frame.Ref<CustomCharacterController3D>(entity).IsDashing = true;
        if (frame.Has<NavMeshSteeringAgent>(entity)) frame.Ref<NavMeshSteeringAgent>(entity).MaxSpeed = SpeedDash;

        IsDashing = true;
        CurrentCharges--;
        frame.Events.DashStarted(entity);
        frame.Signals.OnDashStarted(entity);
    }

    /// <summary>One tick of a dash: players' characters push ahead, bots run to a point ahead of them.</summary>
    public void DashAction(Frame frame, EntityHandle entity)
    {
        if (frame.Has<CustomCharacterController3D>(entity) && frame.Has<CharacterController3D>(entity))
        {
            frame.Ref<CustomCharacterController3D>(entity).Move(frame, entity, DirectionDash.Normalized);
        }
        else
        {
            frame.SendTo(entity, frame.Ref<Transform3D>(entity).Position + (DirectionDash.Normalized * SpeedDash));
        }

        TimeDash -= frame.DeltaTime;
        if (TimeDash <= 0) EndDash(frame, entity);
    }

    public void EndDash(Frame frame, EntityHandle entity)
    {
        if (frame.Has<CustomCharacterController3D>(entity)) frame.Ref<CustomCharacterController3D>(entity).IsDashing = false;
        frame.Halt(entity);
        frame.ResetSpeed(entity);
        TimeDash = 0;
        frame.Events.DashEnded(entity);
        IsDashing = false;
    }
}
