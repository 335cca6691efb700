using Draskel.Lockstep;

namespace Draskel.Engine.Tests;

/// <summary>Entities of a small raid, and the nodes that show them. A frame of <c>Tick</c> seconds runs one tick.</summary>
public class ViewTests : FrameTest
{
    private const float Tick = 1f / 60 + .0001f;

    private static List<string> _told = [];

    public ViewTests() => _told = Story;

    [Fact]
    public void Two_hundred_views_follow_their_entities_without_garbage()
    {
        Yard.Start(frame =>
        {
            if (frame.Number == 1) for (var i = 0; i < 200; i++) Yard.Put(frame, "test crate", new(i, 0, 0));
            foreach (var entity in frame.Each<Transform3D>()) frame.Ref<Transform3D>(entity).Position.Z += Fixed.FromRaw(65536 / 64);
        });
        Frame(100, Tick);
        var views = Scenes.FindAll<EntityView>();
        Assert.Equal(200, views.Length);
        Assert.All(views, view => Assert.Same(view, EntityViews.Find(view.Entity)));

        Assert.Equal(0, Garbage.Of(() => Frame(28, Tick)));
        var way = SessionRunner.Default!.Game!.Verified.Number / 64f;
        Assert.All(views, view => Assert.InRange(view.Node.Position.Z, way - 1 / 32f, way));
    }

    [Fact]
    public void A_walk_is_smooth_and_a_door_leaves_no_smear()
    {
        EntityHandle walker = default;
        Yard.Start(frame =>
        {
            if (frame.Number == 1) walker = Yard.Put(frame, "test crate");
            frame.Ref<Transform3D>(walker).Position.X += frame.Number == 20 ? 30 : 1;
        });
        var places = new List<float>();
        for (var i = 0; i < 60; i++)
        {
            Frame(1, Tick / 2);
            if (EntityViews.Find(walker) is { } view) places.Add(view.Node.Position.X);
        }
        var steps = places.Zip(places.Skip(1), (one, next) => next - one).ToList();
        var door = Assert.Single(steps, step => step > 1.1f);
        Assert.True(door >= 29);
        Assert.True(steps.Count(step => step is > .4f and < .6f) > 50, string.Join(" ", steps));
    }

    [Fact]
    public void A_projectile_hears_its_own_shot_and_its_own_end()
    {
        EntityHandle bullet = default;
        Yard.Start(frame =>
        {
            if (frame.Number == 2) frame.Events.Shot(bullet = Yard.Put(frame, "test bullet", new(3, 0, 0)));
            if (frame.Number != 4) return;
            frame.Events.HitWall(bullet);
            frame.Destroy(bullet);

            // Another projectile appears in the same tick in which the first one ends.
            frame.Events.Shot(Yard.Put(frame, "test bullet", new(5, 0, 0)));
        });
        Frame(5, Tick);
        Assert.Equal(["bound", "started at 3", "shot at 3", "bound", "started at 5", "hit at 3", "shot at 5", "gone from 3"], Told());
        Assert.Single(Scenes.FindAll<Bullet>());
    }

    [Fact]
    public void A_listener_that_writes_into_the_raid_is_found_out()
    {
        SimulationEvents.Subscribe<EventShot>(this,
            shot => SessionRunner.Default!.Game!.Verified.Ref<Transform3D>(shot.Bullet).Position.X = 7);
        Yard.Start(frame =>
        {
            if (frame.Number == 2) frame.Events.Shot(Yard.Put(frame, "test crate"));
        });
        Frame(5, Tick);
        Assert.Contains("tick 2 has changed the raid", Assert.Single(Faults()));
    }

    [Fact]
    public void A_session_may_be_restarted_by_whoever_hears_its_events()
    {
        var starts = 0;
        InScene(new Node { new Diary(Story) });
        SimulationEvents.Subscribe<EventShot>(this, shot =>
        {
            Story.Add($"shot in {starts}");
            if (starts == 1) Start();
        });
        SimulationEvents.Subscribe<EventHitWall>(this, _ => Story.Add("must never be told"));
        Start();
        var first = SessionRunner.Default!.Game!;
        Assert.Equal(["start 1"], Told());
        Frame(1, Tick);
        Assert.Equal(["game started at 0", "tick 1", "update", "shot in 1", "start 2", "game over"], Told());
        Assert.Empty(Scenes.FindAll<EntityView>());
        Assert.True(first.Verified.IsGone);

        Frame(1, Tick);
        Assert.Equal(["game started at 0", "tick 1", "update", "shot in 2"], Told());
        Assert.Single(Scenes.FindAll<EntityView>());

        void Start()
        {
            Story.Add($"start {++starts}");
            Yard.Start(frame =>
            {
                if (frame.Number != 1) return;
                frame.Events.Shot(Yard.Put(frame, "test crate"));
                if (starts == 1) frame.Events.HitWall(default);
            });
        }
    }

    /// <summary>If two sessions shared a map's scene, the triggers fired in the first would stay fired in the second.</summary>
    [Fact]
    public void Every_session_gets_the_scene_of_its_map_anew()
    {
        Scenes.KeepAlive(InScene(new Node { new Traveller(Story) }));
        Scenes.ActiveChanged.Subscribe(this, () => Story.Add($"{Scenes.Active} active"));
        Yard.Start(_ => { });
        Frame(3, Tick);
        Assert.Equal(["load", "loaded", "test yard active"], Told());
        var ground = Scenes.FindNode("ground");

        Yard.Start(_ => { });
        Frame(3, Tick);
        Assert.Equal(["load", "loaded", "unload", "unloaded", "test yard active"], Told());
        Assert.False(ground.Alive());
        Assert.True(Scenes.FindNode("ground").Alive());
    }

    /// <summary>A map that arrives during a session opens no scene: its sender could give it the name of any scene of the program.</summary>
    [Fact]
    public void A_map_that_comes_while_the_session_runs_opens_no_scene()
    {
        Scenes.KeepAlive(InScene(new Node { new Traveller(Story) }));
        Yard.Start(static frame =>
        {
            var sent = new MapAsset { Name = "sent", SceneName = "test yard" };
            if (frame.Number == 2 && frame.Context.Assets.Add(sent)) frame.Map = sent.Id;
        });
        Frame(1, Tick);
        Assert.Equal(["load", "loaded"], Told());
        Frame(3, Tick);
        Assert.Equal((AssetGuid.Of("sent"), 0), (SessionRunner.Default!.Game!.Verified.Map, Told().Length));
    }

    [Template("test crate")]
    private static Node Crate() => new("crate") { new EntityView() };

    [Template("test bullet")]
    private static Node BuildBullet() => new("bullet") { new EntityView(), new Bullet() };

    [Scene("test yard")]
    private static Node Ground() => new() { new Node("ground") };

    private sealed class Diary(List<string> story) : SessionCallbacks
    {
        protected override void OnGameStarted(Game game) => story.Add($"game started at {game.Verified.Number}");
        protected override void OnSimulated(Game game) => story.Add($"tick {game.Verified.Number}");
        protected override void OnViewUpdate(Game game) => story.Add("update");
        protected override void OnGameDestroyed(Game game) => story.Add("game over");
    }

    private sealed class Traveller(List<string> story) : SessionCallbacks
    {
        protected override void OnSceneLoadBegun() => story.Add("load");
        protected override void OnSceneLoadDone() => story.Add("loaded");
        protected override void OnSceneUnloadBegun() => story.Add("unload");
        protected override void OnSceneUnloadDone() => story.Add("unloaded");
    }

    private sealed class Bullet : Component
    {
        private EntityView _view = null!;

        protected override void OnCreated()
        {
            _view = Node.Get<EntityView>()!;
            _view.Instantiated.Subscribe(this, _ => _told.Add("bound"));
            _view.Destroyed.Subscribe(this, () => _told.Add($"gone from {Node.Position.X}"));
            SimulationEvents.Subscribe<EventShot>(this, shot => Tell(shot.Bullet, "shot"));
            SimulationEvents.Subscribe<EventHitWall>(this, hit => Tell(hit.Bullet, "hit"));
        }

        protected override void OnStarted() => _told.Add($"started at {Node.Position.X}");

        private void Tell(EntityHandle bullet, string what)
        {
            if (bullet == _view.Entity) _told.Add($"{what} at {Node.Position.X}");
        }
    }
}
