/*
 * Checks the state machine engine by running tiny machines whose actions and conditions write
 * numbers into one shared diary, so that a string such as "6 7 2" shows what ran and in which
 * order. Play loads a machine and hands the assets to a Player, which creates one Walker and
 * starts it. Turn raises an event if it is given one, updates once and takes the diary; Take
 * empties it for the next check. Note and Ask are the action and the condition that the machines'
 * texts name.
 */
namespace Draskel.Lockstep.Tests;

/// <summary>Tests small state machines that write down what they do.</summary>
public sealed class BehaviourTests
{
    /// <summary>
    /// Static, because Note and Ask are named in texts and get no reference to a test. xUnit runs
    /// the tests of one class one after another, so their numbers don't mix here.
    /// </summary>
    private static readonly List<string> Diary = [];

    [Fact]
    public void Groups_enter_from_outside_in_and_leave_from_inside_out()
    {
        using var play = Play(
            new StateMachine
            {
                Name = "m",
                Initial = "Group",
                Any = ["event Stop -> End"],
                States =
                [
                    new StateDefinition
                    {
                        Name = "Group", Label = "BUSY", Enter = ["Note(Number=1)"], Tick = ["Note(Number=2)"], Exit = ["Note(Number=3)"],
                        States =
                        [
                            new StateDefinition
                            {
                                Name = "First", Enter = ["Note(Number=4)"], Tick = ["Note(Number=5)"],
                                Exit = ["Note(Number=6)"], Next = ["event Go -> Second"],
                            },
                            new StateDefinition
                            {
                                Name = "Second", Label = "OWN", Enter = ["Note(Number=7)"],
                                Next = ["event Go -> Second"], Exit = ["Note(Number=8)"],
                            },
                        ],
                    },
                    new StateDefinition { Name = "End", Label = "END", Enter = ["Note(Number=9)"] },
                ],
            });

        Assert.Equal("1 4", play.Take());
        Assert.Equal("2 5", play.Turn());
        Assert.Equal("BUSY", play.Label);
        // Leaves First (6), enters Second (7) and then ticks in the new state, where only Group
        // has a Tick (2). Group itself stays active, or 3 and 1 would show up.
        Assert.Equal("6 7 2", play.Turn("Go"));
        Assert.Equal("8 7 2", play.Turn("Go")); // a state that names itself is left and entered
        Assert.Equal(("OWN", 7), (play.Label, play.Step?.Number)); // several states have this step, each with its own number
        Assert.Equal("2", play.Turn()); // the event is gone, used or not
        // Stop is in Any, so it works from within the group: Second (8) is left before Group (3),
        // then End is entered (9). No 2 follows, since Group is over when the ticks run.
        Assert.Equal("8 3 9", play.Turn("Stop"));
        Assert.Equal("", play.Turn("Stop")); // ways to where the agent already is don't count
    }

    [Fact]
    public void Conditions_stop_as_soon_as_the_answer_is_known()
    {
        using var play = Play(
            new StateMachine
            {
                Name = "m",
                Initial = "A",
                Words = new() { ["Both"] = "(Ask(Number=1, Answer=false) or Ask(Second))", ["Second"] = "Number=2, Answer=true" },
                States =
                [
                    new StateDefinition
                    {
                        Name = "A", Next = ["Both and not Ask(Number=3, Answer=true) and Ask(Number=4, Answer=true) -> B", "always -> B"],
                    },
                    new StateDefinition { Name = "B", Next = ["Ask(Number=5, Answer=$Yes) -> initial"] },
                ],
            });

        // Ask 1 is false, so the "or" needs Ask 2. Ask 3 is true and its "not" makes the whole
        // false, so Ask 4 isn't asked. The second way then leads to B, whose own condition waits
        // for the next turn, or a 5 would follow.
        Assert.Equal("1 2 3", play.Turn());
        Assert.Equal("5", play.Turn());
        Assert.Equal("A", play.StateName);
    }

    /// <summary>
    /// The words become an Enter action if there is no way or if they hold a bracket; otherwise
    /// they just label the case. So "Gone" tests the way alone, and the last case needs both, as
    /// its two Seconds contradict each other.
    /// </summary>
    [Theory]
    [InlineData("Nowhere", "always -> Nowhere", "there is no state \"Nowhere\"")]
    [InlineData("Notes(Number=1)", null, "Did you mean \"Note\"?")]
    [InlineData("Note(Nummer=1)", null, "Did you mean \"Number\"?")]
    [InlineData("Note(Number=1.5)", null, "takes a whole number")]
    [InlineData("Note(Number=$Key)", null, "never read from a configuration")]
    [InlineData("Gone", "event Gone -> A", "agents are never told \"Gone\"")]
    [InlineData("bracket", "(Ask or Ask -> A", "a bracket isn't closed")]
    [InlineData("Note(Number=1, Seconds=2)", "Ask(Seconds=3) -> A", "Seconds is 3 here and 2 in Note of the same state")]
    public void A_misspelt_word_is_told_with_what_to_do(string words, string? way, string advice)
    {
        var machine = new StateMachine
        {
            Name = "m", Initial = "A", States =
            [
                new StateDefinition { Name = "A", Enter = way == null || words.Contains('(') ? [words] : [], Next = way == null ? [] : [way] },
            ],
        };
        machine.Loaded(new AssetDatabase { AgentEvents = new AgentEvents("Go") });
        Assert.Contains(machine.Faults, fault => fault.ToString().Contains(advice));
    }

    private static Player Play(StateMachine machine)
    {
        var assets = new AssetDatabase { AgentEvents = new AgentEvents("Stop", "Go") };
        assets.Add(machine);
        assets.Add(new AgentConfig { Name = "c", Values = new() { ["Yes"] = "true" } });
        assets.FinishLoading();
        Assert.Empty(machine.Faults);
        return new Player(assets);
    }

    private sealed class Player : IDisposable
    {
        private readonly TestFrame _test;
        private readonly EntityHandle _agent;

        public Player(AssetDatabase assets)
        {
            // Drops what an earlier test left. This has to come before Start, whose entries wait
            // for the first Take or Turn.
            Diary.Clear();
            _test = new TestFrame(new SmallGame(), new SmallConfig(), assets, []);
            _agent = _test.Frame.Create();
            _test.Frame.Set(_agent, new Walker { Machine = new AgentState { Root = AssetGuid.Of("m"), Config = AssetGuid.Of("c") } });
            Behaviour<Walker>.Start(_test.Frame, _agent);
        }

        public string Label => Behaviour<Walker>.Label(_test.Frame, _agent);
        public string StateName => Behaviour<Walker>.StateName(_test.Frame, _agent);

        public Note? Step => Behaviour<Walker>.Find<Note>(_test.Frame, _agent);

        public string Turn(string? told = null)
        {
            if (told != null) Behaviour<Walker>.Raise(_test.Frame, _agent, told);
            Behaviour<Walker>.Update(_test.Frame, _agent);
            return Take();
        }

        public string Take()
        {
            var all = string.Join(' ', Diary);
            Diary.Clear();
            return all;
        }

        public void Dispose() => _test.Dispose();
    }

    internal static void Write(int number) => Diary.Add($"{number}");
}

public sealed partial class WalkerPrototype : IAgentPrototype
{
    AssetGuid IAgentPrototype.Machine => Machine?.Root ?? default;
    public AssetGuid Config => Machine?.Config ?? default;
}

[Component]
public partial struct Walker : IAgent<Walker>
{
    public AgentState Machine;

    public static ref AgentState State(ref Walker agent) => ref agent.Machine;
}

public sealed class Note : LeafAction
{
    public int Number;
    [SameInState] public int Seconds;

    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context) => BehaviourTests.Write(Number);
}

public sealed class Ask : Condition
{
    public int Number;
    /// <summary>
    /// Takes a value written in the text or, as with $Yes, a key that is looked up in the agent's
    /// config. A plain int such as Number can't take a key.
    /// </summary>
    public Param<Bool32> Answer;
    [SameInState] public int Seconds;

    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        // Writes before it answers, so that a number missing from the diary proves that the
        // condition wasn't asked.
        BehaviourTests.Write(Number);
        return Answer.Resolve(context);
    }
}
