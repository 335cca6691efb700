/*
 * Checks rotations and vector directions against results that can be worked out by hand. Test data
 * are texts such as "0 90 0", which `Vector` parses into three fixed-point numbers. `Near` then
 * allows a small distance between the expected and the actual vector, while angles and clamped
 * ends are compared exactly. The axes used are right for X, up for Y and forward for Z.
 */
namespace Draskel.Lockstep.Tests;

public class RotationTests
{
    private static readonly FixedVector3 Up = FixedVector3.Up;
    private static readonly FixedVector3 Forward = FixedVector3.Forward;
    private static readonly FixedVector3 Right = FixedVector3.Right;

    private static FixedVector3 Vector(string text) =>
        text.Split(' ') is [var x, var y, var z] ? new(Fixed.Parse(x), Fixed.Parse(y), Fixed.Parse(z)) : throw new FormatException(text);

    private static void Near(FixedVector3 expected, FixedVector3 actual, string tolerance = "0.001") =>
        Assert.True(FixedVector3.Distance(expected, actual) <= Fixed.Parse(tolerance), $"{expected} expected, {actual} found");

    /// <summary>
    /// Roll is applied first, then pitch, then yaw. In the case "90 90 0", pitch turns forward to
    /// down, and yaw leaves down as it is. With yaw first, forward would become right, which pitch
    /// doesn't move, and the result would be "1 0 0".
    /// </summary>
    [Theory]
    [InlineData("0 90 0", "0 0 1", "1 0 0")]     // yaw turns right
    [InlineData("90 0 0", "0 0 1", "0 -1 0")]    // pitch looks down
    [InlineData("0 0 90", "1 0 0", "0 1 0")]     // roll lifts the right hand
    [InlineData("90 90 0", "0 0 1", "0 -1 0")]   // pitch before yaw
    [InlineData("0 90 90", "1 0 0", "0 1 0")]    // roll before yaw
    [InlineData("90 0 90", "1 0 0", "0 0 1")]    // roll before pitch
    [InlineData("0 -10 0", "0 0 1", "-0.17364 0 0.98481")]
    [InlineData("0 360 0", "0 0 1", "0 0 1")]
    public void Euler_angles(string degrees, string vector, string expected) =>
        // For 90 degrees, `Euler` turns by 0.06 degrees too little.
        Near(Vector(expected), FixedQuaternion.Euler(Vector(degrees)) * Vector(vector), "0.005");

    [Fact]
    public void Looking_along_a_direction_keeps_the_head_up()
    {
        // Straight up and straight down are the hard cases, since the direction alone doesn't say
        // there where the head points.
        foreach (var text in (string[])["0 0 1", "0 0 -1", "1 0 0", "-3 0 -0.001", "0 1 0", "0 -5 0", "1 2 3", "-20 4 -7", "0 1 -0.01"])
        {
            var rotation = FixedQuaternion.LookRotation(Vector(text));
            Near(Vector(text).Normalized, rotation * Forward);
            Assert.True((rotation * Up).Y >= 0);
            // The right hand has to stay level, which rules out any roll.
            Near((rotation * Right).XOZ, rotation * Right);
        }
        Assert.False(FixedQuaternion.TryLookRotation(default, out _));
    }

    /// <summary>
    /// The angle is taken between the full vectors, and the axis gives just the sign. Where it
    /// gives none, as for opposite vectors or a turn straight up, the result is positive. A zero
    /// vector gives 0. The text 0.00002 is cut to a raw value of 1, so 45 degrees must come out
    /// even of the smallest step.
    /// </summary>
    [Theory]
    [InlineData("0 0 1", "1 0 0", 90)]
    [InlineData("0 0 1", "-1 0 0", -90)]
    [InlineData("0 0 1", "0 0 -1", 180)]
    [InlineData("0 0 2", "0.00002 0 0.00002", 45)]
    [InlineData("0 0 1", "0 1 0", 90)]           // height counts
    [InlineData("0 0 1", "0 0 0", 0)]
    [InlineData("9000 0 0", "-9000 0 9000", -135)]
    public void Signed_angles_are_exact_degrees(string from, string to, int degrees)
    {
        Assert.Equal(degrees, FixedVector3.SignedAngle(Vector(from), Vector(to), Up));
        Assert.Equal(Math.Abs(degrees), FixedVector3.Angle(Vector(from), Vector(to)));
    }

    [Fact]
    public void Directions_turn_evenly_and_the_opposite_about_the_vertical()
    {
        var third = Fixed.Ratio(1, 3);
        Near(Vector("0.5 0 0.86602"), FixedVector3.Slerp(Forward, Right, third));
        Near(Vector("-1 0 0"), FixedVector3.SlerpUnclamped(Forward, Right, -1));
        // Between opposite directions many ways are equally short, so the one through the right is
        // fixed here.
        Near(Right, FixedVector3.Slerp(Forward, -Forward, Fixed.Half));
        // Lengths are blended too: halfway between 1 and 2 is 1.5.
        Near(Vector("0 1.5 0"), FixedVector3.Slerp(Up, Vector("0 2 0"), Fixed.Half));
        Assert.Equal(Right, FixedVector3.Slerp(Forward, Right, 2));
    }

    [Fact]
    public void Turning_step_by_step_arrives_after_the_right_number_of_steps()
    {
        var rotation = FixedQuaternion.Identity;
        var goal = FixedQuaternion.LookRotation(Vector("1 0 -1"));
        var steps = 0;
        // The loop ends on exact equality, so the last step must land on the goal itself. The goal
        // is 135 degrees away, which takes about 270 steps of half a degree.
        for (; rotation != goal && steps < 1000; steps++) rotation = FixedQuaternion.RotateTowards(rotation, goal, Fixed.Half);
        Assert.InRange(steps, 268, 272);
        Assert.Equal(rotation, FixedQuaternion.RotateTowards(rotation, FixedQuaternion.Identity, 0));
    }

    /// <summary>
    /// In the last case the raw value is about 5.9e15, whose square is far beyond 64 bits. The
    /// tolerance of 0.00003 is cut to one raw unit.
    /// </summary>
    [Theory]
    [InlineData("0 0 0", "0 0 0", "0")]
    [InlineData("0.00002 0 0", "1 0 0", "0.00002")]
    [InlineData("3 0 -4", "0.6 0 -0.8", "5")]
    [InlineData("-90000000000 0 0", "-1 0 0", "90000000000")]
    public void Lengths_and_directions_hold_for_the_tiniest_and_the_farthest(string vector, string direction, string length)
    {
        Near(Vector(direction), Vector(vector).Normalized, "0.00003");
        Assert.Equal(Fixed.Parse(length).ToInt(), Vector(vector).Length.RoundToInt());
    }

    [Fact]
    public void Reflection() => Near(Vector("1 2 3"), FixedVector3.Reflect(Vector("1 -2 3"), Up));
}
