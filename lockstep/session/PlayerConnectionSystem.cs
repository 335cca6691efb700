namespace Draskel.Lockstep;

/// <summary>Raises a signal for each player who has joined or left. Only verified ticks do this, so it happens once.</summary>
public sealed class PlayerConnectionSystem : TickSystem
{
    public override void Update(Frame frame)
    {
        if (!frame.IsVerified) return;
        for (var slot = 0; slot < frame.PlayerCount; slot++)
        {
            var present = frame.IsPresent(slot);
            var bit = 1 << slot;
            if (present == ((frame.State.ConnectedPlayers & bit) != 0)) continue;

            frame.State.ConnectedPlayers ^= bit;
            if (present) RaiseConnected(frame, PlayerHandle.OfSlot(slot));
            else RaiseDisconnected(frame, PlayerHandle.OfSlot(slot));
        }
    }

    private static void RaiseConnected(Frame frame, PlayerHandle player)
    {
        foreach (var system in frame.Handlers<ISignalOnPlayerConnected>())
        {
            if (frame.IsEnabled(system)) system.OnPlayerConnected(frame, player);
        }
    }

    private static void RaiseDisconnected(Frame frame, PlayerHandle player)
    {
        foreach (var system in frame.Handlers<ISignalOnPlayerDisconnected>())
        {
            if (frame.IsEnabled(system)) system.OnPlayerDisconnected(frame, player);
        }
    }
}
