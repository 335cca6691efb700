namespace Draskel.Simulation;

public partial struct Sprint
{
    /// <summary>What sprinting adds to the speed.</summary>
    public readonly Fixed GetBonusSpeed(Frame frame, EntityHandle entity)
    {
        var bonus = BonusSpeed;
        if (frame.TryGet(entity, out PlayerCharacter character)) bonus = bonus.RaisedBy(character.UpgradeStatsData.SpeedModifier);
        var (first, second) = CustomCharacterController3D.Passives(frame, entity);
        return bonus.RaisedBy(first?.BonusSprintSpeedPercentage ?? 0).RaisedBy(second?.BonusSprintSpeedPercentage ?? 0);
    }

    /// <summary>Ends the sprint, after a hit or because the character no longer runs.</summary>
    internal static void End(Frame frame, EntityHandle entity)
    {
        frame.Ref<Sprint>(entity).IsActive = false;
        frame.Ref<CustomCharacterController3D>(entity).IsSprinting = false;
        frame.Events.SprintEnded(entity);
        frame.Signals.OnSprintEnded(entity);
    }
}
