namespace Draskel.Generation;

/// What makes one raid different from the next.
[AssetFolder("modifiers"), ByName]
public abstract class GameModifier : Asset
{
    /// What players read before the raid.
    public string DisplayName { get; init; } = "";
    public string Description { get; init; } = "";

    /// What the modifier changes in the raid's rules.
    public virtual RaidModifier InRaid => default;
}

[AssetReference(typeof(GameModifier))] public partial struct AssetRefGameModifier;
