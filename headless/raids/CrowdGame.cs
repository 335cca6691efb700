using Draskel.Lockstep;

namespace Draskel.Headless.Raids;

/// A raid's load without its rules: walkers that come, carry things and go, as many as a full raid has.
internal sealed class CrowdGame : GameDefinition
{
    public override Schema Schema { get; } = new CrowdSchema();
    public override CommandRegistry Commands { get; } = new(new Dictionary<int, Func<Command>>());
    public override SystemBase[] CreateSystems(SessionConfig config) => [new MapEntitySystem(), new PlayerConnectionSystem(), new Arrivals(), new Walk(), new Pockets()];
    public override SessionConfig CreateConfig() => new CrowdConfig();
    public override PlayerData CreatePlayerData() => throw new NotSupportedException();
    public override void ApplyInput(Frame frame, int slot, PlayerInput input) { }

    private sealed class CrowdSchema : Schema
    {
        protected override ComponentType[] GameComponents => [];
        public override int GlobalsSize => 8;
        public override void SerializeGlobals(Frame frame, FrameSerializer serializer) { }
    }

    private sealed class Arrivals : FreeSystem
    {
        public override void Update(Frame frame)
        {
            while (frame.Count<Transform3D>() < 400)
            {
                var entity = frame.Create();
                var place = new FixedVector3(frame.RNG.Next((Fixed)(-50), 50), 0, frame.RNG.Next((Fixed)(-50), 50));
                frame.Set(entity, new Transform3D { Position = place, Rotation = FixedQuaternion.Identity });
            }
        }
    }

    private sealed class Walk : EntitySystem<Transform3D>
    {
        public override void Update(Frame frame, EntityHandle entity, ref Transform3D transform)
        {
            var step = new FixedVector3(frame.RNG.Next((Fixed)(-4), 4), 0, frame.RNG.Next((Fixed)(-4), 4)) * frame.DeltaTime;
            transform.Position += step;
            transform.Rotation = FixedQuaternion.LookRotation(step);
            if (frame.RNG.Next(0, 600) == 0) frame.Destroy(entity);
        }
    }

    private sealed class Pockets : FreeSystem
    {
        public override void Update(Frame frame)
        {
            var things = frame.Heap.Allocate<EntityHandle>();
            foreach (var entity in frame.Each<Transform3D>()) frame.Heap.List(things).Add(entity);
            ref var kept = ref frame.Globals<HeapList<EntityHandle>>();
            frame.Heap.Free(ref kept);
            kept = things;
        }
    }
}

internal sealed class CrowdConfig : SessionConfig
{
    public override void Serialize(BitStream stream)
    {
        stream.Serialize(ref Seed);
        stream.Serialize(ref Map);
    }
}
