namespace Draskel.Simulation;

/// <summary>Gives every character a team and keeps squads together.</summary>
public sealed partial class TeamSystem : SignalSystem, ISignalOnPlayerSpawned, ISignalOnClaimed, IRemoved<PlayerLink>
{
    public override void OnInit(Frame frame) => frame.Global.Teams = frame.Heap.Allocate<Team>();

    public void OnPlayerSpawned(Frame frame, EntityHandle player) => AssignTeam(frame, player);

    /// <summary>A wall that a character has set up belongs to the character's team.</summary>
    public void OnClaimed(Frame frame, EntityHandle thing, EntityHandle owner)
    {
        if (frame.Has<PlayerLink>(thing) && frame.TryGet(owner, out PlayerLink link)) frame.Ref<PlayerLink>(thing).TeamId = link.TeamId;
    }

    public void OnRemoved(Frame frame, EntityHandle character, ref PlayerLink link)
    {
        if (!frame.Has<PlayerCharacter>(character)) return; // a wall that a character had set up
        foreach (ref var team in frame.Heap.List(frame.Global.Teams))
        {
            if (team.Id != link.TeamId) continue;
            team.GoneBefore = team.Gone;
            team.Gone = character;
        }
    }

    public static void AssignTeam(Frame frame, EntityHandle character)
    {
        if (!frame.Has<PlayerLink>(character)) return;

        ref var link = ref frame.Ref<PlayerLink>(character);
        var data = frame.GetPlayerData(link.Player);
        var (team, seat) = FindSeat(frame, link, data);
        if (team < 0)
        {
            team = frame.Heap.List(frame.Global.Teams).Count;
            seat = 0;
            var reserved = data == null ? 0 : data.Teammates.Count + 1;
            frame.Heap.List(frame.Global.Teams).Add(new Team { Id = (short)team, SeatsReserved = reserved });
        }

        ref var joined = ref frame.Heap.List(frame.Global.Teams)[team];
        joined.Members[seat] = link.UserId;
        joined.HasPeople |= data != null;
        joined.SeeksKeyCard |= data is { SeeksKeyCard: true };
        link.TeamId = (short)team;

        // The first member leads, so a player goes before a bot: a bot that leads would call the helicopter and fly off without him.
        if (!IsPlayer(frame, joined.Members[0]) && IsPlayer(frame, joined.Members[1]))
            (joined.Members[0], joined.Members[1]) = (joined.Members[1], joined.Members[0]);
    }

    /// <summary>Finds a seat for a character. <c>Team</c> is -1 if a new team has to be opened.</summary>
    private static (int Team, int Seat) FindSeat(Frame frame, in PlayerLink link, RuntimePlayer? data)
    {
        var teams = frame.Heap.List(frame.Global.Teams);
        var seats = Math.Min(TeamMembers.Seats, frame.RuntimeConfig.TeamSize);

        // A player who comes back after a death keeps his seat.
        for (var team = 0; team < teams.Count; team++)
        {
            if (SeatOf(teams[team], link.UserId, seats) is var seat and >= 0) return (team, seat);
        }

        for (var team = 0; team < teams.Count; team++)
        {
            if (!IsOpenTo(frame, teams[team], link, data, seats)) continue;
            if (SeatOf(teams[team], default, seats) is var seat and >= 0) return (team, seat);
        }

        return data == null ? (-1, 0) : TakeFromBot(frame, link, data, seats);
    }

    /// <summary>Whether the character may join the team. Bots may join any. Members of a squad join their mates, and all other players a team whose seats no
    /// squad has reserved.</summary>
    private static bool IsOpenTo(Frame frame, in Team team, in PlayerLink link, RuntimePlayer? data, int seats)
    {
        var isReserved = team.SeatsReserved >= TeamMembers.Seats;
        if (data == null || (!isReserved && data.Teammates.Count == 0)) return true;
        for (var seat = 0; seat < seats; seat++)
        {
            if (IsMate(frame, team.Members[seat], link, data, isReserved)) return true;
        }

        return false;
    }

    /// <summary>Whether <c>member</c> is in the player's squad. <c>data.Teammates</c> was checked by the server. If it is 0, there is only the clients' word for
    /// who belongs to a squad, so for a reserved seat the member's client has to name the player, too.</summary>
    private static bool IsMate(Frame frame, in QString128 member, in PlayerLink link, RuntimePlayer data, bool isReserved)
    {
        if (member.ByteCount == 0) return false;
        var other = DataOf(frame, member);
        if (data.Squad != 0) return other?.Squad == data.Squad;
        return data.Teammates.Contains(member.ToString()) && (!isReserved || other?.Teammates.Contains(link.UserId.ToString()) == true);
    }

    private static RuntimePlayer? DataOf(Frame frame, in QString128 member)
    {
        for (var slot = 0; slot < frame.PlayerCount; slot++)
        {
            var data = frame.GetPlayerData(PlayerHandle.OfSlot(slot));
            if (data is { UserId.Length: <= QString128.Capacity } && member == data.UserId) return data;
        }

        return null;
    }

    /// <summary>The member's seat, or -1. An empty <c>member</c> finds a free seat.</summary>
    private static int SeatOf(in Team team, in QString128 member, int seats)
    {
        for (var seat = 0; seat < seats; seat++)
        {
            if (team.Members[seat] == member) return seat;
        }

        return -1;
    }
}
