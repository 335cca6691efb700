namespace Draskel.Simulation;

internal static class Immunity
{
    /// The character dashes or finishes somebody off, and can't be stunned, thrown or pushed.
    public static bool IsUnshakable(this Frame frame, EntityHandle entity) =>
        frame.IsDashing(entity) || frame.IsExecuting(entity);

    /// The character is stunned or thrown to the ground, and can neither shoot nor throw.
    public static bool IsShaken(this Frame frame, EntityHandle entity) =>
        (frame.TryGet(entity, out Stun stun) && stun.IsActive) || (frame.TryGet(entity, out KnockDown fall) && fall.IsActive);
}
