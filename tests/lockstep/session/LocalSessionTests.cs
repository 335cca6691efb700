namespace Draskel.Lockstep.Tests;

public sealed class LocalSessionTests
{
    [Fact]
    public void Ten_thousand_ticks_allocate_nothing()
    {
        var callbacks = new Idle();
        var session = new LocalSession(new SessionArguments
        {
            Definition = new SmallGame(new Churn(), new Rain()), Config = new SmallConfig { Seed = 3 },
            Assets = new AssetDatabase(), Callbacks = callbacks,
        });
        session.Step(500);
        session.Game!.Context.Events.Published = raised => callbacks.Heard += raised.Id + 1;

        Assert.Equal(0, Garbage.Of(() => session.Step(10_000)));
        Assert.Equal(session.Game.Verified.Number - 500, callbacks.Heard);
    }

    [Fact]
    public void What_is_foreseen_does_not_happen()
    {
        var session = new LocalSession(new SessionArguments
        {
            Definition = new SmallGame(new Rain()), Config = new SmallConfig { Seed = 3 }, Assets = new AssetDatabase(), Callbacks = new Idle(),
        });
        session.Step();
        var (game, events) = (session.Game!, 0);
        game.Context.Events.Published = _ => events++;
        var now = game.Verified.Checksum();
        var ahead = game.Foresee(static frame =>
        {
            frame.Set(frame.Create(), new Well());
            frame.Events.Harvested(new Seeding { Rows = 3 }, false, "Hey");
        });
        session.DeliverEvents();
        Assert.Equal((1, 0, now, 0), (ahead.Count<Well>(), game.Verified.Count<Well>(), game.Verified.Checksum(), events));
    }

    private sealed class Idle : ISessionCallbacks
    {
        public int Heard { get; set; }

        public PlayerInput PollInput(Game game, int slot) => default;
    }

    /// <summary>Everything comes and goes: entities, components, lists, signals, events.</summary>
    private sealed class Churn : TickSystem
    {
        public override void Update(Frame frame)
        {
            for (var i = 0; i < 5; i++) frame.Set(frame.Create(), new Transform3D());
            foreach (var entity in frame.Each<Transform3D>())
            {
                if (frame.RNG.Next(0, 20) == 0) frame.Destroy(entity);
                else if (frame.RNG.Next(0, 20) == 0) frame.Set(entity, new Well());
            }

            var list = frame.Heap.Allocate<int>();
            for (var i = frame.RNG.Next(0, 40); i > 0; i--) frame.Heap.List(list).Add(i);
            frame.Heap.Free(ref list);

            var litres = 0;
            frame.Signals.OnRain(new Seeding { Rows = 3 }, ref litres);
            frame.Events.Harvested(new Seeding { Rows = (ushort)litres }, false, "Hey");
        }
    }

    private sealed class Rain : SignalSystem, ISignalOnRain, IAdded<Well>, IRemoved<Well>
    {
        public void OnRain(Frame frame, Seeding seeding, ref int litres) => litres += seeding.Rows;
        public void OnAdded(Frame frame, EntityHandle entity, ref Well well) => well.Depth = 1;
        public void OnRemoved(Frame frame, EntityHandle entity, ref Well well) => well.Depth = 0;
    }
}
