namespace Draskel.Simulation;

/// <summary>Read by the client when the leader changes. No rule of the raid writes it.</summary>
[Component(Singleton = true)]
public partial struct Gameplay
{
    [NotInPrototype] public PlayerHandle Leader;
    [NotInPrototype] public Bool32 MapSet;
}

[AssetReference(typeof(GameplaySettings))] public partial struct AssetRefGameplaySettings;
