namespace Draskel.Simulation;

public partial struct Dodge
{
    /// <summary>Percent, with what the skills add.</summary>
    public readonly Fixed GetCurrentChances(Frame frame, EntityHandle entity) =>
        frame.Has<PlayerCharacter>(entity)
            ? InitialChances + frame.Ref<PlayerCharacter>(entity).UpgradeStats_data.DodgeChanceModifier.ToInt()
            : InitialChances;
}
