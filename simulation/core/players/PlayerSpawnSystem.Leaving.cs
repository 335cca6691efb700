namespace Draskel.Simulation;

// Who leaves the session leaves the raid.
public sealed partial class PlayerSpawnSystem : ISignalOnPlayerDisconnected, IPlayerEndRule
{
    public bool IsOver(Frame frame, PlayerHandle player) => OneLife.IsOver(frame, player);

    /// None, too, for whoever has lost nothing: of what nobody knows anything was called off.
    public StartData? FateOf(Frame frame, PlayerHandle player, bool isLast) =>
        frame.CharacterOf(player) is { IsNone: false } self && RaidEnds.FateWithout(frame, self, wantsTo: false, isLast) is { HasAll: false } fate ? fate : null;

    /// The character goes with everything that hangs on it.
    public void OnPlayerDisconnected(Frame frame, PlayerHandle player)
    {
        if (frame.CharacterOf(player) is { IsNone: false } character) Remove(frame, character);
    }

    /// Bots have taken the places of those who weren't there yet. One of them goes for whoever comes, if he hasn't taken its seat.
    private static void MakeRoom(Frame frame)
    {
        if (IsOvercrowded(frame) && TeamSystem.FindSpareBot(frame) is { IsNone: false } bot) Remove(frame, bot);
    }

    internal static bool IsOvercrowded(Frame frame)
    {
        var count = 0;
        foreach (var character in frame.Each<PlayerLink, PlayerCharacter>()) count += frame.IsOutOfRaid(character) ? 0 : 1;
        return count > frame.RuntimeConfig.MaxBots + frame.RuntimeConfig.PlayerCount;
    }

    internal static void Remove(Frame frame, EntityHandle entity)
    {
        frame.Events.PlayerDisconnect(entity);
        TeamSystem.FreeSeat(frame, entity);
        if (frame.TryGet(entity, out PlayerCharacter character)) frame.Destroy(character.PocketSlots);
        frame.Destroy(entity);
    }
}
