using System.Runtime.CompilerServices;

namespace Draskel.Engine.Tests;

public class NoticeTests : FrameTest
{
    readonly Notice<int> notice = new();

    [Fact]
    public void Changes_made_while_it_is_told_count_from_the_next_time_on()
    {
        notice.Subscribe(null, First);
        notice.Subscribe(null, Second);
        notice.Raise(1);
        Assert.Equal(["first 1", "second 1"], Told());
        notice.Raise(2);
        Assert.Equal(["first 2", "late 2"], Told());

        void First(int value)
        {
            Story.Add($"first {value}");
            if (value > 1) return;
            notice.Unsubscribe(Second);
            notice.Subscribe(null, Late);
        }

        void Second(int value) => Story.Add($"second {value}");
        void Late(int value) => Story.Add($"late {value}");
    }

    [Fact]
    public void Added_twice_it_hears_twice_and_removal_takes_one()
    {
        notice.Subscribe(null, Hear);
        notice.Subscribe(null, Hear);
        notice.Raise(1);
        notice.Unsubscribe(Hear);
        notice.Raise(2);
        Assert.Equal(["1", "1", "2"], Told());

        void Hear(int value) => Story.Add($"{value}");
    }

    [Fact]
    public void Who_listens_until_he_is_disabled_hears_once_whenever_he_is_on()
    {
        var ear = new Ear { Notice = notice, Heard = Story };
        var node = InScene(new Node { ear });
        notice.Raise(1);
        ear.Enabled = false;
        notice.Raise(2);
        ear.Enabled = true;
        notice.Raise(3);
        node.Active = false;
        notice.Raise(4);
        node.Active = true;
        notice.Raise(5);
        node.Destroy();
        notice.Raise(6);
        Assert.Equal(["1", "3", "5"], Told());
    }

    sealed class Ear : Component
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
            notice.Subscribe(owner, static _ => { });
            owner.Destroy();
            Frame();
            return new(owner);
        }
    }

    [Fact]
    public void The_inactive_hear_and_the_dead_do_not()
    {
        var (asleep, dead) = (InScene(new Node("asleep")), InScene(new Node("dead")));
        notice.Subscribe(asleep, _ => Story.Add("asleep"));
        notice.Subscribe(dead, _ => Story.Add("dead"));
        notice.Subscribe(null, _ => throw new InvalidOperationException("Deaf."));
        notice.Subscribe(null, _ => Story.Add("last"));
        asleep.Active = false;
        dead.Destroy();
        notice.Raise(1);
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

    sealed class Zone : Component
    {
        public SceneEvent OnEnter { get; } = new();
    }
}
