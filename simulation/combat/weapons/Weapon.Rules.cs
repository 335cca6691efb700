namespace Draskel.Simulation;

public partial struct Weapon
{
    /// <summary>How many seconds a reload takes, less what the holder's skills and gear save.</summary>
    public readonly Fixed GetReloadDuration(Frame frame)
    {
        var duration = Config.Find(frame)?.ReloadDuration ?? 0;
        if (frame.Has<PlayerCharacter>(Owner))
            duration += duration.Percent(frame.Ref<PlayerCharacter>(Owner).UpgradeStatsData.ReloadSpeedModifier);

        var (first, second) = CustomCharacterController3D.Passives(frame, Owner);
        duration -= duration.Percent(first?.BonusReloadSpeedPercentage ?? 0);
        return duration - duration.Percent(second?.BonusReloadSpeedPercentage ?? 0);
    }
}
