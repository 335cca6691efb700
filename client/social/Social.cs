namespace Draskel.Client.Subjects;

/// <summary>Friends, squad and matchmaking: their managers and screens.</summary>
public static class Social
{
    public static Node[] Managers() =>
    [
        new("Social") { new SocialManager() }, SquadLobbyPreview.Build(),
    ];

    public static UiRect[] Screens() => [MatchmakingScreen.Build(), SocialScreen.Build(), SquadScreen.Build(), MatchIntroScreen.Build()];
}
