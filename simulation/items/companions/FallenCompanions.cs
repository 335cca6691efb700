namespace Draskel.Simulation;

internal static class FallenCompanions
{
    private const int SecondsOnTheGround = 5;

    /// Dead for long enough to be taken away.
    public static bool IsTimeUp(Frame frame, EntityHandle entity) =>
        frame.TryGet(entity, out Health health) && health.IsDead
        && frame.Number - health.LastDamageTakenFrame > SecondsOnTheGround * frame.UpdateRate;
}
