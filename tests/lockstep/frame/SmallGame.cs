/*
 * Supplies a bare game definition for a TestFrame, with the schema and commands of GameSchema and
 * a config and player data that add next to nothing. The static Frame hands the systems to the
 * TestFrame rather than to SmallGame, and its fixed seed lets runs repeat.
 */
namespace Draskel.Lockstep.Tests;

/// <summary>A game without rules: tests bring their own systems.</summary>
public sealed class SmallGame(params SystemBase[] systems) : SimulationDefinition
{
    public override Schema Schema => GameSchema.Instance;
    public override CommandRegistry Commands => GameSchema.Commands;
    public override SystemBase[] CreateSystems(SessionConfig config) => systems;
    public override SessionConfig CreateConfig() => new SmallConfig();
    public override PlayerData CreatePlayerData() => new SmallPlayer();
    /// <summary>
    /// Adds the input's bits to Season, so that input leaves a trace in the frame.
    /// </summary>
    public override void ApplyInput(Frame frame, int slot, PlayerInput input) => frame.Globals<FarmGlobals>().Season += (int)input.Bits;

    public static TestFrame Frame(params SystemBase[] systems) => new(new SmallGame(), new SmallConfig { Seed = 7 }, systems: systems);
}

public sealed class SmallConfig : SessionConfig
{
    public override void Serialize(BitStream stream)
    {
        stream.Serialize(ref Seed);
        stream.Serialize(ref Map);
    }
}

internal sealed class SmallPlayer : PlayerData
{
    public override void Serialize(BitStream stream) { }
}
