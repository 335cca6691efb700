using System.Numerics;
using System.Runtime.CompilerServices;

namespace Draskel.Engine.Tests;

public class LifeTests : FrameTest
{
    [Fact]
    public void All_of_a_tree_is_created_before_any_is_enabled_and_parents_come_first()
    {
        InScene(new Node("house") { Components = { Witness() }, Children = { Seen("door"), new Node { Seen("lock") } } });
        Assert.Equal(["house created", "door created", "lock created", "house enabled", "door enabled", "lock enabled"], Told());

        Frame();
        Assert.Equal(["house started", "door started", "lock started"], Told()[..3]);
    }

    [Fact]
    public void What_is_inactive_is_created_when_it_is_first_switched_on_inside_that_call()
    {
        var door = Seen("door");
        door.Active = false;
        var house = InScene(new Node("house") { door });
        Assert.Empty(Told());

        door.Active = true;
        Assert.Equal(["door created", "door enabled"], Told());
        house.Active = false;
        Assert.Equal(["door disabled"], Told());
        Assert.True(door.Active);
        Assert.False(door.ActiveInTree);
        house.Active = true;
        Assert.Equal(["door enabled"], Told());

        // A disabled component is created, but neither enabled nor started.
        InScene(new Node("lamp") { new Witness(Story) { Enabled = false } });
        Frame();
        Assert.Equal(["lamp created", "door started", "door fixed step", "door frame", "door late frame"], Told());
    }

    [Fact]
    public void Moving_a_node_under_an_inactive_one_switches_it_off()
    {
        var cellar = InScene(new Node("cellar") { Active = false });
        var lamp = InScene(Seen("lamp"));
        Told();
        lamp.SetParent(cellar);
        Assert.Equal(["lamp disabled"], Told());
        lamp.SetParent(null);
        Assert.Equal(["lamp enabled"], Told());
        Assert.Null(lamp.Parent);
    }

    [Fact]
    public void Nothing_reaches_the_dead_but_their_last_hooks()
    {
        var lamp = Seen("lamp");
        lamp.Position = new(1, 2, 3);
        var house = InScene(new Node("house") { lamp });
        var witness = lamp.Get<Witness>()!;
        var seenAtTheEnd = Vector3.Zero;
        witness.WhenDestroyed = () => seenAtTheEnd = witness.Node.Position;
        Frame();
        Told();

        house.Destroy();
        Assert.False(lamp.Alive());
        Assert.Null(witness.OrNone());
        Assert.Equal((null, "", default, 0), (lamp.Get<Witness>(), lamp.Name, lamp.Position, house.Children.Count));
        Assert.Null(Scenes.Find<Witness>());
        lamp.Active = false;
        lamp.Destroy();
        witness.Enabled = false;
        Assert.Empty(Told());

        Frame();
        Assert.Equal(["lamp disabled", "lamp destroyed"], Told());
        Assert.Equal(new(1, 2, 3), seenAtTheEnd);
        Assert.Equal(default, lamp.Position);
    }

    /// <summary>A field that still holds a destroyed node must not keep a whole raid in memory.</summary>
    [Fact]
    public void Who_still_knows_one_of_the_dead_keeps_none_of_the_others()
    {
        var (lamp, door) = BurnDown();
        GC.Collect();
        Assert.False(door.IsAlive);
        GC.KeepAlive(lamp);

        [MethodImpl(MethodImplOptions.NoInlining)]
        (Node Lamp, WeakReference Door) BurnDown()
        {
            var (lamp, door) = (new Node("lamp"), new Node("door"));
            InScene(new Node("house") { lamp, door }).Destroy();
            Frame();
            return (lamp, new(door));
        }
    }

    /// <summary>A manager that should exist only once is created a second time, and destroys itself. Its hooks for the end still run, so that it can undo what
    /// it has set up, but it is never started.</summary>
    [Fact]
    public void One_that_destroys_itself_when_created_is_enabled_and_never_started()
    {
        var surplus = Seen("surplus");
        surplus.Get<Witness>()!.WhenCreated = surplus.Destroy;
        InScene(surplus);
        Frame(2);
        Assert.Equal(["surplus created", " enabled", "surplus disabled", "surplus destroyed"], Told());
    }

    [Fact]
    public void What_a_start_hook_creates_is_started_before_the_next_step()
    {
        var first = Seen("first");
        first.Get<Witness>()!.WhenStarted = () => InScene(Seen("second"));
        InScene(first);
        Frame();
        Assert.Equal(["first started", "second created", "second enabled", "second started", "first fixed step"], Told()[2..7]);
    }

    [Fact]
    public void An_error_in_a_hook_names_the_node_and_stops_nothing_else()
    {
        var broken = Seen("broken");
        broken.Get<Witness>()!.WhenFrame = () => throw new InvalidOperationException("Wire cut.");
        InScene(new Node("house") { broken, Seen("lamp") });
        Frame();
        Assert.Contains("lamp frame", Told());
        Assert.Equal(["house/broken: InvalidOperationException: Wire cut."], Faults());
    }

    [Fact]
    public void The_game_hears_once_that_the_player_left_and_once_that_he_is_back()
    {
        InScene(Seen("save"));
        Frame();
        Told();
        Input.Focused = false;
        Frame(2);
        Input.Focused = true;
        Frame(2);
        Engine.Close();
        Assert.Equal(["save no focus", "save focus", "save no focus"], Told().Where(line => line.Contains("focus")));
    }

    private Witness Witness() => new(Story);

    private Node Seen(string name) => new(name) { Witness() };
}
