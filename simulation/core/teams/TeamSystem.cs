namespace Draskel.Simulation;

/// Gives everybody a team and keeps squads together.
public sealed class TeamSystem : SignalSystem, ISignalOnPlayerSpawned
{
    public override void OnInit(Frame frame) => frame.Global.Teams = frame.Heap.Allocate<Team>();

    public void OnPlayerSpawned(Frame frame, EntityHandle player) => AssignTeam(frame, player);

    public static void AssignTeam(Frame frame, EntityHandle character)
    {
        if (!frame.Has<PlayerLink>(character)) return;
        ref var link = ref frame.Ref<PlayerLink>(character);

        var mates = link.Player.IsNone ? [] : frame.GetPlayerData(link.Player)?.Teammates ?? [];
        var (team, seat) = FindSeat(frame, link, mates);
        if (team < 0)
        {
            team = frame.Heap.List(frame.Global.Teams).Count;
            frame.Heap.List(frame.Global.Teams).Add(new Team { ID = (short)team, SeatsReserved = link.Player.IsNone ? 0 : mates.Count + 1 });
            seat = 0;
        }

        link.TeamID = (short)team;
        frame.Heap.List(frame.Global.Teams)[team].Members[seat] = link.UserID;
    }

    /// -1 where a new team has to be opened.
    private static (int Team, int Seat) FindSeat(Frame frame, PlayerLink link, List<string> mates)
    {
        // Who comes back after a death keeps his seat.
        var own = FindMember(frame, member => member == link.UserID);
        if (own.Team >= 0) return own;

        if (link.Player.IsNone) return FindFree(frame, static _ => true);
        if (mates.Count == 0) return FindFree(frame, static team => team.SeatsReserved < 2);

        return FindFree(frame, team => Seats(frame, team).Any(member => member.ByteCount > 0 && mates.Contains(member.ToString())));
    }
}
