namespace Draskel.Simulation;

public partial struct DamageArea
{
    /// Removes the area. One with `OnDestroyDamage` hurts a last time first.
    public void End(Frame frame, EntityHandle entity)
    {
        if (OnDestroyDamage >= 1) DamageAreaConfig.Of(frame, this).DamageTick(frame, entity, ref this, OnDestroyDamage);
        frame.Destroy(entity);
        frame.Events.DamageAreaDestroyed(entity);
    }
}
