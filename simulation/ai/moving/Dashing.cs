namespace Draskel.Simulation;

internal static class Dashing
{
    /// <summary>While an agent dashes, nothing else may change its speed.</summary>
    public static bool IsDashing(this Frame frame, EntityHandle entity) => frame.Has<Dash>(entity) && frame.Ref<Dash>(entity).IsDashing;
}
