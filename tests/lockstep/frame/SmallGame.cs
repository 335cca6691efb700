namespace Draskel.Lockstep.Tests;

/// A game without rules: tests bring their own systems.
public sealed class SmallGame(params ComponentType[] components) : GameDefinition
{
    public override Schema Schema { get; } = new SmallSchema(components);
    public override CommandRegistry Commands { get; } = new(new Dictionary<int, Func<Command>>());
    public override SystemBase[] CreateSystems(SessionConfig config) => [];
    public override SessionConfig CreateConfig() => new SmallConfig();
    public override PlayerData CreatePlayerData() => throw new NotSupportedException();
    public override void ApplyInput(Frame frame, int slot, PlayerInput input) { }

    public static TestFrame Frame(params SystemBase[] systems) => new(new SmallGame(), new SmallConfig { Seed = 7 }, systems: systems);

    private sealed class SmallSchema(ComponentType[] components) : Schema
    {
        protected override ComponentType[] GameComponents => components;
        public override int GlobalsSize => 0;
        public override void SerializeGlobals(Frame frame, FrameSerializer serializer) { }
    }
}

public sealed class SmallConfig : SessionConfig
{
    public override void Serialize(BitStream stream)
    {
        stream.Serialize(ref Seed);
        stream.Serialize(ref Map);
    }
}
