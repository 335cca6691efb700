/*
 * Checks when trigger contacts are told and in what order. PhysicsSystem raises the signals, and
 * Watcher writes each down as "in" or "out" with the trigger and its guest. Most tests place areas
 * and guests along the X axis, then compare the text that Step returns for one tick. Signals
 * raised between steps, as by Destroy, are read from the watcher's list directly.
 */
namespace Draskel.Lockstep.Tests;

public sealed class TriggerTests : IDisposable
{
    private readonly Watcher _watcher = new();
    private readonly Scene _scene;

    /// <summary>
    /// The wall stands at x = 50, out of reach of the small areas near the middle until a test
    /// moves one there.
    /// </summary>
    public TriggerTests() => _scene = new Scene([Scene.Wall(new(50, 0, 0), new(1, 1, 1), Layers.Neutral)], new PhysicsSystem(), _watcher);

    public void Dispose() => _scene.Dispose();

    [Fact]
    public void Exits_come_before_enters_each_in_the_order_of_triggers_and_guests()
    {
        // Areas have radius 2 and stand 10 apart, so a guest is in one area at most.
        var areas = Enumerable.Range(0, 3).Select(i => Area(i * 10)).ToArray();
        var guests = Enumerable.Range(0, 2).Select(_ => Guest(0)).ToArray();
        Assert.Equal($"in {areas[0]} {guests[0]}, in {areas[0]} {guests[1]}", Step());
        Assert.Equal("", Step());

        // The guests change over crosswise: the first goes to the last area, the second to the
        // middle one. The middle area's entry must still come first, which shows that triggers are
        // sorted before guests.
        Move(guests[0], 20);
        Move(guests[1], 10);
        Assert.Equal(
            $"out {areas[0]} {guests[0]}, out {areas[0]} {guests[1]}, in {areas[1]} {guests[1]}, in {areas[2]} {guests[0]}", Step());
    }

    /// <summary>A crowd in many trigger areas mustn't fill the frame: other machines would refuse it when the relay sends it, and no player could come
    /// back.</summary>
    [Fact]
    public void A_pile_of_areas_with_a_crowd_on_it_stays_a_frame_that_others_accept_and_still_hears_of_players()
    {
        // All areas and the whole crowd share one spot, which makes 100 * 50 = 5000 possible
        // contacts.
        var areas = Enumerable.Range(0, 100).Select(_ => Area(0)).ToArray();
        var crowd = Enumerable.Range(0, 50).Select(_ => _scene.Add(Scene.Sphere(1), default)).ToArray();
        Step();
        Assert.True(FrameValidator.Of(_scene.Frame).IsFine);

        var player = _scene.Add(Scene.Sphere(1), default, Layers.Players);
        // The text must match in full: every area tells of the player, in the order of creation,
        // and no change among the crowd is told in the same tick.
        Assert.Equal(string.Join(", ", areas.Select(area => $"in {area} {player}")), Step());

        // An area's guests are the entities in it, and a crowded area doesn't take all of them. The others become guests as soon as there is room.
        foreach (var guest in crowd[..25]) Move(guest, 30);
        Step();
        Step();
        // Of the 50 in the crowd 25 have moved away; the other 25 and the player make 26.
        Assert.All(areas, area => Assert.Equal(26, _scene.Physics.GuestsOf(area).Length));
        Assert.True(FrameValidator.Of(_scene.Frame).IsFine);
    }

    [Theory]
    [InlineData("guest disabled")]
    [InlineData("area disabled")]
    [InlineData("guest's collider removed")]
    [InlineData("area's radius zero")]
    [InlineData("guest on another layer")]
    public void Whatever_ends_a_contact_is_told_with_the_next_step(string what)
    {
        var (area, guest) = (Area(0), Guest(0));
        Step();
        // Both refs point into the frame's component storage. Each case matches a single branch,
        // so neither ref is used after the collider has been removed.
        ref var areaCollider = ref _scene.Frame.Ref<PhysicsCollider3D>(area);
        ref var guestCollider = ref _scene.Frame.Ref<PhysicsCollider3D>(guest);
        if (what == "guest disabled") guestCollider.Enabled = false;
        if (what == "area disabled") areaCollider.Enabled = false;
        if (what == "guest's collider removed") _scene.Frame.Remove<PhysicsCollider3D>(guest);
        if (what == "area's radius zero") areaCollider.Shape.Radius = 0;
        if (what == "guest on another layer") guestCollider.Layer = Layers.Props;
        Assert.Equal($"out {area} {guest}", Step());
    }

    [Fact]
    public void An_ending_guest_leaves_at_once_while_it_still_has_its_components_and_an_ending_trigger_is_left_by_nobody()
    {
        var (area, other, guest) = (Area(0), Area(0), Guest(0));
        Step();
        _scene.Frame.Destroy(other);
        // Step leaves the list empty, so an exit told by Destroy itself would show up here.
        Assert.Empty(_watcher.Told);
        _scene.Frame.Destroy(guest);
        // No step lies between Destroy and this check, so the exit was told during Destroy. The
        // step below must not tell it a second time.
        Assert.Equal([$"out {area} {guest}"], _watcher.Told);
        Assert.Equal("", Step());
    }

    [Fact]
    public void Who_is_ended_or_disabled_by_an_earlier_handler_enters_nothing_more()
    {
        var (first, second) = (Area(0), Area(0));
        var (ended, disabled) = (Guest(0), Guest(0));
        // The handler runs in the middle of the tick. In the first area it destroys one guest,
        // whose exit follows at once, and then disables the other, whose exit waits for the next
        // step. Neither may enter the second area after that.
        _watcher.Entered = contact =>
        {
            if (contact.Other == ended) _scene.Frame.Destroy(ended);
            else _scene.Frame.Ref<PhysicsCollider3D>(disabled).Enabled = false;
        };
        Assert.Equal($"in {first} {ended}, out {first} {ended}, in {first} {disabled}", Step());
        Assert.Equal($"out {first} {disabled}", Step());
        // The second area is still there, so its silence isn't due to its having gone.
        Assert.True(_scene.Frame.Exists(second));
    }

    [Theory]
    [InlineData(1)]
    [InlineData(60)]
    [InlineData(300)]
    public void An_area_of_any_size_finds_those_of_a_wide_crowd_who_are_in_it(int radius)
    {
        var guests = Enumerable.Range(-50, 101).Select(i => (X: i * 10, Entity: Guest(i * 10))).ToArray();
        var area = _scene.Add(Scene.Sphere(radius), default, Layers.Triggers, isTrigger: true);
        Step();
        // Guests stand 10 apart, so their centres decide: radius 60 takes those from -60 to 60,
        // which are 13. The larger areas also reach the wall at x = 50, a contact without an
        // entity, which the last filter drops.
        Assert.Equal(
            guests.Where(guest => Math.Abs(guest.X) <= radius).Select(guest => guest.Entity),
            _scene.Physics.GuestsOf(area).ToArray().Select(pair => pair.Other).Where(other => !other.IsNone));
    }

    [Fact]
    public void Triggers_meet_solid_guests_only()
    {
        var area = Area(0);
        Area(0);
        _scene.Add(Scene.Sphere(1), default, Layers.Props);
        _scene.Add(Scene.Sphere(1), default, Layers.Projectiles, isTrigger: true);
        Assert.Equal("", Step());

        // The trigger meets a static collider of the map, which has no entity.
        Move(area, 50);
        Assert.Equal($"in {area} none", Step());
        _scene.Physics.SetStaticEnabled(0, false);
        Assert.Equal($"out {area} none", Step());
    }

    private EntityHandle Area(int x) => _scene.Add(Scene.Sphere(2), new(x, 0, 0), Layers.Triggers, isTrigger: true);
    private EntityHandle Guest(int x) => _scene.Add(Scene.Capsule(Fixed.Half, 2), new(x, 0, 0), Layers.Players);
    private void Move(EntityHandle entity, int x) => _scene.Frame.Ref<Transform3D>(entity).Position = new(x, 0, 0);

    private string Step()
    {
        // Clearing first drops what was told since the last step. Clearing again at the end lets a
        // test see what is told outside a step.
        _watcher.Told.Clear();
        _scene.Step();
        var told = string.Join(", ", _watcher.Told);
        _watcher.Told.Clear();
        return told;
    }

    private sealed class Watcher : SignalSystem, ISignalOnTriggerEnter3D, ISignalOnTriggerExit3D
    {
        public List<string> Told { get; } = [];
        public Action<TriggerContact>? Entered { get; set; }

        public void OnTriggerEnter3D(Frame frame, TriggerContact contact)
        {
            Told.Add($"in {contact.Entity} {contact.Other}");
            // Invoked after the entry is written down, so an exit that the handler causes is
            // listed behind it.
            Entered?.Invoke(contact);
        }

        public void OnTriggerExit3D(Frame frame, TriggerContact contact)
        {
            // A guest that is being destroyed must still have its components when its exit is
            // told, so that handlers can read them. Static colliders have no entity and are
            // exempt.
            Assert.True(contact.Other.IsNone || frame.Has<Transform3D>(contact.Other));
            Told.Add($"out {contact.Entity} {contact.Other}");
        }
    }
}
