namespace Draskel.Client.Subjects;

/// Who the player is to others, and with whom he plays.
public static class Social
{
    public static Node[] Managers() =>
    [
        new("Social") { new SocialManager() }, SquadLobbyPreview.Build(),
    ];

    public static UiRect[] Screens() => [MatchmakingScreen.Build(), SocialScreen.Build(), SquadScreen.Build(), MatchIntroScreen.Build()];
}
