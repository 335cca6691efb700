namespace Draskel.Client;

/// <summary>The players whom the others wait for before a raid begins.</summary>
internal static class AwaitedPlayers
{
    /// <summary>Says for whom the player waits: the name of a single player if it is known, or how many players. While the player's own machine loads, the text
    /// says that instead. Null: he waits for nobody.</summary>
    public static string? Describe()
    {
        if (!Q.IsRunning || Q.FV.RuntimeConfig.IsLobby) return null;
        var isLoading = Q.FV.Global.AskedForGenerationCommand;

        // While this machine still loads, the other players wait for this one.
        if (isLoading && !Q.Game.LocalSlots.All(static slot => IsReady(Q.FV, slot))) return LoadingCover.Loading;
        var (names, count) = isLoading ? WhoLoads(Q.FV) : WhoIsMissing(Q.FV);
        return count < 1 ? null : $"Waiting for {(count > 1 ? $"{count} players" : names.FirstOrDefault("one more player"))}…";
    }

    /// <summary>The player's squad mates who are missing when the raid begins. <c>IsLoading</c>: the mate is in the raid's room, but his machine still loads.
    /// False: he hasn't come.</summary>
    public static IEnumerable<(string Id, bool IsLoading)> Mates(Frame frame)
    {
        var here = People(frame);
        var isAnybodyMissing = WhoIsMissing(frame).Count > 0;
        foreach (var mate in SocialManager.Instance!.Squad.Members)
        {
            var place = here.FindIndex(link => link.UserId.ToString() == mate.Id);
            if (place < 0 ? isAnybodyMissing || mate.StaysHome : IsLoading(frame, here[place])) yield return (mate.Id, place >= 0);
        }
    }

    /// <summary>Players who aren't in the raid's room yet. Only squad mates have names: strangers are unknown until they come.</summary>
    private static (List<string> Names, int Count) WhoIsMissing(Frame frame)
    {
        var here = People(frame).ConvertAll(static link => link.UserId.ToString());
        var mates = SocialManager.Instance!.Squad.Members.Where(mate => !here.Contains(mate.Id)).ToLookup(static mate => mate.StaysHome);
        var count = frame.RuntimeConfig.PlayerCount - here.Count - mates[true].Count();
        return ([.. mates[false].Select(static mate => mate.DisplayName)], count);
    }

    /// <summary>Players who aren't ready yet. Each first loads the map, and then confirms the start.</summary>
    private static (List<string> Names, int Count) WhoLoads(Frame frame)
    {
        var late = People(frame).FindAll(link => IsLoading(frame, link));
        return (late.ConvertAll(static link => link.Username.ToString()), late.Count);
    }

    private static bool IsLoading(Frame frame, PlayerLink link) => !IsReady(frame, link.Player.Slot) && !Q.Game.IsLocal(link.Player);

    private static bool IsReady(Frame frame, int slot)
    {
        var ready = frame.Global.PlayersReadyToStart != 0 ? frame.Global.PlayersReadyToStart : frame.Global.PlayersReady;
        return (ready >> slot & 1) != 0;
    }

    private static List<PlayerLink> People(Frame frame)
    {
        var people = new List<PlayerLink>();
        foreach (var entity in frame.Each<PlayerLink>())
            if (frame.Ref<PlayerLink>(entity) is { Player.IsNone: false } link) people.Add(link);
        return people;
    }
}
