namespace Draskel.Lockstep;

/// <summary>Everything that players contribute to one tick.</summary>
public sealed class TickData(int slots)
{
    public PlayerInput[] Inputs { get; } = new PlayerInput[slots];

    /// <summary>The command of each slot. Null: there is none. Predicted ticks have no commands.</summary>
    public Command?[] Commands { get; } = new Command?[slots];

    /// <summary>The data of players who have just come.</summary>
    public PlayerData?[] Players { get; } = new PlayerData?[slots];

    public void Clear()
    {
        Array.Fill(Inputs, PlayerInput.Nobody);
        Array.Clear(Commands);
        Array.Clear(Players);
    }
}
