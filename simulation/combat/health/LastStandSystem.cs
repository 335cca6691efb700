namespace Draskel.Simulation;

/// <summary>Rules for characters on the ground: they bleed to death unless a mate helps them up. Runs on verified frames only.</summary>
public sealed class LastStandSystem : EntitySystem<LastStand, Health, PlayerLink>, IAdded<LastStand>, IRemoved<LastStand>,
    ISignalOnKilled, ISignalOnGameStart
{
    /// <summary>The part of its greatest health with which a character gets up.</summary>
    private static readonly Fixed HealthAfterwards = Fixed.Ratio(2, 10);

    /// <summary>Each character has all its charges from its first moment, also one that joins a running raid or comes back after a death in a match.</summary>
    public void OnAdded(Frame frame, EntityHandle entity, ref LastStand stand) => stand.Refill();

    public void OnGameStart(Frame frame)
    {
        foreach (var entity in frame.Each<LastStand>()) frame.Ref<LastStand>(entity).Refill();
    }

    public void OnKilled(Frame frame, EntityHandle character, EntityHandle killer)
    {
        if (!frame.Has<LastStand>(character)) return;
        ref var stand = ref frame.Ref<LastStand>(character);
        if (!stand.IsActive) return;

        stand.IsActive = false;
        stand.IsGettingUp = false;
        if (!stand.AssistingEntity.IsNone) EndHelp(frame, character, ref stand);
    }

    /// <summary>A mate stops helping a character that has left the raid.</summary>
    public void OnRemoved(Frame frame, EntityHandle entity, ref LastStand stand)
    {
        if (!stand.AssistingEntity.IsNone) frame.Events.StoppedAssistingCharacterInLastStand(stand.AssistingEntity);
    }

    public override void Update(Frame frame, EntityHandle entity, ref LastStand stand, ref Health health, ref PlayerLink link)
    {
        if (!frame.IsVerified || !stand.IsActive || !frame.Has<PlayerCharacter>(entity)) return;
        if (stand.IsGettingUp) GetUp(frame, entity, ref stand);
        else if (!health.IsDead) Bleed(frame, entity, ref stand, ref health, link.TeamId);
    }

    private static void Bleed(Frame frame, EntityHandle entity, ref LastStand stand, ref Health health, int team)
    {
        if (stand.DeathCountDown <= 0 || !IsAnybodyAbleToHelp(frame, entity, team))
        {
            HealthSystem.Kill(frame, entity, frame.Ref<PlayerCharacter>(entity).LastDamageSource);
            if (!frame.Exists(entity)) return;
        }

        var helper = stand.AssistingEntity;
        if (frame.HasLeft(helper) || (frame.Has<PlayerCharacter>(helper) && IsBusy(frame, helper, entity)))
            EndHelp(frame, entity, ref stand);
        if (stand.AssistingEntity.IsNone) LoseProgress(frame, entity, ref stand);
        else TakeHelp(frame, entity, ref stand);

        stand.RecoveryTimer = Fixed.Clamp(stand.RecoveryTimer, 0, stand.RecoveryDuration);
        if (stand.RecoveryTimer >= stand.RecoveryDuration && !health.IsDead) Recover(frame, entity, ref stand, ref health);
    }

    private static void LoseProgress(Frame frame, EntityHandle entity, ref LastStand stand)
    {
        if (stand.IsRecovering)
        {
            frame.Events.StoppedRecoveringFromLastStand(entity);
            stand.IsRecovering = false;
        }

        stand.RecoveryTimer -= stand.RecoveryResetSpeed * frame.DeltaTime;
        stand.DeathCountDown -= frame.DeltaTime;
    }

    /// <summary>Counts how long the character has been helped. It doesn't bleed while a mate helps it.</summary>
    private static void TakeHelp(Frame frame, EntityHandle entity, ref LastStand stand)
    {
        if (!stand.IsRecovering)
        {
            frame.Events.StartedRecoveringFromLastStand(entity);
            stand.IsRecovering = true;
        }

        stand.RecoveryTimer += frame.DeltaTime;
        if (!frame.Has<PlayerCharacter>(stand.AssistingEntity)) return;
        ref var skills = ref frame.Ref<PlayerCharacter>(stand.AssistingEntity).UpgradeStatsData;
        stand.RecoveryTimer += (-frame.DeltaTime).Percent(skills.ReviveCooldownModifier);
    }

    private static void Recover(Frame frame, EntityHandle entity, ref LastStand stand, ref Health health)
    {
        // The result is at least 1, since a character without health can't stand.
        health.CurrentValue = Math.Max((health.GetMaxHealth(frame, entity) * HealthAfterwards).RoundToInt(), 1);
        frame.Events.RecoveredFromLastStand(entity);
        frame.Signals.OnRecoveredFromLastStand(entity);
        stand.CurrentCharges--;

        var helper = stand.AssistingEntity;
        if (frame.Has<PlayerCharacter>(helper) && frame.Has<Health>(helper))
        {
            var thanks = frame.Ref<PlayerCharacter>(helper).UpgradeStatsData.HpGainWhenReviveModifier;
            if (thanks != 0) frame.Signals.OnHeal(new HealingInfo { Value = thanks.ToInt(), Source = entity, Target = helper });
            frame.Events.RecoverAlly(helper);
        }

        if (!helper.IsNone) EndHelp(frame, entity, ref stand);
        stand.IsGettingUp = true;
        stand.GettingUpTimer = stand.GettingUpDuration;
    }

    private static void GetUp(Frame frame, EntityHandle entity, ref LastStand stand)
    {
        // A character that is being finished off stays on the ground.
        if (frame.IsBeingExecuted(entity)) return;

        if (stand.GettingUpTimer <= 0)
        {
            frame.Events.GotUpAfterLastStand(entity);
            frame.Signals.OnGotUpAfterLastStand(entity);
            stand.IsGettingUp = false;
            stand.IsActive = false;
            if (frame.Has<PhysicsCollider3D>(entity)) frame.Ref<PhysicsCollider3D>(entity).Enabled = true;

            // A mate may have begun to help again while the character got up. This help has to end here: `Update` does nothing for a character that stands.
            if (!stand.AssistingEntity.IsNone) EndHelp(frame, entity, ref stand);
        }

        stand.GettingUpTimer -= frame.DeltaTime;
    }

    internal static void EndHelp(Frame frame, EntityHandle downed, ref LastStand stand)
    {
        frame.Events.StoppedAssistingCharacterInLastStand(stand.AssistingEntity);
        stand.AssistingEntity = default;
        if (frame.Has<Interactable>(downed)) frame.Ref<Interactable>(downed).User = default;
    }

    private static bool IsAnybodyAbleToHelp(Frame frame, EntityHandle downed, int team)
    {
        foreach (var other in frame.Each<PlayerLink>())
        {
            if (other != downed && frame.Ref<PlayerLink>(other).TeamId == team && LastStand.CanHelp(frame, other)) return true;
        }

        return false;
    }

    /// <summary>Whether the helper can't go on helping: it aims, falls, moves or leaves, or is stunned or pushed away.</summary>
    private static bool IsBusy(Frame frame, EntityHandle helper, EntityHandle downed)
    {
        if (frame.Ref<PlayerCharacter>(helper).IsAiming || frame.IsShaken(helper) || !frame.CanGoOnUsing(helper, downed)) return true;
        if (frame.Has<CharacterController3D>(helper) && frame.Ref<CharacterController3D>(helper).Velocity != default) return true;
        return frame.Has<NavMeshSteeringAgent>(helper) && frame.Ref<NavMeshSteeringAgent>(helper).Velocity != default;
    }
}
