using System.Runtime.CompilerServices;

namespace Draskel.Engine.Tests;

public class NoticeTests : FrameTest
{
    private readonly Notice<int> _notice = new();

    [Fact]
    public void Changes_made_while_it_is_told_count_from_the_next_time_on()
    {
        _notice.Subscribe(null, First);
        _notice.Subscribe(null, Second);
        _notice.Raise(1);
        Assert.Equal(["first 1", "second 1"], Told());
        _notice.Raise(2);
        Assert.Equal(["first 2", "late 2"], Told());

        void First(int value)
        {
            Story.Add($"first {value}");
            if (value > 1) return;
            _notice.Unsubscribe(Second);
            _notice.Subscribe(null, Late);
        }

        void Second(int value) => Story.Add($"second {value}");
        void Late(int value) => Story.Add($"late {value}");
    }

    [Fact]
    public void Added_twice_it_hears_twice_and_removal_takes_one()
    {
        _notice.Subscribe(null, Hear);
        _notice.Subscribe(null, Hear);
        _notice.Raise(1);
        _notice.Unsubscribe(Hear);
        _notice.Raise(2);
        Assert.Equal(["1", "1", "2"], Told());

        void Hear(int value) => Story.Add($"{value}");
    }

    [Fact]
    public void Who_listens_until_he_is_disabled_hears_once_whenever_he_is_on()
    {
        var ear = new Ear { Notice = _notice, Heard = Story };
        var node = InScene(new Node { ear });
        _notice.Raise(1);
        ear.Enabled = false;
        _notice.Raise(2);
        ear.Enabled = true;
        _notice.Raise(3);
        node.Active = false;
        _notice.Raise(4);
        node.Active = true;
        _notice.Raise(5);
        node.Destroy();
        _notice.Raise(6);
        Assert.Equal(["1", "3", "5"], Told());
    }

    private sealed class Ear : Component
    {
        public required Notice<int> Notice { get; init; }
        public required List<string> Heard { get; init; }

        protected override void OnEnabled() => Notice.Subscribe(UntilDisabled, value => Heard.Add($"{value}"));
    }

    [Fact]
    public void A_notice_that_is_never_raised_does_not_keep_the_dead()
    {
        var first = ComeAndGo();
        for (var i = 0; i < 20; i++) ComeAndGo();
        GC.Collect();
        Assert.False(first.IsAlive);

        [MethodImpl(MethodImplOptions.NoInlining)]
        WeakReference ComeAndGo()
        {
            var owner = InScene(new Node());
            _notice.Subscribe(owner, static _ => { });
            owner.Destroy();
            Frame();
            return new(owner);
        }
    }

    [Fact]
    public void The_inactive_hear_and_the_dead_do_not()
    {
        var (asleep, dead) = (InScene(new Node("asleep")), InScene(new Node("dead")));
        _notice.Subscribe(asleep, _ => Story.Add("asleep"));
        _notice.Subscribe(dead, _ => Story.Add("dead"));
        _notice.Subscribe(null, _ => throw new InvalidOperationException("Deaf."));
        _notice.Subscribe(null, _ => Story.Add("last"));
        asleep.Active = false;
        dead.Destroy();
        _notice.Raise(1);
        Assert.Equal(["asleep", "last"], Told());
        Assert.Equal(["InvalidOperationException: Deaf."], Faults());
    }

    [Fact]
    public void Boarding_is_told_to_the_zone_before_the_players()
    {
        SimulationEvents.Subscribe<string>(this, text => Story.Add($"player {text}"));
        SimulationEvents.Subscribe<string>(this, text => Story.Add($"zone {text}"), order: -10);
        SimulationEvents.Raise("boards");
        Assert.Equal(["zone boards", "player boards"], Told());
        SimulationEvents.UnsubscribeAll(this);
        SimulationEvents.Raise("boards");
        Assert.Empty(Told());
    }

    [Fact]
    public void What_a_template_wires_hears_first()
    {
        var zone = new Zone { OnEnter = { () => Story.Add("wired"), () => Story.Add("wired second") } };
        zone.OnEnter.Subscribe(this, () => Story.Add("added"));
        zone.OnEnter.Raise();
        Assert.Equal(["wired", "wired second", "added"], Told());
    }

    private sealed class Zone : Component
    {
        public SceneEvent OnEnter { get; } = new();
    }
}
