namespace Draskel.Simulation;

// Who leaves the session leaves the raid.
public sealed partial class PlayerSpawnSystem : ISignalOnPlayerDisconnected
{
    /// The character goes with everything that hangs on it.
    public void OnPlayerDisconnected(Frame frame, PlayerHandle player)
    {
        foreach (var entity in frame.Each<PlayerLink>())
        {
            if (frame.Ref<PlayerLink>(entity).Player == player) Remove(frame, entity);
        }
    }

    /// Bots have taken the places of those who weren't there yet. One of them goes for whoever comes, if he can one who is nobody's mate.
    private static void MakeRoom(Frame frame)
    {
        var (count, bot) = (0, EntityHandle.None);
        foreach (var character in frame.Each<PlayerLink, PlayerCharacter>())
        {
            if (frame.IsOutOfRaid(character)) continue;
            count++;
            if (frame.Ref<PlayerLink>(character).Player.IsNone && (bot.IsNone || !IsBesidePeople(frame, character))) bot = character;
        }

        if (count > frame.RuntimeConfig.MaxBots + frame.RuntimeConfig.PlayerCount && !bot.IsNone) Remove(frame, bot);
    }

    private static bool IsBesidePeople(Frame frame, EntityHandle bot) =>
        frame.Heap.List(frame.Global.Teams)[frame.Ref<PlayerLink>(bot).TeamID].HasPeople;

    internal static void Remove(Frame frame, EntityHandle entity)
    {
        frame.Events.PlayerDisconnect(entity);
        if (frame.TryGet(entity, out PlayerCharacter character)) frame.Destroy(character.PocketSlots);
        frame.Destroy(entity);
    }
}
