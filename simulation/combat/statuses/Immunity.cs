namespace Draskel.Simulation;

internal static class Immunity
{
    /// Who leaps, or finishes somebody off, can't be stunned, thrown or pushed.
    public static bool IsUnshakable(this Frame frame, EntityHandle entity) =>
        frame.IsDashing(entity) || frame.IsExecuting(entity);

    /// Stunned, or thrown to the ground: the hands neither shoot nor throw.
    public static bool IsShaken(this Frame frame, EntityHandle entity) =>
        (frame.TryGet(entity, out Stun stun) && stun.IsActive) || (frame.TryGet(entity, out KnockDown fall) && fall.IsActive);
}
