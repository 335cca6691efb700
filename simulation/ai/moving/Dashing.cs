namespace Draskel.Simulation;

internal static class Dashing
{
    /// <summary>Whether the character dashes. <c>ResetMoveSpeed</c> and <c>Strafe</c> leave its speed alone until the dash ends.</summary>
    public static bool IsDashing(this Frame frame, EntityHandle entity) => frame.Has<Dash>(entity) && frame.Ref<Dash>(entity).IsDashing;
}
