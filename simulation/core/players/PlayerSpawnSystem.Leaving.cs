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

    internal static void Remove(Frame frame, EntityHandle entity)
    {
        frame.Events.PlayerDisconnect(entity);
        if (frame.TryGet(entity, out PlayerCharacter character)) frame.Destroy(character.PocketSlots);
        frame.Destroy(entity);
    }
}
