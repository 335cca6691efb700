/*
 * Sends agents across drawn maps and checks where they stand, how fast they are and how long they
 * take. Walkers sets up the map and the agents; Send gives a target, Step runs the navigation, and
 * PathOf, PlaceOf and VelocityOf read the outcome. Times are reckoned with 60 ticks and 4 units a
 * second, so 90 ticks are enough for 6 units.
 */
namespace Draskel.Lockstep.Tests;

public sealed class NavigationTests
{
    /// <summary>
    /// The # are walls, and the letters are places that Map finds by their character. The way from
    /// a to b leads round the wall in the middle; c lies behind walls and can't be reached.
    /// </summary>
    private const string Yard = """
        ..............
        ..............
        .a....##....b.
        ......##......
        ......##......
        ......##....##
        ......##....#c
        """;

    /// <summary>The way from a to b has more corners than an agent can remember.</summary>
    private const string Maze = """
        ...#.......#.......#.......
        .a.#.......#.......#.....b.
        ...#...#...#...#...#...#...
        ...#...#...#...#...#...#...
        ...#...#...#...#...#...#...
        ...#...#...#...#...#...#...
        .......#.......#.......#...
        .......#.......#.......#...
        """;

    [Theory]
    [InlineData(Yard)]
    [InlineData(Maze)]
    public void An_agent_walks_the_shortest_way_and_lands_exactly_on_its_target(string drawing)
    {
        using var yard = new Walkers(drawing);
        var agent = yard.Add(yard.Map['a']);
        yard.Send(agent, yard.Map['b']);

        var way = new List<FixedVector3>();
        Assert.True(yard.Map.Mesh.TryFindWay(yard.Map['a'], yard.Map['b'], way));
        var length = way.Prepend(yard.Map['a']).Zip(way, (from, to) => FixedVector3.Distance(from, to).Raw).Sum() / 65536f;

        var ticks = 0;
        // CornersLeft must stay above 0 from Send until the arrival, even in the Maze, where the
        // agent can't hold all corners at once; otherwise the loop ends early and the place is
        // wrong.
        for (; yard.PathOf(agent).CornersLeft > 0; ticks++)
        {
            Assert.True(yard.Map.Mesh.Contains(yard.PlaceOf(agent)));
            yard.Step();
            if (ticks > 0 && yard.PathOf(agent).CornersLeft > 0) Assert.Equal(4, yard.VelocityOf(agent).Length.Raw / 65536f, .001f);
        }

        Assert.Equal(yard.Map['b'], yard.PlaceOf(agent));
        Assert.Equal(default, yard.VelocityOf(agent));
        // A way of 12 units takes 3 seconds, which is 180 ticks; two more or fewer are allowed.
        Assert.Equal(length / 4 * 60, ticks, 2f);
    }

    [Fact]
    public void A_target_moves_to_the_nearest_place_that_the_agent_can_reach()
    {
        using var yard = new Walkers(Yard);
        var agent = yard.Add(yard.Map['a']);

        // The first target lies in the wall, the second one behind walls.
        yard.Send(agent, new FixedVector3(Fixed.Ratio(-1, 2), 0, 0));
        // Target holds the corrected place and not the one asked for: x goes from -0.5 inside the
        // wall to -1.5.
        Assert.Equal(new FixedVector3(Fixed.Ratio(-3, 2), 0, 0), yard.PathOf(agent).Target);
        yard.Send(agent, yard.Map['c']);
        Assert.True(yard.Map.Mesh.TryFindWay(yard.Map['a'], yard.PathOf(agent).Target, []));
    }

    [Fact]
    public void A_target_that_hardly_moves_keeps_the_way()
    {
        using var yard = new Walkers(Yard);
        var agent = yard.Add(yard.Map['a']);
        yard.Send(agent, yard.Map['b']);
        yard.Step(2);
        yard.Send(agent, yard.Map['b'] + new FixedVector3(Fixed.Ratio(4, 100), 0, 0));
        Assert.False(yard.PathOf(agent).NeedsWay);
        // The shift is measured from b, where the way leads, and not from the last call, from
        // which this target is only 0.02 away.
        yard.Send(agent, yard.Map['b'] + new FixedVector3(Fixed.Ratio(6, 100), 0, 0));
        Assert.True(yard.PathOf(agent).NeedsWay);
    }

    [Fact]
    public void A_stopped_agent_stands_at_once_and_one_pushed_off_its_target_walks_back()
    {
        using var yard = new Walkers(Yard);
        var agent = yard.Add(yard.Map['a']);
        yard.Send(agent, yard.Map['b']);
        yard.Step(30);
        yard.PathOf(agent).Stop(yard.Frame, agent);
        Assert.Equal(default, yard.VelocityOf(agent));

        // The target of an agent without a goal follows the agent, wherever it is moved.
        yard.PlaceOf(agent) = yard.Map['b'] + new FixedVector3(0, 3, 0);
        yard.Step();
        Assert.Equal(yard.Map['b'], yard.PlaceOf(agent));
        Assert.Equal(yard.Map['b'], yard.PathOf(agent).Target);

        yard.Send(agent, yard.Map['a']);
        yard.Step(400);
        Assert.Equal(yard.Map['a'], yard.PlaceOf(agent));
        // Here the goal a is still set, so unlike the stopped agent this one walks back. 400 ticks
        // would do for 26 units.
        yard.PlaceOf(agent) = yard.Map['b'];
        yard.Step(400);
        Assert.Equal(yard.Map['a'], yard.PlaceOf(agent));
    }

    [Fact]
    public void Agents_walk_round_what_stands_in_the_way_and_stop_at_what_they_went_for()
    {
        using var yard = new Walkers(Yard);
        FixedVector3 start = yard.Map['a'], end = start + new FixedVector3(0, 0, -4), middle = (start + end) / 2;
        var agent = yard.Add(start);
        var crate = yard.AddBody(middle, Layers.Props);

        yard.Send(agent, end);
        var nearest = Fixed.MaxValue;
        for (var tick = 0; tick < 90; tick++)
        {
            yard.Step();
            nearest = Fixed.Min(nearest, FixedVector3.Distance(yard.PlaceOf(agent), middle));
        }

        Assert.Equal(end, yard.PlaceOf(agent));
        Assert.True(nearest > Fixed.Ratio(85, 100));

        // The agent and the crate touch at a distance of 0.9.
        yard.Send(agent, middle);
        yard.Step(90);
        Assert.Equal(default, yard.VelocityOf(agent));
        Assert.Equal(.9f, FixedVector3.Distance(yard.PlaceOf(agent), middle).Raw / 65536f, .15f);

        // Without a new Send the agent goes on to the middle, so it must have kept its target
        // while it was held up.
        yard.Frame.Ref<PhysicsCollider3D>(crate).Enabled = false;
        yard.Step(90);
        Assert.Equal(middle, yard.PlaceOf(agent));
    }

    [Fact]
    public void Nothing_holds_an_agent_for_good()
    {
        using var yard = new Walkers(Yard);
        var agent = yard.Add(yard.Map['a']);
        // Eight bodies with a radius of 0.5 stand in a ring, 1.2 from the agent. Neighbours are
        // about 0.92 apart and so overlap, which leaves no gap: the agent has to push through to
        // get to b.
        for (var turn = 0; turn < 8; turn++)
            yard.AddBody(yard.Map['a'] + FixedQuaternion.Euler(0, turn * 45, 0) * new FixedVector3(0, 0, Fixed.Ratio(12, 10)),
                Layers.Neutral);

        yard.Send(agent, yard.Map['b']);
        yard.Step(600);
        Assert.Equal(yard.Map['b'], yard.PlaceOf(agent));
    }

    [Fact]
    public void A_crowd_crosses_a_map_and_two_runs_agree()
    {
        const string city = """
            ........................................
            .a..........##......####......#.......b.
            ............##................#.........
            .......###..............###.............
            .......###..##..........###...#.........
            ............##......#.........#.........
            ..........................#.............
            ......#####......####...........####....
            ......#####......####...........####....
            ........................................
            .c.........................##.........d.
            ........................................
            """;
        using Walkers one = new(city), two = new(city);
        var agents = new List<(EntityHandle Agent, FixedVector3 Start, FixedVector3 Target)>();
        for (var i = 0; i < 100; i++)
        {
            // Each agent goes from a corner to the opposite one.
            var (from, to) = ("abcd"[i % 4], "dcba"[i % 4]);
            // Puts the 25 agents of a corner on a grid of 5 by 5, a quarter of a unit apart. For i
            // = 57, which goes from b to c, 57 / 4 % 5 is 4 and -57 / 20 is -2, so the offset is
            // (1, 0, -0.5).
            var offset = new FixedVector3(i / 4 % 5 / (Fixed)4, 0, -i / 20 / (Fixed)4);
            var agent = one.Add(one.Map[from] + offset);
            // The handle from one also serves for two, which holds as long as both create their
            // entities in the same order.
            two.Add(two.Map[from] + offset);
            one.Send(agent, one.Map[to]);
            two.Send(agent, two.Map[to]);
            agents.Add((agent, one.Map[from], one.Map[to]));
        }

        for (var tick = 0; tick < 60 * 20; tick++)
        {
            one.Step();
            two.Step();
            Assert.Equal(one.Frame.Checksum(), two.Frame.Checksum());
        }

        // All stand around their targets, side by side.
        Assert.All(agents, walker => Assert.True(FixedVector3.Distance(one.PlaceOf(walker.Agent), walker.Target) < 8));
        var places = agents.Select(walker => one.PlaceOf(walker.Agent)).ToArray();
        // Takes each pair once, 4950 in all. Radii of 0.4 would keep agents 0.8 apart; crowding
        // down to 0.5 is accepted.
        var tooNear = places.SelectMany((a, i) => places[(i + 1)..], FixedVector3.Distance).Count(distance => distance < Fixed.Half);
        Assert.Equal(0, tooNear);
    }
}
