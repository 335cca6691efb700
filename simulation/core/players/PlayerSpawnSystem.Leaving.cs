namespace Draskel.Simulation;

// A player who leaves the session leaves the raid.
public sealed partial class PlayerSpawnSystem : ISignalOnPlayerDisconnected, IPlayerEndRule
{
    public bool IsOver(Frame frame, PlayerHandle player) => OneLife.IsOver(frame, player);

    /// <summary>Null also for a player who has lost nothing: without a fate, the raid counts as called off, which leaves him the same.</summary>
    public StartData? FateOf(Frame frame, PlayerHandle player, bool isLast)
    {
        if (frame.CharacterOf(player) is not { IsNone: false } character) return null;
        var fate = RaidEnds.FateIfLeaving(frame, character, wantsTo: false, isLast);
        return fate.HasAll ? null : fate;
    }

    /// <summary>Removes the player's character with all that belongs to it.</summary>
    public void OnPlayerDisconnected(Frame frame, PlayerHandle player)
    {
        if (frame.CharacterOf(player) is { IsNone: false } character) Remove(frame, character);
    }

    /// <summary>Bots have taken the places of players who weren't there yet. One of them goes when a player comes, unless he has already got a bot's seat.</summary>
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
