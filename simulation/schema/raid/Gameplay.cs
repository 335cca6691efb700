namespace Draskel.Simulation;

/// <summary><c>MapSet</c> says whether the session already has a map of its own. The client reads it when the leader changes, before it sends a generated map
/// (see <c>GeneratedMapSender</c>). Nothing sets it, so it is always false.</summary>
[Component(Singleton = true)]
public partial struct Gameplay
{
    [NotInPrototype] public PlayerHandle Leader;
    [NotInPrototype] public Bool32 MapSet;
}

[AssetReference(typeof(GameplaySettings))] public partial struct AssetRefGameplaySettings;
