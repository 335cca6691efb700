namespace Draskel.Client;

/// Whom everybody else waits for before a raid begins.
static class Latecomers
{
    /// His name if there is one and he is known, or how many. None: nobody, or the player's own game isn't there either.
    public static string? Describe()
    {
        if (!Q.IsRunning || Q.FV.RuntimeConfig.IsLobby) return null;
        var (names, count) = Q.FV.Global.AskedForGenerationCommand ? WhoLoads(Q.FV) : WhoIsMissing(Q.FV);
        return count < 1 ? null : count > 1 ? $"{count} players" : names.FirstOrDefault("one more player");
    }

    /// Those of the player's squad without whom the raid begins: they haven't come, or still load it.
    public static IEnumerable<(string Id, bool IsLoading)> Mates(Frame frame)
    {
        var (here, isAnybodyMissing) = (People(frame), WhoIsMissing(frame).Count > 0);
        foreach (var mate in SocialManager.Instance!.SquadMembers)
        {
            var place = here.FindIndex(link => link.UserID.ToString() == mate.Id);
            if (place < 0 ? isAnybodyMissing || mate.StaysHome : IsLoading(frame, here[place])) yield return (mate.Id, place >= 0);
        }
    }

    /// Not in the raid's room yet. Of strangers nobody knows who they will be.
    static (List<string> Names, int Count) WhoIsMissing(Frame frame)
    {
        var here = People(frame).ConvertAll(static link => link.UserID.ToString());
        var mates = SocialManager.Instance!.SquadMembers.Where(mate => !mate.StaysHome && !here.Contains(mate.Id)).Select(static mate => mate.DisplayName);
        return ([.. mates], frame.RuntimeConfig.PlayerCount - here.Count - PlayerSpawnSystem.MatesAtHome(frame));
    }

    /// First each loads the map, then he confirms the start.
    static (List<string> Names, int Count) WhoLoads(Frame frame)
    {
        var late = People(frame).FindAll(link => IsLoading(frame, link));
        return (late.ConvertAll(static link => link.Username.ToString()), late.Count);
    }

    static bool IsLoading(Frame frame, PlayerLink link)
    {
        var ready = frame.Global.PlayersReadyToStart != 0 ? frame.Global.PlayersReadyToStart : frame.Global.PlayersReady;
        return (ready >> link.Player.Slot & 1) == 0 && !Q.Game.IsLocal(link.Player);
    }

    static List<PlayerLink> People(Frame frame)
    {
        var people = new List<PlayerLink>();
        foreach (var entity in frame.Each<PlayerLink>())
            if (frame.Ref<PlayerLink>(entity) is { Player.IsNone: false } link) people.Add(link);
        return people;
    }
}
