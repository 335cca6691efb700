namespace Draskel.Generation;

/// <summary>A change of the usual rules, such as faster players. One modifier is drawn for each raid.</summary>
[AssetFolder("modifiers"), ByName]
public abstract class GameModifier : Asset
{
    /// <summary>The modifier's name for players.</summary>
    public string DisplayName { get; init; } = "";
    public string Description { get; init; } = "";

    /// <summary>What the modifier changes in the raid's rules.</summary>
    public virtual RaidModifier InRaid => default;
}

[AssetReference(typeof(GameModifier))] public partial struct AssetRefGameModifier;
