namespace Draskel.Simulation;

public sealed class HasWeapon : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) => frame.TryGetWeapon(entity, out _);
}

/// An enemy winds up or fires.
public class IsUsingWeapon : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        frame.Has<Enemy>(entity) && frame.Ref<Enemy>(entity).IsUsingWeapon;
}

/// `IsUsingWeapon` under another name.
public sealed class IsWeaponFireTimer : IsUsingWeapon;

public sealed class IsReloadingWeapon : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        frame.TryGetWeapon(entity, out _) && frame.WeaponOf(entity).ReloadTimer > 0;
}
