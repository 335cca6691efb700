namespace Draskel.Lockstep;

/// Everything that players contribute to one tick.
public sealed class TickData(int slots)
{
    public PlayerInput[] Inputs { get; } = new PlayerInput[slots];

    /// At most one a slot. Predicted ticks have none.
    public Command?[] Commands { get; } = new Command?[slots];

    /// The data of players who have just come.
    public PlayerData?[] Players { get; } = new PlayerData?[slots];

    public void Clear()
    {
        Array.Fill(Inputs, PlayerInput.Nobody);
        Array.Clear(Commands);
        Array.Clear(Players);
    }
}
