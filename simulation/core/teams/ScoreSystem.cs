namespace Draskel.Simulation;

/// <summary>Counts the teams' scores, and gives rewards for them. A kill counts for the team that dealt the last hit.</summary>
public sealed class ScoreSystem : SignalSystem, ISignalOnKilled, ISignalOnGoldPickup
{
    public void OnKilled(Frame frame, EntityHandle character, EntityHandle killer)
    {
        if (frame.RuntimeConfig.ScoreMode == ScoreMode.Kill && frame.Has<Enemy>(character) && frame.TryGetTeam(killer, out var team))
            AddScore(frame, team, 1);
    }

    public void OnGoldPickup(Frame frame, EntityHandle picker, ushort amount)
    {
        if (frame.RuntimeConfig.ScoreMode == ScoreMode.Gold && frame.TryGetTeam(picker, out var team)) AddScore(frame, team, amount);
    }

    /// <summary>The scores at which the team gets rewards. Keycards are among them only if the team still needs one. A team of bots gets them if any team needs
    /// one, since that team could take the card from the bots.</summary>
    public static IReadOnlyList<ScoreStreakConfigStruct> MarksOf(Frame frame, int team)
    {
        var config = frame.RuntimeConfig;
        var teams = frame.Heap.List(frame.Global.Teams);
        var isSought = config.KillStreaksWithoutKeyCard.Count == 0 || teams[team].SeeksKeyCard;
        if (!teams[team].HasPeople)
        {
            foreach (ref readonly var other in teams) isSought |= other.SeeksKeyCard;
        }

        return isSought ? config.KillStreakConfigs : config.KillStreaksWithoutKeyCard;
    }

    /// <summary>How many rewards of this kind the team's score has earned.</summary>
    public static int CountRewards<T>(Frame frame, int team) where T : ScoreStreakConfig
    {
        var score = frame.Heap.List(frame.Global.Teams)[team].Score;
        var count = 0;
        foreach (var mark in MarksOf(frame, team)) count += mark.Score <= score && mark.Action.Find(frame) is T ? 1 : 0;
        return count;
    }

    /// <summary>Raises a team's score, and gives it the rewards that it has reached by that. <c>team</c>: its index in the list of teams.</summary>
    public static void AddScore(Frame frame, int team, int amount)
    {
        var before = frame.Heap.List(frame.Global.Teams)[team].Score;
        if (frame.IsVerified)
        {
            foreach (var streak in MarksOf(frame, team))
            {
                if (before >= streak.Score || before + amount < streak.Score) continue;
                var winner = frame.Heap.List(frame.Global.Teams)[team];
                using var random = frame.DrawApart(RandomStream.Reward, ((long)winner.Id << 32) + streak.Score);
                streak.Action.Find(frame)?.OnActionPlay(frame, winner, streak.Score);
            }
        }

        ref var scoring = ref frame.Heap.List(frame.Global.Teams)[team];
        scoring.Score += amount;
        frame.Events.OnTeamScoreUpdated(scoring.Id, scoring.Score);
    }
}
