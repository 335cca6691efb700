namespace Draskel.Simulation;

/// <summary>Says whether the session already has a map of its own. The client reads this when the leader changes, before it sends a generated map (see
/// <c>GeneratedMapSender</c>). No rule of the raid writes it.</summary>
[Component(Singleton = true)]
public partial struct Gameplay
{
    [NotInPrototype] public PlayerHandle Leader;
    [NotInPrototype] public Bool32 MapSet;
}

[AssetReference(typeof(GameplaySettings))] public partial struct AssetRefGameplaySettings;
