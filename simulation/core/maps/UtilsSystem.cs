namespace Draskel.Simulation;

/// <summary>Carries out small commands: they move, create or kill entities, switch walls on and off, or halt the game.</summary>
public sealed class UtilsSystem : TickSystem
{
    public override void OnInit(Frame frame) => frame.Global.DefaultDeltaTime = frame.DeltaTime;

    public override void Update(Frame frame)
    {
        foreach (var player in frame.Each<PlayerLink>())
        {
            switch (frame.GetPlayerCommand(frame.Ref<PlayerLink>(player).Player))
            {
                case SetStaticColliderStateCommand command: SwitchWall(frame, command.ColliderIndex, command.Status); break;
                case TeleportEntityCommand command: frame.Place(command.Entity, command.Position, command.Rotation); break;
                case SpawnEntityCommand command: frame.SpawnAt(command.EntityPrototype.Id, command.Position, command.Rotation); break;
                case SetPauseStatusCommand command: frame.DeltaTime = command.IsPaused ? 0 : frame.Global.DefaultDeltaTime; break;
                case UnaliveCommand command: Kill(frame, command.Entity); break;
            }
        }
    }

    /// <summary>Switches a wall on or off, but never the floor: characters stand on it.</summary>
    private static void SwitchWall(Frame frame, int index, bool isOn)
    {
        if (frame.MapAsset is not { } map || (uint)index >= (uint)map.StaticColliders.Length) return;
        if (map.StaticColliders[index].Layer == Layers.Walls) frame.Physics.SetStaticEnabled(index, isOn);
    }

    private static void Kill(Frame frame, EntityHandle character)
    {
        if (!frame.Has<PlayerLink>(character) || !frame.TryGet(character, out Health health)) return;
        frame.Signals.OnDamage(new DamageInfo { Target = character, Value = health.CurrentValue });
    }
}
