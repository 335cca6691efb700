namespace Draskel.Simulation;

internal static class Immunity
{
    /// <summary>Whether the character can't be stunned, thrown or pushed, because it dashes or finishes off an opponent.</summary>
    public static bool IsUnshakable(this Frame frame, EntityHandle entity) =>
        frame.IsDashing(entity) || frame.IsExecuting(entity);

    /// <summary>The character is stunned or thrown to the ground, and can neither shoot nor throw.</summary>
    public static bool IsShaken(this Frame frame, EntityHandle entity) =>
        (frame.TryGet(entity, out Stun stun) && stun.IsActive) || (frame.TryGet(entity, out KnockDown fall) && fall.IsActive);
}
