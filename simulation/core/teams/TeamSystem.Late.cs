namespace Draskel.Simulation;

// Gives players who come late the seats of bots. The raid begins without players whose connection is slow, and a new team for them would have no place on the
// map.
public sealed partial class TeamSystem
{
    /// <summary>How well a bot's seat suits a player who comes late.</summary>
    private enum SeatFit { None, BesideBot, BesideStranger, BesideMate }

    /// <summary>The bot that is removed if a player needs its room. Bots whose seats are reserved for a squad's members, who are still to come, go
    /// last.</summary>
    internal static EntityHandle FindSpareBot(Frame frame)
    {
        var spare = EntityHandle.None;
        var least = int.MaxValue;
        foreach (var bot in frame.Each<PlayerLink, PlayerCharacter>())
        {
            if (!frame.Ref<PlayerLink>(bot).Player.IsNone || frame.IsOutOfRaid(bot)) continue;
            var need = !IsPlayer(frame, NeighbourOf(frame, bot)) ? 0 : IsReserved(frame, bot) ? 2 : 1;
            if (need >= least) continue;
            spare = bot;
            least = need;
        }

        return spare;
    }

    /// <summary>Frees the character's seat in its team. Players keep theirs in a deathmatch: they may come back to their score.</summary>
    internal static void FreeSeat(Frame frame, EntityHandle character)
    {
        var link = frame.Ref<PlayerLink>(character);
        if (!link.Player.IsNone && frame.RuntimeConfig.GameMode == GameMode.Deathmatch) return;
        foreach (ref var team in frame.Heap.List(frame.Global.Teams))
        {
            if (SeatOf(team, link.UserId, TeamMembers.Seats) is var seat and >= 0) team.Members[seat] = default;
        }
    }

    private static (int Team, int Seat) TakeFromBot(Frame frame, in PlayerLink link, RuntimePlayer data, int seats)
    {
        var chosen = EntityHandle.None;
        var best = SeatFit.None;
        var isBestFree = false;
        var isFull = PlayerSpawnSystem.IsOvercrowded(frame);
        foreach (var bot in frame.Each<PlayerLink>())
        {
            var other = frame.Ref<PlayerLink>(bot);
            if (!other.Player.IsNone || other.Character != bot || bot == link.Character) continue;

            // If two seats suit the player equally well, he gets the one whose bot should rather go. If the raid has too many characters, that is a bot that
            // still plays, since one of these has to go anyway. Otherwise, it is a bot that is already out of the raid.
            var fit = FitOf(frame, bot, link, data);
            var isFree = isFull != frame.IsOutOfRaid(bot);
            var isBetter = fit > best || (fit == best && isFree && !isBestFree);
            if (!isBetter) continue;
            chosen = bot;
            best = fit;
            isBestFree = isFree;
        }

        if (best == SeatFit.None) return (-1, 0);
        var team = frame.Ref<PlayerLink>(chosen).TeamId;
        PlayerSpawnSystem.Remove(frame, chosen);
        if (best == SeatFit.BesideBot) frame.Heap.List(frame.Global.Teams)[team].SeatsReserved = data.Teammates.Count + 1;
        return (team, SeatOf(frame.Heap.List(frame.Global.Teams)[team], default, seats));
    }

    /// <summary>How well the bot's seat suits the player. Players without a squad rather join a stranger than a bot, so that teams of two bots are left for
    /// squads.</summary>
    private static SeatFit FitOf(Frame frame, EntityHandle bot, in PlayerLink link, RuntimePlayer data)
    {
        var neighbour = NeighbourOf(frame, bot);
        if (IsMate(frame, neighbour, link, data, isReserved: true)) return SeatFit.BesideMate;
        if (!IsPlayer(frame, neighbour)) return SeatFit.BesideBot;
        return data.Teammates.Count == 0 && !IsReserved(frame, bot) ? SeatFit.BesideStranger : SeatFit.None;
    }

    private static bool IsReserved(Frame frame, EntityHandle bot) =>
        frame.Heap.List(frame.Global.Teams)[frame.Ref<PlayerLink>(bot).TeamId].SeatsReserved >= TeamMembers.Seats;

    /// <summary>The user id of the bot's mate.</summary>
    private static QString128 NeighbourOf(Frame frame, EntityHandle bot)
    {
        var link = frame.Ref<PlayerLink>(bot);
        var members = frame.Heap.List(frame.Global.Teams)[link.TeamId].Members;
        return members[0] == link.UserId ? members[1] : members[0];
    }

    private static bool IsPlayer(Frame frame, in QString128 member) => frame.TryGetPlayer(Teammates.Find(frame, member), out _);
}
