using System.Runtime.CompilerServices;

namespace Draskel.Simulation;

/// <summary>A player's input in one tick. Directions lie on the ground (x and z) and are at most 1 long.</summary>
[Record(Seed = 389), NotInPrototype]
public partial struct Input
{
    public InputButton DashButton;
    public InputButton FireButton;
    public InputButton QuickActionButton1;
    public InputButton QuickActionButton2;
    public FixedVector2 AimDirection;
    public FixedVector2 DashDirection;   // zero: `MoveDirection` counts
    public FixedVector2 MoveDirection;

    /// <summary>Writes all values exactly. Of each button, only whether it is held.</summary>
    public readonly void Write(BitStream stream)
    {
        var copy = this;
        Transfer(stream, ref copy);
    }

    public static Input Read(BitStream stream)
    {
        Input result = default;
        Transfer(stream, ref result);
        return result;
    }

    private static void Transfer(BitStream stream, ref Input input)
    {
        Transfer(stream, ref input.DashButton);
        Transfer(stream, ref input.FireButton);
        Transfer(stream, ref input.QuickActionButton1);
        Transfer(stream, ref input.QuickActionButton2);
        stream.Serialize(ref input.AimDirection);
        stream.Serialize(ref input.DashDirection);
        stream.Serialize(ref input.MoveDirection);
    }

    private static void Transfer(BitStream stream, ref InputButton button)
    {
        var isDown = button.IsDown;
        stream.Serialize(ref isDown);
        if (stream.IsReading) button = new InputButton(isDown);
    }
}

/// <summary>One input for each player slot.</summary>
[InlineArray(Slots)]
public struct PlayerInputs
{
    public const int Slots = 10;

    private Input _input;
}
