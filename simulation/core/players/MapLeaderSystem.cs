namespace Draskel.Simulation;

/// <summary>Keeps the list of connected players. One of them leads the session: at first the player in the first slot, and after him the player who has been
/// connected for longest. The leader has no advantage by that: his client only reports where bots stand after an animation.</summary>
public sealed class MapLeaderSystem : SignalSystem, ISignalOnPlayerConnected, ISignalOnPlayerDisconnected
{
    public override void OnInit(Frame frame)
    {
        SetLeader(frame, PlayerHandle.OfSlot(0));
        frame.Global.Players = frame.Heap.Allocate<PlayerHandle>();
    }

    public void OnPlayerConnected(Frame frame, PlayerHandle player)
    {
        frame.Heap.List(frame.Global.Players).Add(player);
        if (frame.CharacterOf(player) is { IsNone: false } character) frame.Events.PlayerConnect(character);
    }

    public void OnPlayerDisconnected(Frame frame, PlayerHandle player)
    {
        frame.Heap.List(frame.Global.Players).Remove(player);
        if (frame.Global.Leader == player) ReplaceAbsentLeader(frame);
    }

    /// <summary>Replaces a leader who has left by the player who has been connected for longest.</summary>
    internal static void ReplaceAbsentLeader(Frame frame)
    {
        var players = frame.Heap.List(frame.Global.Players);
        if (players.Count > 0 && !players.Contains(frame.Global.Leader)) SetLeader(frame, players[0]);
    }

    public static void SetLeader(Frame frame, PlayerHandle player)
    {
        frame.Global.Leader = player;
        frame.Events.LeaderChanged(player);
    }
}
