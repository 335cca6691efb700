using System.Numerics;

namespace Draskel.Engine.Tests;

public class SceneTests : FrameTest
{
    /// <summary>What a player sees of a start, and of every "Try again" after it.</summary>
    [Fact]
    public void The_start_scene_loads_the_main_scene_behind_a_bar_and_reloads_without_growing()
    {
        var sizes = new List<int>();
        for (var i = 0; i < 20; i++)
        {
            Scenes.Load("test start");
            Frame();
            var splash = Scenes.Find<Splash>()!;
            while (!splash.Loading!.Done) Frame();
            Frame(2);
            Assert.Equal([0, .5f, 1], splash.Seen.Distinct().Order());
            Assert.Equal(i + 1, Scenes.Find<Kept>()!.Starts);
            sizes.Add(Scenes.FindAll<Component>(inactive: true).Length);
        }
        Assert.Equal([4], sizes.Distinct());
    }

    [Fact]
    public void The_old_scene_has_let_go_before_the_new_one_is_created()
    {
        Scenes.ActiveChanged.Subscribe(this, () => Story.Add($"{Scenes.Active} active, gate there: {Scenes.FindNode("gate").Alive()}"));
        Scenes.Load("test map");
        Frame();
        InScene(new Node("old") { new Witness(Story) });
        Scenes.KeepAlive(InScene(new Node("kept") { new Witness(Story) }));
        Scenes.Load("test map");
        Frame();
        Assert.Equal(
        [
            "test map active, gate there: True", "old created", "old enabled", "kept created", "kept enabled",
            "old disabled", "old destroyed", "test map active, gate there: True", "kept started",
        ], Told()[..9]);
        Assert.Null(Scenes.FindNode("old"));
    }

    [Fact]
    public void A_copy_has_the_pose_and_switches_of_the_original_and_references_of_its_own()
    {
        var original = Content.New("test door", position: new(4, 0, 0));
        var door = original.Get<Door>()!;
        door.Lock.Active = false;
        door.Lock.LocalPosition = new(0, 1, 0);
        door.Key = 7;
        original.Add(new Witness(Story));

        var copy = original.Copy(position: new(9, 0, 0)).Get<Door>()!;
        Assert.Equal((7, new(9, 0, 0)), (copy.Key, copy.Node.Position));
        Assert.Equal((false, new(9, 1, 0)), (copy.Lock.Active, copy.Lock.Position));
        Assert.NotSame(door.Lock, copy.Lock);
        Assert.Same(copy.Node, copy.Lock.Parent);
        Assert.Single(copy.Node.Components);

        original.ResetPose();
        Assert.Equal(new(4, 2, 0), door.Lock.Position);
    }

    [Fact]
    public void A_template_that_forgets_a_field_is_told_which() =>
        Assert.Equal(["door/lock: Door.Lock is empty"], TemplateCheck.EmptyFields(Content.Build("test door")));

    [Fact]
    public void Unknown_names_say_what_to_do()
    {
        var error = Assert.Throws<ArgumentException>(() => Content.New("Dor"));
        Assert.Contains("[Template(\"Dor\")]", error.Message);
        Scenes.Load("test nowhere");
        Frame();
        Assert.Contains("test nowhere", Assert.Single(Faults()));
    }

    [Scene("test start")]
    private static Node Start() => new() { new Node("splash") { new Splash() }, new Node("save") { new Kept() } };

    [Scene("test main")]
    private static Node Stash() => new() { new Node("stash") { new Screen() }, new Node("map") { Components = { new Screen() }, Active = false } };

    [Scene("test map")]
    private static Node Map() => new() { new Node("gate") };

    [Prepares("test main")]
    private static void ReadSounds() => Splash.Wait();

    [Prepares("test main")]
    private static void ReadPictures() => Splash.Wait();

    [Template("test door")]
    private static Node BuildDoor()
    {
        var latch = new Node("lock") { LocalPosition = new Vector3(0, 2, 0), Components = { new Door() } };
        return new Node("door") { Components = { new Door { Lock = latch } }, Children = { latch } };
    }

    private sealed class Door : Component
    {
        public Node Lock { get; set; } = null!;
        public int Key;

        protected override void CopyFrom(Component original) => Key = ((Door)original).Key;
    }

    private sealed class Screen : Component;

    /// <summary>Only the first instance survives. The copies that later starts create destroy themselves.</summary>
    private sealed class Kept : Component
    {
        private static Kept? _instance;

        public int Starts = 1;

        protected override void OnCreated()
        {
            if (_instance.Alive())
            {
                _instance.Starts++;
                Node.Destroy();
                return;
            }
            _instance = this;
            Scenes.KeepAlive(Node);
        }
    }

    private sealed class Splash : Component
    {
        private static readonly SemaphoreSlim Work = new(0);

        public readonly List<float> Seen = [];
        public SceneLoading? Loading;

        public static void Wait() => Work.Wait();

        protected override void OnStarted() => Loading = Scenes.LoadAsync("test main", add: true);

        /// <summary>Lets each step of loading end only after the bar has shown the progress before it.</summary>
        protected override void OnFrame()
        {
            var shown = Loading!.Progress;
            if (shown < 1 && !Seen.Contains(shown)) Work.Release();
            Seen.Add(shown);
        }
    }
}
