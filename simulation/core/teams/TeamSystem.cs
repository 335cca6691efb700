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
        var data = frame.GetPlayerData(link.Player);
        IReadOnlyList<string> mates = data?.Teammates ?? [];
        var (team, seat) = FindSeat(frame, link, mates);
        if (team < 0)
        {
            (team, seat) = (frame.Heap.List(frame.Global.Teams).Count, 0);
            var reserved = link.Player.IsNone ? 0 : mates.Count + 1;
            frame.Heap.List(frame.Global.Teams).Add(new Team { ID = (short)team, SeatsReserved = reserved });
        }

        ref var joined = ref frame.Heap.List(frame.Global.Teams)[team];
        joined.Members[seat] = link.UserID;
        joined.HasPeople |= data != null;
        joined.SeeksKeyCard |= data is { SeeksKeyCard: true };
        link.TeamID = (short)team;
    }

    /// A team of -1 where a new one has to be opened.
    private static (int Team, int Seat) FindSeat(Frame frame, in PlayerLink link, IReadOnlyList<string> mates)
    {
        var teams = frame.Heap.List(frame.Global.Teams);
        var seats = Math.Min(TeamMembers.Seats, frame.RuntimeConfig.TeamSize);

        // Who comes back after a death keeps his seat.
        for (var team = 0; team < teams.Count; team++)
        {
            for (var seat = 0; seat < seats; seat++)
            {
                if (teams[team].Members[seat] == link.UserID) return (team, seat);
            }
        }

        for (var team = 0; team < teams.Count; team++)
        {
            if (IsOpenTo(frame, teams[team], link, mates, seats) && FreeSeat(teams[team], seats) is var seat and >= 0) return (team, seat);
        }

        return TakeFromBot(frame, link, seats);
    }

    /// Bots don't wait for a mate whose line is slow. He gets his seat back when he comes: else he would be his friend's enemy.
    private static (int Team, int Seat) TakeFromBot(Frame frame, in PlayerLink link, int seats)
    {
        foreach (var bot in frame.Each<PlayerLink>())
        {
            var other = frame.Ref<PlayerLink>(bot);
            if (!other.Player.IsNone || other.Character != bot || bot == link.Character) continue;
            var members = frame.Heap.List(frame.Global.Teams)[other.TeamID].Members;
            for (var seat = 0; seat < seats; seat++)
            {
                if (members[seat] != other.UserID || !IsAwaited(frame, members[seats - 1 - seat], link.UserID)) continue;
                PlayerSpawnSystem.Remove(frame, bot);
                return (other.TeamID, seat);
            }
        }

        return (-1, 0);
    }

    /// Bots take any seat. A squad's members go where one of theirs is, others where no squad has reserved the seats.
    private static bool IsOpenTo(Frame frame, in Team team, in PlayerLink link, IReadOnlyList<string> mates, int seats)
    {
        if (link.Player.IsNone) return true;
        if (mates.Count == 0) return team.SeatsReserved < TeamMembers.Seats;
        for (var seat = 0; seat < seats; seat++)
        {
            if (team.Members[seat].ByteCount == 0 || !mates.Contains(team.Members[seat].ToString())) continue;
            if (team.SeatsReserved < TeamMembers.Seats || IsAwaited(frame, team.Members[seat], link.UserID)) return true;
        }

        return false;
    }

    /// Anybody can say that he belongs to a squad. Its members have to know of him.
    private static bool IsAwaited(Frame frame, in QString128 member, in QString128 mate)
    {
        for (var slot = 0; slot < frame.PlayerCount; slot++)
        {
            if (frame.GetPlayerData(PlayerHandle.OfSlot(slot)) is { } data && member == (data.UserID ?? ""))
                return data.Teammates.Contains(mate.ToString());
        }

        return false;
    }

    private static int FreeSeat(in Team team, int seats)
    {
        for (var seat = 0; seat < seats; seat++)
        {
            if (team.Members[seat].ByteCount == 0) return seat;
        }

        return -1;
    }
}
