using Draskel.Lockstep;

namespace Draskel.Benchmarks;

/// <summary>A game without rules, for measuring <c>lockstep</c> alone.</summary>
internal sealed class EmptyGame : SimulationDefinition
{
    public override Schema Schema { get; } = new EmptySchema();
    public override CommandRegistry Commands { get; } = new(new Dictionary<int, Func<Command>>());
    public override SystemBase[] CreateSystems(SessionConfig config) => [];
    public override SessionConfig CreateConfig() => new EmptyConfig();
    public override PlayerData CreatePlayerData() => throw new NotSupportedException();
    public override void ApplyInput(Frame frame, int slot, PlayerInput input) { }

    public static TestFrame Frame(MapAsset map, params SystemBase[] systems)
    {
        var assets = new AssetDatabase();
        assets.Add(map);
        return new TestFrame(new EmptyGame(), new EmptyConfig { Map = map.Id }, assets, systems);
    }

    private sealed class EmptySchema : Schema
    {
        protected override ComponentType[] GameComponents => [];
        public override int GlobalsSize => 0;
        public override void SerializeGlobals(Frame frame, FieldVisitor serializer) { }
    }

    private sealed class EmptyConfig : SessionConfig
    {
        public override void Serialize(BitStream stream) => stream.Serialize(ref Map);
    }
}
