using Draskel.Lockstep;

namespace Draskel.Engine.Tests;

[Event(0)]
public partial class EventShot
{
    public EntityHandle Bullet;
}

[Event(1)]
public partial class EventHitWall
{
    public EntityHandle Bullet;
}

/// <summary>A game whose rules a test writes.</summary>
internal sealed class Yard(Action<Frame> rules) : SimulationDefinition
{
    private static readonly AssetGuid Map = AssetGuid.Of("yard");

    public override Schema Schema => GameSchema.Instance;
    public override CommandRegistry Commands => GameSchema.Commands;
    public override SystemBase[] CreateSystems(SessionConfig config) => [new Rules(rules)];
    public override SessionConfig CreateConfig() => new Config();
    public override PlayerData CreatePlayerData() => throw new NotSupportedException();
    public override void ApplyInput(Frame frame, int slot, PlayerInput input) { }

    public static void Start(Action<Frame> rules, params StaticCollider[] parts)
    {
        var assets = new AssetDatabase();
        assets.Add(new MapAsset { Name = "yard", SceneName = "test yard", StaticColliders = parts });
        SessionRunner.StartLocal(new SessionArguments
        {
            Definition = new Yard(rules), Config = new Config { Map = Map }, Assets = assets, Callbacks = Sessions.Callbacks,
        });
    }

    /// <summary>Creates an entity at a place, shown by a template.</summary>
    public static EntityHandle Put(Frame frame, string template, FixedVector3 at = default)
    {
        var entity = frame.Create();
        frame.Set(entity, new Transform3D { Position = at });
        frame.Set(entity, new View { Template = AssetGuid.Of(template) });
        return entity;
    }

    private sealed class Config : SessionConfig
    {
        public override void Serialize(BitStream stream)
        {
            stream.Serialize(ref Seed);
            stream.Serialize(ref Map);
        }
    }

    private sealed class Rules(Action<Frame> rules) : TickSystem
    {
        public override void OnInit(Frame frame) => frame.Map = frame.Context.Config.Map;
        public override void Update(Frame frame) => rules(frame);
    }
}
