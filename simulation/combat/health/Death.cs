namespace Draskel.Simulation;

public static class Death
{
    /// False for what has no health, and for what is gone.
    public static bool IsDead(this Frame frame, EntityHandle entity) => frame.Has<Health>(entity) && frame.Ref<Health>(entity).IsDead;

    /// Dead, and not getting up again.
    public static bool IsDeadForGood(this Frame frame, EntityHandle entity) => frame.IsDead(entity) && !frame.Ref<Health>(entity).IsReviving;

    /// Lies on the ground and bleeds, or is getting up.
    public static bool IsDown(this Frame frame, EntityHandle entity) =>
        frame.Has<LastStand>(entity) && frame.Ref<LastStand>(entity).IsActive;

    /// Finishes somebody off, and can't be hurt meanwhile.
    public static bool IsExecuting(this Frame frame, EntityHandle entity) =>
        frame.Has<PlayerCharacter>(entity) && frame.Ref<PlayerCharacter>(entity).IsExecuting;

    /// Somebody finishes him off, and nothing can save him any more.
    public static bool IsBeingExecuted(this Frame frame, EntityHandle entity) =>
        frame.Has<Executable>(entity) && frame.Ref<Executable>(entity).IsBeingExecuted;

    /// Has left by the way out. What happens in the raid is no longer his business.
    public static bool IsAboard(this Frame frame, EntityHandle entity) =>
        frame.Has<PlayerCharacter>(entity) && frame.Ref<PlayerCharacter>(entity).Extracted;

    /// Dead or aboard: he neither gives nor takes anything any more.
    public static bool IsOutOfRaid(this Frame frame, EntityHandle character) => frame.IsDead(character) || frame.IsAboard(character);

    /// Somebody else plays here who could take what this player leaves behind. Who only looks on can't.
    public static bool HasOthersThan(this Frame frame, PlayerHandle player)
    {
        foreach (var other in frame.Heap.List(frame.Global.Players))
        {
            if (other != player && !OneLife.IsOver(frame, other)) return true;
        }

        return false;
    }

    /// Aboard, or no longer connected. Nobody at all has never been there.
    public static bool HasLeft(this Frame frame, EntityHandle entity) =>
        !entity.IsNone && (!frame.Exists(entity) || frame.IsAboard(entity));

    /// On his feet and in the raid.
    public static bool CanAct(this Frame frame, EntityHandle character) =>
        !frame.IsDead(character) && !frame.IsDown(character) && !frame.IsAboard(character);

    /// Kneels beside a mate who lies on the ground.
    public static bool IsHelping(this Frame frame, EntityHandle character)
    {
        foreach (var mate in frame.Each<LastStand>())
        {
            if (frame.IsDown(mate) && frame.Ref<LastStand>(mate).AssistingEntity == character) return true;
        }

        return false;
    }

    /// Can use what he carries. Before the raid begins nobody can, and whoever is stunned or finishes somebody off does nothing else
    /// until that is over.
    public static bool CanUseHands(this Frame frame, EntityHandle character) =>
        !frame.HasYetToBegin && frame.CanAct(character) && !frame.IsShaken(character) && !frame.IsExecuting(character);

    /// Can also use, open and pick up what is around him. Whoever helps a mate up has only one hand left, for a bandage or a grenade.
    public static bool HasFreeHands(this Frame frame, EntityHandle character) => frame.CanUseHands(character) && !frame.IsHelping(character);
}
