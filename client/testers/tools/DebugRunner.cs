namespace Draskel.Client;

/// <summary>Opens a scene for trials in place of the game, or the game itself.</summary>
public sealed class DebugRunner : Component
{
    public required string DebugScene { get; init; }
    public string MenuScene { get; init; } = GameScenes.Main;
    public bool LoadDebugScene { get; init; } = true;

    protected override void OnStarted() => Scenes.LoadAsync(LoadDebugScene ? DebugScene : MenuScene, add: true);
}
