namespace Draskel.Client;

/// What a mode makes of its rooms. A room's first member has said for everybody how it is played, and a changed client would ask for
/// a thousand bots.
public static class RoomRules
{
    const string Private = "private_";

    /// The name of the room where all with one version meet who ask for it. They may have chosen different raids.
    public static string PrivateRoom(string version) => Private + version;

    public static bool IsPrivate(string? room) => room?.StartsWith(Private, StringComparison.Ordinal) == true;

    /// How many come, and whether they want opponents, is up to whoever comes first: machines that count differently step different raids.
    static bool Fit(RuntimeConfig room, PlayData mode)
    {
        var own = new RuntimeConfig();
        own.TryRead(room.ToByteArray());
        Complete(own, mode);
        return room.PlayerCount + room.MaxBots <= mode.GetMaxPlayers()
            && own.ToByteArray().AsSpan().SequenceEqual(room.ToByteArray());
    }

    /// For a room to which all have come for this mode: everybody knows its rules, and whoever is there first has no say in them.
    /// If his client has said others, he alone steps another raid. `crew`: none, if an older game has kept the player's place there.
    public static void Correct(RuntimeConfig room, PlayData mode, Crew? crew)
    {
        Complete(room, mode);
        var most = mode.GetMaxPlayers();
        if (crew != null) (room.PlayerCount, room.MaxBots, room.SoloMode) = (crew.People, crew.Bots, crew.IsAlone);
        else if (room.PlayerCount < 1 || room.PlayerCount + room.MaxBots > most) (room.PlayerCount, room.MaxBots) = (most, 0);
    }

    /// The raid that a room is for whose members may have chosen different ones: each of them may have to lead it.
    /// None: it is nobody's.
    public static PlayData? FindMode(RuntimeConfig room, GameManager game) =>
        game.PlayDataInfo.sharedPlayDatas.Prepend(game.PlayData).FirstOrDefault(mode => Fit(room, mode));

    /// All that isn't up to whoever comes first.
    public static void Complete(RuntimeConfig own, PlayData mode)
    {
        var usual = MultiplayerManager.Instance!;
        (own.Map, own.MapToLoad, own.IsLobby) = (usual.Map.Id, usual.Map, false);
        (own.GameplaySettings, own.SimulationConfig) = (usual.Config.GameplaySettings, usual.Config.SimulationConfig);
        (own.SecondsBeforeAutoGeneration, own.SecondsBeforeAutoStart) = (usual.Config.SecondsBeforeAutoGeneration, usual.Config.SecondsBeforeAutoStart);
        own.MinEnemySpawnDistance = usual.Config.MinEnemySpawnDistance;
        Describe(own, mode);
    }

    public static void Describe(RuntimeConfig config, PlayData mode)
    {
        (config.Mode, config.MinDraskelDistance) = (mode.Id, mode.extractDistanceThreshold);
        (config.TeamSize, config.Difficulty) = (mode.teamSize, mode.difficulty);
        (config.GameModeCode, config.ScoreModeCode) = (mode.gameMode, mode.scoreMode);
        config.KillStreakConfigs = [.. mode.RuntimeScoreStreakActions(isNextWorldLocked: true)];
        config.KillStreaksWithoutKeyCard = [.. mode.RuntimeScoreStreakActions(isNextWorldLocked: false)];
        config.ScoreGoal = config.KillStreakConfigs is [.., var last] ? last.Score : mode.GetLimitScore();
        config.Arrivals = mode.ArrivalsIn(GameAssets.All);
    }
}

/// How many a raid waits for, and who takes the other places.
public sealed record Crew(int People, int Bots, bool IsAlone)
{
    public static Crew Of(RuntimeConfig room) => new(room.PlayerCount, room.MaxBots, room.SoloMode);
}
