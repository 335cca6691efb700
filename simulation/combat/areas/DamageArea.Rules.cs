namespace Draskel.Simulation;

public partial struct DamageArea
{
    /// Hurts a last time, if it does that, and is gone.
    public void End(Frame frame, EntityHandle entity)
    {
        if (OnDestroyDamage >= 1) DamageAreaConfig.Of(frame, this).DamageTick(frame, entity, ref this, OnDestroyDamage);
        frame.Destroy(entity);
        frame.Events.DamageAreaDestroyed(entity);
    }
}
