namespace Draskel.Simulation;

// Removes characters: those of players who leave the session, and bots that make room for players.
public sealed partial class PlayerSpawnSystem : ISignalOnPlayerDisconnected, IPlayerEndRule
{
    public bool IsOver(Frame frame, PlayerHandle player) => OneLife.IsOver(frame, player);

    /// <summary>What the raid leaves a player who leaves the session now. Null: he has no character, or loses nothing. His game then treats the raid as called
    /// off, which also leaves him everything.</summary>
    public PackedData? FateOf(Frame frame, PlayerHandle player, bool isLast)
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

    /// <summary>Removes a bot if a player has come and the raid now has too many characters: bots only fill the places of missing players. A player who was
    /// given a bot's seat in a team has already replaced that bot, so no other has to go.</summary>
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
