namespace Draskel.Simulation;

public static class Death
{
    /// <summary>False for entities without health, and for those that no longer exist.</summary>
    public static bool IsDead(this Frame frame, EntityHandle entity) => frame.Has<Health>(entity) && frame.Ref<Health>(entity).IsDead;

    /// <summary>Dead, and not getting up again.</summary>
    public static bool IsDeadForGood(this Frame frame, EntityHandle entity) =>
        frame.IsDead(entity) && !frame.Ref<Health>(entity).IsReviving;

    /// <summary>Lies on the ground and bleeds, or is getting up.</summary>
    public static bool IsDown(this Frame frame, EntityHandle entity) =>
        frame.Has<LastStand>(entity) && frame.Ref<LastStand>(entity).IsActive;

    /// <summary>The character finishes somebody off, and can't be hurt while it does.</summary>
    public static bool IsExecuting(this Frame frame, EntityHandle entity) =>
        frame.Has<PlayerCharacter>(entity) && frame.Ref<PlayerCharacter>(entity).IsExecuting;

    /// <summary>The character is being finished off, and nothing can save it any more.</summary>
    public static bool IsBeingExecuted(this Frame frame, EntityHandle entity) =>
        frame.Has<Executable>(entity) && frame.Ref<Executable>(entity).IsBeingExecuted;

    /// <summary>The character has left by the way out. What happens in the raid no longer concerns it.</summary>
    public static bool IsAboard(this Frame frame, EntityHandle entity) =>
        frame.Has<PlayerCharacter>(entity) && frame.Ref<PlayerCharacter>(entity).Extracted;

    /// <summary>The character is dead or aboard: it neither gives nor takes anything any more.</summary>
    public static bool IsOutOfRaid(this Frame frame, EntityHandle character) => frame.IsDead(character) || frame.IsAboard(character);

    /// <summary>Whether another player could take what this one leaves behind. Spectators can't.</summary>
    public static bool HasOthersThan(this Frame frame, PlayerHandle player)
    {
        foreach (var other in frame.Heap.List(frame.Global.Players))
        {
            if (other != player && !OneLife.IsOver(frame, other)) return true;
        }

        return false;
    }

    /// <summary>The character is aboard, or its player no longer connected. False for <c>None</c>: it was never there.</summary>
    public static bool HasLeft(this Frame frame, EntityHandle entity) =>
        !entity.IsNone && (!frame.Exists(entity) || frame.IsAboard(entity));

    /// <summary>The character is on its feet and in the raid.</summary>
    public static bool CanAct(this Frame frame, EntityHandle character) =>
        !frame.IsDead(character) && !frame.IsDown(character) && !frame.IsAboard(character);

    /// <summary>Kneels beside a mate who lies on the ground.</summary>
    public static bool IsHelping(this Frame frame, EntityHandle character)
    {
        foreach (var mate in frame.Each<LastStand>())
        {
            if (frame.IsDown(mate) && frame.Ref<LastStand>(mate).AssistingEntity == character) return true;
        }

        return false;
    }

    /// <summary>Whether the character can use what it carries. Before the raid begins nobody can. A character that is stunned or finishes somebody off
    /// can't until that is over.</summary>
    public static bool CanUseHands(this Frame frame, EntityHandle character) =>
        !frame.HasYetToBegin && frame.CanAct(character) && !frame.IsShaken(character) && !frame.IsExecuting(character);

    /// <summary>Whether the character can also use, open and pick up what is around it. While it helps a mate up, it has only one hand left, for a bandage or a grenade.</summary>
    public static bool HasFreeHands(this Frame frame, EntityHandle character) =>
        frame.CanUseHands(character) && !frame.IsHelping(character);
}
