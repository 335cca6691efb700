namespace Draskel.Simulation;

/// <summary>Lets characters dash, and gives them their charges back with time. Dashes start and move characters on verified frames only, while the time until
/// the next charge is also counted on predicted ones.</summary>
public sealed class DashSystem : EntitySystem<Dash, Transform3D>, IAdded<Dash>
{
    public void OnAdded(Frame frame, EntityHandle entity, ref Dash dash) => dash.Init(frame, entity);

    public override void Update(Frame frame, EntityHandle entity, ref Dash dash, ref Transform3D transform)
    {
        dash.FollowArmor(frame, entity);
        if (dash.GetCurrentCooldownDash(frame, entity) > 0) dash.UpdateDashCooldown(frame, entity);
        if (!frame.IsVerified) return;

        if (dash.IsDashing) dash.DashAction(frame, entity);
        if (!frame.TryGetPlayer(entity, out var player)) return;

        ref var input = ref frame.GetPlayerInput(player);
        if (!input.DashButton.IsDown || !input.DashButton.WasPressed) return;
        var direction = input.DashDirection != default ? input.DashDirection : input.MoveDirection;
        dash.TryStartDash(frame, entity, new FixedVector3(direction.X, 0, direction.Y));
    }
}
