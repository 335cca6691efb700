/*
 * Tests how a player's input travels: `Pack` and `Unpack` give a short form that may round sticks,
 * while `Write` and `Read` keep exact values. One test steps a frame to see how held buttons turn
 * into presses and releases. The others need no frame and compare an input with what comes back.
 */
namespace Draskel.Simulation.Tests;

public sealed class InputTests
{
    private static readonly PlayerHandle Player = PlayerHandle.OfSlot(1);

    [Fact]
    public void A_press_and_a_release_count_in_one_tick_each()
    {
        // No systems run, so the buttons seen below depend on the inputs alone.
        using var test = new TestFrame(new DraskelGame(), new RuntimeConfig { IsLobby = true }, systems: []);
        var seen = new List<string>();
        // Covers both changes and both repeats. Held in two ticks in a row, the button reads "down
        // pressed" and then just "down", because a press is a change from the tick before.
        foreach (var held in new[] { false, true, true, false, false, true })
        {
            test.With(1, new Input { FireButton = new InputButton(held) }.Pack()).Step();
            var fire = test.Frame.GetPlayerInput(Player).FireButton;
            seen.Add($"{(fire.IsDown ? "down" : "up")}{(fire.WasPressed ? " pressed" : "")}{(fire.WasReleased ? " released" : "")}");
        }

        Assert.Equal(["up", "down pressed", "down", "up released", "up", "down pressed"], seen);
        // Both no player and a slot past the last one must be refused, and not read as some other
        // player's input.
        Assert.Throws<ArgumentOutOfRangeException>("player", () => { test.Frame.GetPlayerInput(PlayerHandle.None); });
        Assert.Throws<ArgumentOutOfRangeException>("player", () => { test.Frame.GetPlayerInput(PlayerHandle.OfSlot(10)); });
    }

    [Fact]
    public void Sticks_keep_their_direction_and_are_never_longer_than_one()
    {
        // The fixed seed gives the same 2000 sticks in each run, so a failure can be repeated.
        var random = new Random(1);
        for (var i = 0; i < 2000; i++)
        {
            var stick = new FixedVector2(Fixed.FromRaw(random.Next(-70_000, 70_000)), Fixed.FromRaw(random.Next(-70_000, 70_000)));
            var unpacked = new Input { MoveDirection = stick }.Pack().Unpack().MoveDirection;
            // A stick longer than one is expected to shrink to length one in the same direction. A
            // shorter one keeps its length.
            var wanted = stick.Length > 1 ? stick.Normalized : stick;
            Assert.True(unpacked.Length <= 1);
            // Packing may move the stick by less than 1/80, which is 0.0125.
            Assert.True(FixedVector2.Distance(wanted, unpacked) < Fixed.Ratio(1, 80), $"{stick} became {unpacked}");
        }
    }

    [Theory]
    [InlineData(0, 1)]
    [InlineData(1, 0)]
    [InlineData(0, -1)]
    [InlineData(-1, 0)]
    [InlineData(0, 0)]
    public void Straight_sticks_stay_straight(int x, int y)
    {
        // These sticks must come back exactly, with no tolerance. The case 0, 0 checks that a
        // stick at rest doesn't gain a direction.
        var stick = new FixedVector2(x, y);
        var input = new Input { AimDirection = stick, DashDirection = stick, MoveDirection = stick, DashButton = new(true) };
        var unpacked = input.Pack().Unpack();
        Assert.Equal((stick, stick, stick), (unpacked.AimDirection, unpacked.DashDirection, unpacked.MoveDirection));
        Assert.Equal((true, false), (unpacked.DashButton.IsDown, unpacked.FireButton.IsDown));
    }

    [Fact]
    public void The_exact_form_keeps_every_bit()
    {
        // The raw values are too uneven to survive rounding unnoticed, and a stick of length 5
        // shows that this form doesn't shorten it as packing does.
        var input = new Input
        {
            AimDirection = new(Fixed.FromRaw(12345), Fixed.FromRaw(-3)), MoveDirection = new(5, 0), QuickActionButton2 = new(true),
        };
        var stream = BitStream.Write();
        input.Write(stream);
        var read = Input.Read(BitStream.Read(stream.ToArray()));
        Assert.Equal((input.AimDirection, input.DashDirection, input.MoveDirection),
            (read.AimDirection, read.DashDirection, read.MoveDirection));
        // Only the last button is held, so a mix-up in the order of the buttons would show.
        Assert.Equal((false, false, false, true),
            (read.DashButton.IsDown, read.FireButton.IsDown, read.QuickActionButton1.IsDown, read.QuickActionButton2.IsDown));
    }
}
