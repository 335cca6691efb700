namespace Draskel.Simulation;

public sealed partial class HealthSystem : ISignalOnRecoveredFromRevive
{
    public void OnRecoveredFromRevive(Frame frame, EntityHandle character)
    {
        if (frame.Has<PhysicsCollider3D>(character)) frame.Ref<PhysicsCollider3D>(character).Enabled = true;
    }

    private static void TakeReviveCommands(Frame frame)
    {
        foreach (var player in frame.Each<PlayerLink, Health>())
        {
            if (frame.GetPlayerCommand<CommandRevive>(frame.Ref<PlayerLink>(player).Player) is not { } command) continue;

            // Practice targets can be revived in every session. Testers who play alone can revive every character.
            if (frame.IsForOne || IsPracticeTarget(frame, command.EntityRef)) StartReviving(frame, command.EntityRef);
        }
    }

    internal static void StartReviving(Frame frame, EntityHandle entity)
    {
        frame.Events.ReviveStarted(entity);
        frame.Signals.OnReviveStarted(entity);
        if (!frame.Has<Health>(entity)) return;

        ref var health = ref frame.Ref<Health>(entity);
        health.IsReviving = true;
        health.ReviveTimer = health.ReviveDuration;
    }

    /// <summary>A practice target can be aimed at, but neither thinks nor aims itself.</summary>
    private static bool IsPracticeTarget(Frame frame, EntityHandle entity) =>
        frame.Has<Target>(entity) && !frame.Has<PlayerCharacter>(entity)
        && !frame.Has<HFSMAgent>(entity) && !frame.Has<TargetProvider>(entity);

    /// <summary>Counts the seconds of a revival. The character first stands up, and can be hit again a little later.</summary>
    private static void Revive(Frame frame, EntityHandle entity, ref Health health)
    {
        if (health.IsReviving)
        {
            if (health.ReviveTimer <= 0)
            {
                health.CurrentValue = health.GetMaxHealth(frame, entity);
                frame.Events.Revived(entity);
                frame.Signals.OnRevived(entity);
                health.IsDead = false;
                health.IsReviving = false;
                health.IsRecoveringFromRevive = true;
                health.ReviveRecoveryTimer = health.ReviveRecoveryDuration;
                PushOthersAway(frame, entity, health.OnReviveKnockBackForce);
            }

            health.ReviveTimer -= frame.DeltaTime;
        }

        if (!health.IsRecoveringFromRevive) return;
        if (health.ReviveRecoveryTimer <= 0)
        {
            frame.Events.RecoveredFromRevive(entity);
            frame.Signals.OnRecoveredFromRevive(entity);
            health.IsRecoveringFromRevive = false;
        }

        health.ReviveRecoveryTimer -= frame.DeltaTime;
    }
}
