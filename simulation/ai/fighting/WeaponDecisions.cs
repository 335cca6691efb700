namespace Draskel.Simulation;

public sealed class HasWeapon : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) => frame.TryGetWeapon(entity, out _);
}

/// <summary>Whether the enemy's weapon winds up, or fires after that. Always false for weapons that don't wind up.</summary>
public class IsUsingWeapon : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        frame.Has<Enemy>(entity) && frame.Ref<Enemy>(entity).IsUsingWeapon;
}

/// <summary><c>IsUsingWeapon</c> under another name.</summary>
public sealed class IsWeaponFireTimer : IsUsingWeapon;

public sealed class IsReloadingWeapon : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) =>
        frame.TryGetWeapon(entity, out _) && frame.WeaponOf(entity).ReloadTimer > 0;
}
