using Draskel.Lockstep;

namespace Draskel.Engine;

/// <summary>Shows the map that the raid is on.</summary>
internal static class RaidMap
{
    private static Game? _shownFor;
    private static AssetGuid _shown;
    private static Scene? _scene;

    /// <summary>Builds the scene again for every session. Otherwise, its triggers would stay fired.</summary>
    public static void Follow()
    {
        if (Sessions.Game is not { } game || game.Verified.MapAsset is not { } map) return;
        if (game == _shownFor && map.Id == _shown) return;
        _shownFor = game;
        _shown = map.Id;

        // A map that was added while the session runs opens no scene: its sender may have given it the name of any scene of the program.
        if (game.Context.Assets.All.Contains(map)) return;
        try
        {
            Load(map.SceneName);
        }
        catch (Exception e)
        {
            Log.Exception(new($"Map \"{map.Name}\" can't show its scene \"{map.SceneName}\": {e.Message}", e));
        }
    }

    private static void Load(string name)
    {
        var last = _scene;
        SessionCallbacks.TellLoadBegun();
        _scene = Scenes.Open(name, isActive: true);
        SessionCallbacks.TellLoadDone();
        if (last.Alive())
        {
            SessionCallbacks.TellUnloadBegun();
            Scenes.Close(last);
            SessionCallbacks.TellUnloadDone();
        }
        Scenes.ActiveChanged.Raise();
    }
}
