using System.Numerics;

namespace Draskel.Engine.Tests.Triggers;

public sealed class ContactTests : FrameTest
{
    private readonly Node _player;

    public ContactTests() => _player = InScene(new Node("player")
    {
        // The player's body, and a trigger such as the one that finds players whom he can help up.
        Tag = "Player", Components =
        {
            new Collider { Shape = Shape.Capsule, Centre = new(0, 1, 0), Height = 2 }, new Collider { Trigger = true }, new Feeler(Story),
        },
    });

    [Fact]
    public void Two_nodes_make_one_contact_and_both_are_told_once()
    {
        Zone("zone", new(5, 0, 0));
        Frame();
        Assert.Empty(Told());
        _player.Position = new(5, 0, 0);
        Frame(3);
        Assert.Equal(["player + zone", "zone + player"], Told());
        Assert.Equal("zone", Assert.Single(_player.Get<Collider>()!.Contacts).Node.Name);
        _player.Position = default;
        Frame(3);
        Assert.Equal(["player - zone", "zone - player"], Told());
        Assert.Empty(_player.Get<Collider>()!.Contacts);
    }

    [Fact]
    public void Leaving_is_told_before_entering()
    {
        Zone("here", default);
        Zone("there", new(5, 0, 0));
        Frame();
        Told();
        _player.Position = new(5, 0, 0);
        Frame();
        Assert.Equal(["player - here", "here - player", "player + there", "there + player"], Told());
    }

    /// <summary>A contact ends when one of the two objects vanishes. Otherwise, the button for opening a container would stay when the container has
    /// gone.</summary>
    [Theory]
    [InlineData("destroyed")]
    [InlineData("deactivated")]
    [InlineData("parent deactivated")]
    [InlineData("disabled")]
    [InlineData("parent destroyed")]
    public void Whoever_vanishes_is_let_go(string how)
    {
        var zone = Zone("zone", default);
        Frame();
        Told();
        switch (how)
        {
            case "destroyed": zone.Destroy(); break;
            case "deactivated": zone.Active = false; break;
            case "parent deactivated": zone.Parent!.Active = false; break;
            case "disabled": zone.Get<Collider>()!.Enabled = false; break;
            case "parent destroyed": zone.Parent!.Destroy(); break;
        }
        Frame(2);
        string[] left = ["player - zone", "zone - player"];
        Assert.Equal(how == "disabled" ? left : [.. left, "zone disabled"], Told());
        Assert.Empty(_player.Get<Collider>()!.Contacts);
    }

    [Fact]
    public void A_zone_may_remove_itself_when_it_is_entered()
    {
        var mine = Zone("mine", default);
        mine.Get<Feeler>()!.WhenEntered = mine.Destroy;
        Frame(2);
        Assert.Equal(["player + mine", "mine + player", "player - mine", "mine - player", "mine disabled"], Told());
    }

    [Fact]
    public void Only_players_move_into_others_but_also_into_each_other()
    {
        Zone("one", new(9, 0, 0));
        Zone("other", new(9, 0, 0));
        InScene(new Node("mate") { Tag = "Player", Components = { new Collider { Trigger = true }, new Feeler(Story) } });
        Frame(2);
        Assert.Equal(["player + mate", "mate + player"], Told());
    }

    /// <summary>The zone is 2 units wide, the other shape 1. The numbers say where the other shape is, and by how much it is turned.</summary>
    [Theory]
    [InlineData(Shape.Box, Shape.Sphere, 1.45f, 0, 0, 0, true)]
    [InlineData(Shape.Box, Shape.Sphere, 1.55f, 0, 0, 0, false)]
    [InlineData(Shape.Box, Shape.Sphere, 1.4f, 0, 1.4f, 0, false)]    // past the corner
    [InlineData(Shape.Box, Shape.Sphere, 1.3f, 0, 1.3f, 0, true)]
    [InlineData(Shape.Box, Shape.Box, 1.6f, 0, 0, 0, false)]
    [InlineData(Shape.Box, Shape.Box, 1.6f, 0, 0, 45, true)]
    [InlineData(Shape.Box, Shape.Box, 1.6f, 0, 1.6f, 45, false)]
    [InlineData(Shape.Sphere, Shape.Sphere, 1.45f, 0, 0, 0, true)]
    [InlineData(Shape.Sphere, Shape.Sphere, 1.1f, 0, 1.1f, 0, false)]
    [InlineData(Shape.Sphere, Shape.Capsule, 0, 2.4f, 0, 0, true)]    // three high
    [InlineData(Shape.Sphere, Shape.Capsule, 0, 2.6f, 0, 0, false)]
    [InlineData(Shape.Box, Shape.Capsule, 2.4f, 0, 0, 0, false)]
    [InlineData(Shape.Box, Shape.Capsule, 0, 2.4f, 0, 0, true)]
    public void Shapes_touch_where_they_meet(Shape zone, Shape thing, float x, float y, float z, float yaw, bool touches)
    {
        _player.Destroy();
        InScene(new Node("zone") { Components = { new Collider { Shape = zone, Size = new(2), Radius = 1, Trigger = true } } });
        var guest = InScene(new Node("guest")
        {
            Tag = "Player", LocalPosition = new(x, y, z), LocalEuler = new(0, yaw, 0),
            Components = { new Collider { Shape = thing, Height = 3 } },
        });
        Frame();
        Assert.Equal(touches, guest.Get<Collider>()!.Contacts.Count == 1);
    }

    private Node Zone(string name, Vector3 at)
    {
        var zone = new Node(name)
        {
            LocalPosition = at, Components = { new Collider { Size = new(2), Trigger = true }, new Feeler(Story) },
        };
        InScene(new Node("holder") { zone });
        return zone;
    }

    private sealed class Feeler(List<string> story) : Component
    {
        public Action? WhenEntered;

        protected override void OnTriggerEntered(Collider other)
        {
            story.Add($"{Node.Name} + {other.Node.Name}");
            WhenEntered?.Invoke();
        }

        protected override void OnTriggerLeft(Collider other) => story.Add($"{Node.Name} - {other.Node.Name}");
        protected override void OnDisabled() => story.Add($"{Node.Name} disabled");
    }
}
