namespace Draskel.Client;

/// The one at this machine.
sealed class PlayersGame : IPlayersGame
{
    public bool IsAtHome => GameManager.Instance is { currentState: GameManager.State.Lobby };
    public PlayDataInfo Raids => GameManager.Instance!.PlayDataInfo;
    public string Region => MultiplayerManager.Region;
    public string? TempRegion { get => MultiplayerManager.TempRegion; set => MultiplayerManager.TempRegion = value; }

    public void StartRaid(string room, string region, int players, MultiplayerManager.SessionMode mode) =>
        MultiplayerManager.Instance!.ConnectToSessionGame(room, region, players, mode);
}
