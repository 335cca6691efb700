namespace Draskel.Simulation;

internal static class LostCompanions
{
    private const int SecondsOnTheGround = 5;

    /// <summary>Whether a companion is to be removed: its owner has left the raid, or it has been dead for long enough.</summary>
    public static bool IsLost(Frame frame, EntityHandle entity, EntityHandle owner) =>
        frame.HasLeft(owner)
        || (frame.TryGet(entity, out Health health) && health.IsDead
            && frame.Clock - health.LastDamageTakenFrame > SecondsOnTheGround * frame.UpdateRate);
}
