namespace Draskel.Simulation;

public static class Death
{
    /// False for what has no health, and for what is gone.
    public static bool IsDead(this Frame frame, EntityHandle entity) => frame.Has<Health>(entity) && frame.Ref<Health>(entity).IsDead;
}
