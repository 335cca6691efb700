namespace Draskel.Simulation;

/// <summary>Brings the dead back and ends the match when a team has killed often enough.</summary>
public sealed class DeathmatchSystem : SignalSystem, ISignalOnGameStart, ISignalOnKilled
{
    public const int KillsToWin = 15;

    public override void OnInit(Frame frame) => frame.Global.ListDeathmatchScores = frame.Heap.Allocate<DeathmatchScore>();

    public void OnGameStart(Frame frame)
    {
        var scores = frame.Heap.List(frame.Global.ListDeathmatchScores);
        foreach (ref var team in frame.Heap.List(frame.Global.Teams)) scores.Add(new DeathmatchScore { TeamId = team.Id });
    }

    public void OnKilled(Frame frame, EntityHandle character, EntityHandle killer)
    {
        if (frame.RuntimeConfig.GameMode != GameMode.Deathmatch) return;

        // Pots, barrels and walls "die", too, when they are shot to pieces.
        var isFighter = frame.Has<PlayerCharacter>(character) || frame.Has<Enemy>(character);
        if (frame.Has<PlayerLink>(character) && frame.Has<PlayerCharacter>(character))
        {
            frame.Signals.OnPlayerSpawnRequest(ref frame.Ref<PlayerLink>(character));
            frame.Destroy(character);
        }

        // Kills don't count once the match is over. Characters fight on, for show, and a player who comes back later has to see the same result as all others.
        if (!isFighter || !frame.Global.Playing || !frame.Has<PlayerLink>(killer)) return;
        ref var link = ref frame.Ref<PlayerLink>(killer);
        CountFor(frame, link.TeamId);
        link.Kills++;
    }

    private static void CountFor(Frame frame, int team)
    {
        foreach (ref var score in frame.Heap.List(frame.Global.ListDeathmatchScores))
        {
            if (score.TeamId != team) continue;
            if (++score.Score == KillsToWin)
            {
                frame.Global.Playing = false;
                frame.Signals.OnDeathmatchFinished();
                frame.Events.OnDeathmatchFinished();
            }

            return;
        }
    }
}
