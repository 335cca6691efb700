namespace Draskel.Simulation;

/// <summary>Lets everybody hear what a player calls out, at most once a second. Players on the ground can call, too, but not players who are dead or have
/// left.</summary>
public sealed class BarkingSystem : TickSystem
{
    public override void Update(Frame frame)
    {
        foreach (var entity in frame.Each<PlayerLink, PlayerCharacter>())
        {
            var player = frame.Ref<PlayerLink>(entity).Player;
            if (frame.GetPlayerCommand<BarkCommand>(player) is not { } bark || bark.Source != entity) continue;
            ref var last = ref frame.Ref<PlayerCharacter>(entity).LastCall;
            if (frame.IsOutOfRaid(entity) || (last != 0 && frame.Clock - last < frame.UpdateRate)) continue;
            last = frame.Clock;
            frame.Events.PlayerBarked(entity, bark.Type);
        }
    }
}
