namespace Draskel.Lockstep;

/// <summary>A frame without a session, for trying out rules: chosen systems, stepped by hand.</summary>
public sealed class TestFrame : IDisposable
{
    private readonly TickData _data;

    /// <summary><c>systems</c>: the systems to run. Null: all of the game's.</summary>
    public TestFrame(
        SimulationDefinition definition, SessionConfig config, AssetDatabase? assets = null, SystemBase[]? systems = null, bool verified = true,
        int slots = 2, Action<LogLevel, string>? log = null)
    {
        var context = new SessionContext(definition, config, new AssetDatabase(assets), slots, systems: systems);
        context.Log.Written = log;
        Frame = new Frame(context, verified);
        _data = new TickData(slots);
        _data.Clear();
        Simulator.Start(Frame);
    }

    public Frame Frame { get; }

    /// <summary>The events since the last step began, in the order in which they were raised.</summary>
    public IReadOnlyList<EventBase> Events => Frame.Context.Events.Pending;

    public IEnumerable<T> Raised<T>() where T : EventBase => Events.OfType<T>();

    /// <summary>What the players contribute to the next step. Inputs also count for the steps after it, commands and players' data don't.</summary>
    public TickData Next => _data;

    public TestFrame With(int slot, Command command)
    {
        // Serialises the command and reads it back, as if it were sent. Otherwise, a test could rely on values that aren't sent.
        var commands = Frame.Context.Definition.Commands;
        _data.Commands[slot] = commands.Decode(commands.Encode(command), Frame.Context.Log);
        return this;
    }

    public TestFrame With(int slot, PlayerInput input)
    {
        _data.Inputs[slot] = input;
        return this;
    }

    public TestFrame With(int slot, PlayerData player)
    {
        _data.Players[slot] = player;
        if (_data.Inputs[slot].Absent) _data.Inputs[slot] = default;
        return this;
    }

    public TestFrame Step(int ticks = 1)
    {
        for (var i = 0; i < ticks; i++)
        {
            Frame.Context.Events.Drop();
            Simulator.Step(Frame, _data);
            Array.Clear(_data.Commands);
            Array.Clear(_data.Players);
        }

        return this;
    }

    public void Dispose() => Frame.Dispose();
}
