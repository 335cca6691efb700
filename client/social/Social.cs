namespace Draskel.Client.Subjects;

/// Friends, squad and matchmaking: their managers and screens.
public static class Social
{
    public static Node[] Managers() =>
    [
        new("Social") { new SocialManager() }, SquadLobbyPreview.Build(),
    ];

    public static UiRect[] Screens() => [MatchmakingScreen.Build(), SocialScreen.Build(), SquadScreen.Build(), MatchIntroScreen.Build()];
}
