/*
 * Runs three agents on one small state machine whose first action throws for one of them, and
 * checks that the other two go on and that the log gets a single line. The machine names its
 * actions by class name, Stumble and StandStill, which pass their data to the test through static
 * properties.
 */
namespace Draskel.Simulation.Tests;

public sealed class FailingAgentTests
{
    [Fact]
    public void An_agent_that_fails_costs_nobody_else_his_turn_and_is_told_once()
    {
        var errors = new List<string>();
        var assets = new AssetDatabase(GameContent.Read(GameContent.Folder, new DraskelGame()).Assets);
        // Stumble must come first: its exception then keeps the victim from reaching StandStill,
        // which shows as a count of 0.
        var state = new StateDefinition { Name = "A", Tick = ["Stumble", "StandStill"] };
        var machine = new StateMachine { Name = "m", Initial = "A", States = [state] };
        assets.Add(machine);
        machine.Loaded(assets);
        var config = new RuntimeConfig { Seed = 1, GameplaySettings = AssetGuid.Of("gameplay") };
        using var test = new TestFrame(new DraskelGame(), config, assets, [new AISystem()], log: (level, line) => errors.Add(line));
        EntityHandle[] agents = [.. Enumerable.Range(0, 3).Select(_ => test.Frame.Create())];
        foreach (var agent in agents) test.Frame.Set(agent, new HFSMAgent { State = new AgentState { Root = machine.Id } });
        // The victim is the first agent created, so a failure that ended the whole round would
        // cost the other two their turns.
        Stumble.Victim = agents[0];

        test.Step(3);

        Assert.Equal([0, 3, 3], agents.Select(agent => StandStill.Turns.GetValueOrDefault(agent)));
        // The victim has three ticks in which to fail, yet one line is logged.
        Assert.Contains("state \"A\" failed: System.InvalidOperationException: A stone", Assert.Single(errors));
    }
}

public sealed class Stumble : LeafAction
{
    public static EntityHandle Victim { get; set; }

    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (entity == Victim) throw new InvalidOperationException("A stone");
    }
}

public sealed class StandStill : LeafAction
{
    public static Dictionary<EntityHandle, int> Turns { get; } = [];

    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context) =>
        Turns[entity] = Turns.GetValueOrDefault(entity) + 1;
}
