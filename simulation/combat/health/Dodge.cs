namespace Draskel.Simulation;

public partial struct Dodge
{
    /// <summary>The chance to dodge a hit, in percent, with what the skills add.</summary>
    public readonly Fixed GetCurrentChances(Frame frame, EntityHandle entity) =>
        frame.Has<PlayerCharacter>(entity)
            ? InitialChances + frame.Ref<PlayerCharacter>(entity).UpgradeStatsData.DodgeChanceModifier.ToInt()
            : InitialChances;
}
