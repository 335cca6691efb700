namespace Draskel.Simulation;

/// Lets everybody hear what a player calls out.
public sealed class BarkingSystem : FreeSystem
{
    public override void Update(Frame frame)
    {
        foreach (var entity in frame.Each<PlayerLink>())
        {
            if (frame.GetPlayerCommand<BarkCommand>(frame.Ref<PlayerLink>(entity).Player) is { } bark && bark.Source == entity)
                frame.Events.PlayerBarked(entity, bark.Type);
        }
    }
}
