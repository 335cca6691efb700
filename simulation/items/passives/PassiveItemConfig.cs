namespace Draskel.Simulation;

[AssetFolder("passives")]
public class PassiveItemConfig : ItemConfig
{
    /// Taken off the time that the wearer's weapon needs to reload.
    public Fixed BonusReloadSpeedPercentage { get; init; }

    public Fixed BonusMoveSpeedPercentage { get; init; }

    /// Of the speed that sprinting adds.
    public Fixed BonusSprintSpeedPercentage { get; init; }

    /// Readies an item of this kind that is being put on.
    public virtual void Init(Frame frame, EntityHandle owner, ref PassiveItem passiveItem) { }

    /// The item would bring its dead owner back now.
    public virtual bool CanRevive(Frame frame, EntityHandle owner, in PassiveItem item) => false;
}
