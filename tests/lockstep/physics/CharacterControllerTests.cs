/*
 * Walks a capsule through small scenes and checks where it ends up. Each tick, `Walk` asks
 * `CharacterController3D.ComputeRawMovement` for a result and applies it to the walker's
 * `Transform3D`, so the tests cover the controller together with this way of using it. Walls are
 * given by centre and half size. With speed 0 the walker is moved by corrections alone, which is
 * how the tests about pushing work.
 */
namespace Draskel.Lockstep.Tests;

public class CharacterControllerTests
{
    private static readonly Fixed Radius = CharacterControllerConfig.Default.Radius;

    /// <summary>A walled yard with a pillar, a slanted wall and a niche narrower than a body.</summary>
    private static StaticCollider[] Yard()
    {
        // The niche lies between the last two straight walls: one ends at z = -2, the other begins
        // at z = -1.65, which leaves 0.35.
        var turned = Scene.Wall(new(3, 1, 3), new(3, 2, Fixed.Ratio(1, 4))) with { Rotation = FixedQuaternion.Euler(0, 35, 0) };
        return
        [
            Scene.Wall(new(0, 1, 8), new(8, 2, Fixed.Ratio(1, 4))), Scene.Wall(new(0, 1, -8), new(8, 2, Fixed.Ratio(1, 4))),
            Scene.Wall(new(8, 1, 0), new(Fixed.Ratio(1, 4), 2, 8)), Scene.Wall(new(-8, 1, 0), new(Fixed.Ratio(1, 4), 2, 8)),
            Scene.Wall(new(-3, 1, -3), new(1, 2, 1)), Scene.Wall(new(-3, 1, Fixed.Ratio(-14, 10)), new(1, 2, Fixed.Ratio(1, 4))), turned,
        ];
    }

    [Fact]
    public void Nobody_gets_into_a_wall_whatever_corner_he_pushes_into()
    {
        var yard = Yard();
        using var scene = new Scene(yard);
        // The same walls once more as slow shapes, so that the distance is not measured by the
        // physics under test.
        var walls = yard.Select(wall => new SlowShape(
            new Shape3D { Type = ColliderShape.Box, Extents = wall.Extents },
            new Transform3D { Position = wall.Position, Rotation = wall.Rotation })).ToArray();
        var walker = Walker(scene, default);
        FixedVector3[] starts = [new(0, 0, 0), new(-5, 0, 5), new(5, 0, -5), new(-3, 0, -5), new(5, 0, 6), new(-6, 0, -2)];
        for (var angle = 0; angle < 360; angle += 15)
        {
            foreach (var start in starts)
            {
                scene.Frame.Ref<Transform3D>(walker).Position = start;
                // At speed 9 a tick covers 0.15, so 400 ticks are enough to cross the yard several
                // times and to keep pushing into a corner.
                for (var tick = 0; tick < 400; tick++)
                {
                    // Pushes to and fro around one direction, as hands do.
                    var way = FixedQuaternion.Euler(0, angle + (tick / 50 % 2 == 0 ? 20 : -20), 0) * FixedVector3.Forward;
                    Walk(scene.Frame, walker, way, speed: 9);
                    var position = scene.Frame.Ref<Transform3D>(walker).Position;
                    // The distance is taken from a point one unit above the walker's position, at
                    // the height of the walls' centres. More than half the radius has to remain,
                    // so some overlap is allowed, but the middle of the body must stay well
                    // outside.
                    var gap = walls.Min(wall => wall.DistanceTo(Vec.Of(position + FixedVector3.Up)));
                    Assert.True(gap > Radius.ToDouble() / 2,
                        $"{gap} from a wall at {position}, from {start} toward {angle} degrees, tick {tick}");
                }
            }
        }
    }

    [Fact]
    public void A_wall_of_many_parts_is_as_smooth_as_one()
    {
        // Twenty cubes of size 1 stand side by side and form one face at x = 0. A walker that
        // caught on a seam would fall behind.
        var wall = Enumerable.Range(0, 20).Select(i => Scene.Wall(new(Fixed.Half, 1, i), new(Fixed.Half, 2, Fixed.Half))).ToArray();
        using var scene = new Scene(wall);
        var walker = Walker(scene, new(Fixed.Ratio(-3, 10), 0, 1));
        for (var tick = 0; tick < 120; tick++) Walk(scene.Frame, walker, new(1, 0, 1), speed: 6);
        var position = scene.Frame.Ref<Transform3D>(walker).Position;
        // `Walk` gives the sliding direction its full speed: 120 ticks of 0.1 from z = 1 lead to
        // 13.
        Assert.Equal(13, position.Z.ToDouble(), 0.1);
        Assert.Equal(-Radius.ToDouble(), position.X.ToDouble(), 0.02);
    }

    [Fact]
    public void Head_on_there_is_no_way_but_through_characters_there_is()
    {
        using var scene = new Scene(
            [Scene.Wall(new(0, 1, Fixed.Ratio(95, 100)), new(5, 2, Fixed.Half)), Scene.Wall(new(0, -1, 0), new(9, 1, 9), Layers.Floor)]);
        var walker = Walker(scene, default);
        // The wall's face is at z = 0.45, and the way is less than 6 degrees off head-on. The
        // controller then gives no direction at all instead of a slow slide along the wall.
        var movement = CharacterController3D.ComputeRawMovement(scene.Frame, walker, new(Fixed.Ratio(1, 10), 0, 1));
        Assert.Equal((default, true), (movement.Tangent, movement.Grounded));

        scene.Frame.Ref<Transform3D>(walker).Position = new(0, 0, -5);
        scene.Add(Scene.Sphere(Fixed.Half), new(0, 1, Fixed.Ratio(-44, 10)), Layers.Enemies);
        movement = CharacterController3D.ComputeRawMovement(scene.Frame, walker, new(0, 0, 2));
        // The enemy is 0.6 ahead and overlaps the walker. The way through stays open with a
        // direction of length 1, though 2 was asked for, and the overlap shows up in the
        // correction alone.
        Assert.Equal(FixedVector3.Forward, movement.Tangent);
        Assert.Equal(-0.15, movement.Correction.Z.ToDouble(), 0.001);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_crowd_pushes_nobody_through_a_wall(bool stands)
    {
        // The wall's face is at z = `Radius`, so the walker touches it from the start. The five
        // capsules behind him overlap him and press him toward it.
        using var scene = new Scene([Scene.Wall(new(0, 1, Radius + Fixed.Ratio(1, 4)), new(9, 2, Fixed.Ratio(1, 4)))]);
        var walker = Walker(scene, default);
        scene.Frame.Ref<PhysicsCollider3D>(walker).Enabled = stands;
        for (var i = -2; i <= 2; i++) scene.Add(Scene.Capsule(Fixed.Half, 2), new(Fixed.Ratio(i, 5), 0, Fixed.Ratio(-2, 10)), Layers.Enemies);
        for (var tick = 0; tick < 60; tick++) Walk(scene.Frame, walker, default, speed: 0);
        var position = scene.Frame.Ref<Transform3D>(walker).Position;
        // His middle must not reach the wall's face.
        Assert.True(position.Z < Radius, $"{position}");
        if (!stands) Assert.Equal(default, position); // others walk over him
    }

    /// <summary>This was seen in a raid: two players threw walls, which pushed a third player into one of the map's walls.</summary>
    [Fact]
    public void Walls_that_players_throw_press_nobody_into_one_of_the_maps()
    {
        for (var seed = 0; seed < 300; seed++)
        {
            var random = new Random(seed);
            using var scene = new Scene([Scene.Wall(new(0, 1, Fixed.Ratio(1, 4)), new(9, 2, Fixed.Ratio(1, 4)))]);
            // The map's wall has its face at z = 0, and the walker starts 0.40 to 0.79 in front of
            // it.
            var walker = Walker(scene, new(0, 0, Fixed.Ratio(-random.Next(40, 80), 100)));
            for (var thrown = 0; thrown < 4; thrown++)
            {
                FixedVector3 place = new(Fixed.Ratio(random.Next(-160, 161), 100), Fixed.Half, Fixed.Ratio(-random.Next(40, 220), 100));
                var turn = FixedQuaternion.Euler(0, random.Next(360), 0);
                scene.Add(Scene.Box(Fixed.Ratio(95, 100), Fixed.Half, Fixed.Ratio(1, 4)), place, Layers.Deployables, rotation: turn);
                // Each thrown wall gets 30 ticks to push before the next one lands, so corrections
                // from several walls add up.
                for (var tick = 0; tick < 30; tick++) Walk(scene.Frame, walker, default, speed: 0);
            }

            var position = scene.Frame.Ref<Transform3D>(walker).Position;
            // The body may reach into the map's wall by 0.01 at most. The seed in the message is
            // enough to repeat a failure.
            Assert.True(position.Z <= -Radius + Fixed.Ratio(1, 100), $"{seed}: {position}");
        }
    }

    private static EntityHandle Walker(Scene scene, FixedVector3 position)
    {
        var walker = scene.Add(Scene.Capsule(Radius, 2), position, Layers.Players);
        scene.Frame.Set(walker, new CharacterController3D());
        return walker;
    }

    /// <summary>Moves the walker by one tick, as a game does with the controller's result.</summary>
    private static void Walk(Frame frame, EntityHandle walker, FixedVector3 direction, Fixed speed)
    {
        // Correction and direction both come from the position before the move. A deep overlap is
        // undone at once, a shallow one by a share per tick. The direction is made level and
        // brought to length 1, so speed is in units per second at 60 ticks.
        var movement = CharacterController3D.ComputeRawMovement(frame, walker, direction);
        ref var position = ref frame.Ref<Transform3D>(walker).Position;
        if (movement.Penetration > CharacterControllerConfig.Default.MaxPenetration) position += movement.Correction;
        else position += movement.Correction * CharacterControllerConfig.Default.PenetrationCorrection;
        position += movement.Tangent.XOZ.Normalized * speed / 60;
    }
}
