namespace Draskel.Simulation;

internal static class Dashing
{
    /// <summary>Whether the agent dashes. Until its dash ends, nothing else may change its speed.</summary>
    public static bool IsDashing(this Frame frame, EntityHandle entity) => frame.Has<Dash>(entity) && frame.Ref<Dash>(entity).IsDashing;
}
