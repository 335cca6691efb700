namespace Draskel.Simulation;

internal static class Dashing
{
    /// A leap has a speed of its own, which nobody may change meanwhile.
    public static bool IsDashing(this Frame frame, EntityHandle entity) => frame.Has<Dash>(entity) && frame.Ref<Dash>(entity).IsDashing;
}
