namespace Draskel.Client;

// In here, or the names would mean things of the raid.
using Draskel.Client.Subjects;

/// All managers, screens and cameras. Maps come and go beside it.
/// Each subject lists its own: whoever adds a manager or a screen writes it there.
public static class MainScene
{
    [Scene(GameScenes.Main)]
    static Node Build() => Build(
        new() { AvoidFTUE = Prefs.Get("avoid_ftue", Content.Asset<StartContent>("start").AvoidFTUE ? 1 : 0) == 1 },
        [.. Session.Managers(), .. Hud.Managers(), new("Beginning") { new FirstSession() }]);

    /// Without sessions and their HUD the menus work alone, for tests and samples.
    public static Node Build(GameManager game, params Node[] playing) => new()
    {
        Foundation.Managers(), Economy.Managers(), Inventory.Managers(), Headquarters.Managers(), Missions.Managers(),
        new Node("Game") { game, new SessionCover() }, Raid.Managers(), Testers.Managers(), playing,
        UIManager.Build(
        [
            .. Social.Screens(), .. Headquarters.Screens(), .. Missions.Screens(), .. Economy.Screens(), .. Inventory.Screens(),
            .. Raid.Screens(), .. Foundation.Screens(),
        ]),

        // Whoever is connected last begins the game: everybody has to be there.
        Social.Managers(),
    };
}
