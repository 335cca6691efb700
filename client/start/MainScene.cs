namespace Draskel.Client;

// This `using` stands inside the namespace. Outside of it, names such as `Inventory` would mean the raid's components.
using Draskel.Client.Subjects;

/// <summary>The scene with all managers, screens and cameras. Maps come and go beside it. Each subject lists its own managers and screens. New ones are added there.</summary>
public static class MainScene
{
    [Scene(GameScenes.Main)]
    private static Node Build() => Build(
        new() { AvoidFTUE = Prefs.Get("avoid_ftue", Content.Asset<StartContent>("start").AvoidFTUE ? 1 : 0) == 1 },
        [.. Session.Managers(), .. Hud.Managers(), new("Beginning") { new FirstSession() }]);

    /// <summary><c>playing</c>: the managers of sessions and their HUD. Without them the menus work alone, for tests and samples.</summary>
    public static Node Build(GameManager game, params Node[] playing) => new()
    {
        Foundation.Managers(), Economy.Managers(), Inventory.Managers(), Headquarters.Managers(), Missions.Managers(),
        new Node("Game") { game, new SessionTransition() }, Raid.Managers(), Testers.Managers(), playing,
        UIManager.Build(
        [
            .. Social.Screens(), .. Headquarters.Screens(), .. Missions.Screens(), .. Economy.Screens(), .. Inventory.Screens(),
            .. Raid.Screens(), .. Foundation.Screens(),
        ]),

        // These managers come last: they connect the player, which begins the game, and all others have to exist by then.
        Social.Managers(),
    };
}
