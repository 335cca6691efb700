using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Headless.Raids;

/// The game with its frames and systems, and a crowd in place of a raid: each bot brings creatures that wander about, carry things and go.
internal sealed class CrowdGame : GameDefinition
{
    private const int CreaturesOfBot = 50;

    private readonly DraskelGame _game = new();

    public override Schema Schema => _game.Schema;
    public override CommandRegistry Commands => _game.Commands;
    public override AgentEvents AgentEvents => _game.AgentEvents;
    public override SystemBase[] CreateSystems(SessionConfig config) => [.. _game.CreateSystems(config), new Arrivals(), new Walk(), new Lists()];
    public override SessionConfig CreateConfig() => _game.CreateConfig();
    public override PlayerData CreatePlayerData() => _game.CreatePlayerData();
    public override void ApplyInput(Frame frame, int slot, PlayerInput input) => _game.ApplyInput(frame, slot, input);

    private sealed class Arrivals : FreeSystem
    {
        public override void Update(Frame frame)
        {
            var wanted = ((RuntimeConfig)frame.Context.Config).MaxBots * CreaturesOfBot;
            for (var missing = wanted - frame.Count<Transform3D>(); missing > 0; missing--)
            {
                var place = new FixedVector3(frame.RNG.Next((Fixed)(-50), 50), 0, frame.RNG.Next((Fixed)(-50), 50));
                frame.Set(frame.Create(), new Transform3D { Position = place, Rotation = FixedQuaternion.Identity });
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

    /// Lists grow and end in every tick.
    private sealed class Lists : FreeSystem
    {
        public override void Update(Frame frame)
        {
            var list = frame.Heap.Allocate<EntityHandle>();
            foreach (var entity in frame.Each<Transform3D>()) frame.Heap.List(list).Add(entity);
            frame.Heap.Free(ref list);
        }
    }
}
