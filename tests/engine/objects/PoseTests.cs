using System.Numerics;
using Draskel.Lockstep;

namespace Draskel.Engine.Tests;

public class PoseTests
{
    [Theory]
    [InlineData(0, 0, 0, 0, 0, 1)]
    [InlineData(0, 90, 0, 1, 0, 0)]     // to the right
    [InlineData(90, 0, 0, 0, -1, 0)]    // to the ground
    public void A_node_looks(float pitch, float yaw, float roll, float x, float y, float z)
    {
        var node = new Node { Euler = new(pitch, yaw, roll) };
        Near(new(x, y, z), node.Forward);
        Near(new(pitch, yaw, roll), node.Euler);
    }

    /// <summary>The engine and the simulation turn by the same angles in the same way. Otherwise, a view would lean where the raid's character
    /// doesn't.</summary>
    [Fact]
    public void Angles_mean_the_same_as_in_the_raid()
    {
        for (var i = 0; i < 50; i++)
        {
            Vector3 angles = new(i * 7 % 80, i * 31 % 360, i * 53 % 360);
            var drawn = Angles.Rotation(angles);
            var simulated = FixedQuaternion.Euler((int)angles.X, (int)angles.Y, (int)angles.Z).ToRotation();
            Assert.Equal(1, MathF.Abs(Quaternion.Dot(drawn, simulated)), .001f);
            Assert.Equal(1, MathF.Abs(Quaternion.Dot(drawn, Angles.Rotation(Angles.Of(drawn)))), .001f);
        }
    }

    [Fact]
    public void A_new_parent_keeps_the_place_in_the_world()
    {
        var hand = new Node { Position = new(3, 0, 0), Euler = new(0, 90, 0), LocalScale = new(2) };
        var (place, turn) = (new Vector3(1, 2, 3), Angles.Rotation(10, 20, 30));
        var gun = new Node { Position = place, Rotation = turn };
        gun.SetParent(hand);
        Near(place, gun.Position);
        Near(Vector3.One, gun.Scale);
        Assert.Equal(1, MathF.Abs(Quaternion.Dot(turn, gun.Rotation)), .0001f);

        hand.Position += Vector3.UnitY;
        Near(place + Vector3.UnitY, gun.Position);
        Near(new(5, 6, 7), gun.ToWorld(gun.ToLocal(new(5, 6, 7))));
    }

    /// <summary>Panels open from a scale of 0, and things are put into them while they do.</summary>
    [Fact]
    public void A_parent_scaled_to_nothing_swallows_nobody()
    {
        var panel = new Node { Position = new(5, 0, 0), LocalScale = Vector3.Zero };
        var tile = new Node { Position = new(6, 0, 0) };
        tile.SetParent(panel);
        panel.LocalScale = Vector3.One;
        Near(new(6, 0, 0), tile.Position);
    }

    private static void Near(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < .001f, $"{actual}, not {expected}");
}
