namespace Draskel.Generation;

/// <summary>What makes one raid different from the next.</summary>
[AssetFolder("modifiers"), ByName]
public abstract class GameModifier : Asset
{
    /// <summary>What players read before the raid.</summary>
    public string DisplayName { get; init; } = "";
    public string Description { get; init; } = "";

    /// <summary>What the modifier changes in the raid's rules.</summary>
    public virtual RaidModifier InRaid => default;
}

[AssetReference(typeof(GameModifier))] public partial struct AssetRefGameModifier;
