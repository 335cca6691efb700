namespace Draskel.Lockstep;

/// <summary>Runs the ticks of a frame, in the same way for verified and predicted frames.</summary>
public static class Simulator
{
    /// <summary>Prepares the frame with which a session begins: all systems initialise it, then the map is loaded. This doesn't count as a tick.</summary>
    public static void Start(Frame frame)
    {
        var context = frame.Context;
        context.Log.Tick = frame.Number;
        foreach (var system in context.Systems) Guard(frame, system, static (f, s) => s.OnInit(f));
        foreach (var system in context.Systems)
        {
            if (frame.IsEnabled(system)) Guard(frame, system, static (f, s) => s.OnEnabled(f));
        }

        // Loads the map last. The handlers for its entities can then use all that the systems have prepared.
        if (!context.Config.Map.IsNone) frame.Map = context.Config.Map;
        frame.Colliders.Begin();
    }

    public static void Step(Frame frame, TickData data)
    {
        var context = frame.Context;
        frame.BeginTick();
        context.Log.Tick = frame.Number;
        var present = 0;
        for (var slot = 0; slot < context.PlayerCount; slot++)
        {
            var input = data.Inputs[slot];
            if (!input.Absent) present |= 1 << slot;
            context.Definition.ApplyInput(frame, slot, input);
        }

        frame.State.PresentPlayers = present;
        frame.Take(data.Commands);
        TakePlayers(frame, data);

        foreach (var system in context.Systems)
        {
            if (!frame.IsEnabled(system)) continue;
            frame.Colliders.BeginTurn();
            Guard(frame, system, static (f, s) => s.Run(f));
        }

        frame.Colliders.EndTurns();
    }

    private static void TakePlayers(Frame frame, TickData data)
    {
        // Stores the data of all players before any handler runs: a handler may need the data of the player's squad mates.
        for (var slot = 0; slot < data.Players.Length; slot++)
        {
            if (data.Players[slot] is { } player) frame.Context.Players[slot] = player;
        }

        for (var slot = 0; slot < data.Players.Length; slot++)
        {
            if (data.Players[slot] == null) continue;
            foreach (var system in frame.Handlers<ISignalOnPlayerDataSet>())
            {
                try
                {
                    if (frame.IsEnabled(system)) system.OnPlayerDataSet(frame, PlayerHandle.OfSlot(slot));
                }
                catch (Exception error)
                {
                    Report(frame, system, error);
                }
            }
        }
    }

    /// <summary>One failing system must not stop the raid: what it did stays, and the tick goes on.</summary>
    private static void Guard(Frame frame, SystemBase system, Action<Frame, SystemBase> turn)
    {
        try
        {
            turn(frame, system);
        }
        catch (Exception error)
        {
            Report(frame, system, error);
        }
    }

    private static void Report(Frame frame, object system, Exception error) =>
        frame.Context.Log.Error($"{system.GetType().Name} failed: {error}");
}
