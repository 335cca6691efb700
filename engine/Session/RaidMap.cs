using Draskel.Lockstep;

namespace Draskel.Engine;

/// <summary>Shows the map that the raid is on.</summary>
static class RaidMap
{
    static Game? shownFor;
    static AssetGuid shown;
    static Scene? scene;

    /// <summary>Builds the scene again for every session. Otherwise, its triggers would stay fired.</summary>
    public static void Follow()
    {
        if (Sessions.Game is not { } game || game.Verified.MapAsset is not { } map) return;
        if (game == shownFor && map.Id == shown) return;
        shownFor = game;
        shown = map.Id;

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

    static void Load(string name)
    {
        var last = scene;
        SessionCallbacks.TellLoadBegun();
        scene = Scenes.Open(name, isActive: true);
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
