namespace Draskel.Simulation;

public partial struct DamageArea
{
    /// <summary>Removes the area. With <c>OnDestroyDamage</c> it first hurts everybody inside a last time.</summary>
    public void End(Frame frame, EntityHandle entity)
    {
        if (OnDestroyDamage >= 1) DamageAreaConfig.Of(frame, this).DamageTick(frame, entity, ref this, OnDestroyDamage);
        frame.Destroy(entity);
        frame.Events.DamageAreaDestroyed(entity);
    }
}
