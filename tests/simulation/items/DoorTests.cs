namespace Draskel.Simulation.Tests;

/// <summary>A door in the middle of the field leads to a room far to the east.</summary>
public sealed class DoorTests : IDisposable
{
    private readonly Arena _raid = new Arena(assets: [
        Arena.Prototype("door", new Transform3DPrototype(), new DoorPrototype(),
            new PhysicsCollider3DPrototype { IsTrigger = true, Layer = Layers.Triggers, Shape = new() { Radius = 1 } }),
        Arena.Prototype("house", new Transform3DPrototype(), new PhysicsCollider3DPrototype
        {
            Layer = Layers.Walls, Shape = new() { Type = ColliderShape.Box, Extents = new(1, 2, 3) },
        }),
    ]).Join("ann").Join("bob").Step();

    private readonly EntityHandle _outside;

    public DoorTests()
    {
        var frame = _raid.Frame;
        _outside = frame.SpawnAt(AssetGuid.Of("door"), default, 0);
        var inside = frame.SpawnAt(AssetGuid.Of("door"), new(40, 0, 0), 0);
        frame.Ref<Door>(_outside).DoorLink = inside;
        frame.Ref<Door>(inside).DoorLink = _outside;
        frame.Ref<Door>(inside).IsInside = true;
        _raid.Place(Ann, -5, 0).Place(Bob, -5, 5).Step();
    }

    private EntityHandle Ann => _raid.Character("ann");
    private EntityHandle Bob => _raid.Character("bob");

    [Fact]
    public void A_door_leads_to_its_other_end_and_back_to_whoever_has_left_it()
    {
        Walk(0, east: 1, ticks: 60);
        Assert.Equal((true, _outside), (IsIn(Ann), _raid.Frame.Ref<PlayerLink>(Ann).Interior));
        Walk(0, east: 1, ticks: 30); // on through the inner doorway, which doesn't send her back
        Assert.True(IsIn(Ann));
        Walk(0, east: -1, ticks: 60);
        Assert.Equal((false, EntityHandle.None), (IsIn(Ann), _raid.Frame.Ref<PlayerLink>(Ann).Interior));
    }

    [Fact]
    public void Whoever_stands_behind_a_door_neither_locks_others_in_nor_throws_them_out()
    {
        _raid.Place(Ann, -2, 0).Place(Bob, -2, 0);
        Enter(0);

        // Ann steps aside in the very tick in which bob arrives.
        Enter(1);
        _raid.Place(Ann, 45, 0).Step(10);
        Assert.True(IsIn(Bob));
        Walk(0, east: -1, ticks: 60);
        Assert.False(IsIn(Ann));
    }

    [Fact]
    public void Who_is_helped_up_in_a_doorway_stays_on_his_side()
    {
        _raid.Frame.Ref<PhysicsCollider3D>(Ann).Enabled = false;
        _raid.Place(Ann, -Fixed.Half, 0).Step();
        _raid.Frame.Ref<PhysicsCollider3D>(Ann).Enabled = true;
        _raid.Frame.Signals.OnGotUpAfterLastStand(Ann);
        Walk(0, east: 1, ticks: 2); // the player still holds the stick
        Assert.False(IsIn(Ann));
    }

    /// <summary>Ann runs towards the door when she is hit, and the push ends in the doorway.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_push_through_a_doorway_ends_on_this_side_and_the_door_is_open_to_who_walks_on(bool isThrown)
    {
        _raid.Place(Ann, -2, 0);
        Walk(0, east: 1, ticks: 3);
        var way = new FixedVector3(Fixed.Ratio(3, 2), 0, 0);
        if (isThrown) _raid.Frame.Signals.OnKnockedDown(new KnockDownInfo { Target = Ann, Direction = way, UpwardFactor = 1 });
        else _raid.Frame.Signals.OnKnockedBack(new KnockBackInfo { Target = Ann, Direction = way });
        _raid.Step(120);
        Assert.Equal((false, EntityHandle.None), (IsIn(Ann), _raid.Frame.Ref<PlayerLink>(Ann).Interior));
        Assert.True(FixedVector3.Distance(_raid.PositionOf(Ann), default) < 1);

        Walk(0, east: 1, ticks: 5);
        Assert.True(IsIn(Ann));
    }

    /// <summary>A push carries Ann through the doorway to the wall behind it, but a push never takes anybody inside. The door takes her in if she walks on, not
    /// if she turns back.</summary>
    [Theory]
    [InlineData(1, true)]
    [InlineData(-1, false)]
    public void Who_was_pushed_against_a_house_gets_in_if_she_presses_on(int east, bool getsIn)
    {
        _raid.Frame.SpawnAt(AssetGuid.Of("house"), new(2, 0, 0), 0);
        _raid.Place(Ann, -2, 0).Frame.Signals.OnKnockedBack(new KnockBackInfo { Target = Ann, Direction = new(5, 0, 0) });
        Walk(0, east, ticks: 18);
        Assert.True(_raid.PositionOf(Ann).X > 0 && !IsIn(Ann));
        Walk(0, east, ticks: 30);
        Assert.Equal(getsIn, IsIn(Ann));
    }

    public void Dispose() => _raid.Dispose();

    private bool IsIn(EntityHandle character) => _raid.PositionOf(character).X > 20;

    private void Walk(int slot, int east, int ticks) =>
        _raid.Hold(slot, new Input { MoveDirection = new(east, 0) }).Step(ticks).Hold(slot, default).Step();

    private void Enter(int slot)
    {
        _raid.Hold(slot, new Input { MoveDirection = new(1, 0) });
        _raid.TicksUntil<EventPlayerEnterDoor>();
        _raid.Hold(slot, default);
    }
}
