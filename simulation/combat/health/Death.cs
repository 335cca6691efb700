namespace Draskel.Simulation;

public static class Death
{
    /// <summary>Whether the entity is dead. False also for entities without health, and for those that no longer exist.</summary>
    public static bool IsDead(this Frame frame, EntityHandle entity) => frame.Has<Health>(entity) && frame.Ref<Health>(entity).IsDead;

    /// <summary>Whether the entity is dead and isn't being revived.</summary>
    public static bool IsDeadForGood(this Frame frame, EntityHandle entity) =>
        frame.IsDead(entity) && !frame.Ref<Health>(entity).IsReviving;

    /// <summary>Whether the character lies on the ground and bleeds, or is getting up.</summary>
    public static bool IsDown(this Frame frame, EntityHandle entity) =>
        frame.Has<LastStand>(entity) && frame.Ref<LastStand>(entity).IsActive;

    /// <summary>Whether the character finishes off an opponent. Until it has done so, only direct damage can hurt it, such as the end of the raid.</summary>
    public static bool IsExecuting(this Frame frame, EntityHandle entity) =>
        frame.Has<PlayerCharacter>(entity) && frame.Ref<PlayerCharacter>(entity).IsExecuting;

    /// <summary>The character is being finished off, and nothing can save it any more.</summary>
    public static bool IsBeingExecuted(this Frame frame, EntityHandle entity) =>
        frame.Has<Executable>(entity) && frame.Ref<Executable>(entity).IsBeingExecuted;

    /// <summary>Whether the character has left the raid with the helicopter. What happens in the raid no longer concerns it.</summary>
    public static bool IsAboard(this Frame frame, EntityHandle entity) =>
        frame.Has<PlayerCharacter>(entity) && frame.Ref<PlayerCharacter>(entity).Extracted;

    /// <summary>The character is dead or aboard: it neither gives nor takes anything any more.</summary>
    public static bool IsOutOfRaid(this Frame frame, EntityHandle character) => frame.IsDead(character) || frame.IsAboard(character);

    /// <summary>Whether other players are in the raid, who could take what this player leaves behind. Spectators don't count.</summary>
    public static bool HasOthersThan(this Frame frame, PlayerHandle player)
    {
        foreach (var other in frame.Heap.List(frame.Global.Players))
        {
            if (other != player && !OneLife.IsOver(frame, other)) return true;
        }

        return false;
    }

    /// <summary>Whether the character has left with the helicopter, or was removed since its player is gone. False for <c>None</c>, which never was in the
    /// raid.</summary>
    public static bool HasLeft(this Frame frame, EntityHandle entity) =>
        !entity.IsNone && (!frame.Exists(entity) || frame.IsAboard(entity));

    /// <summary>The character is on its feet and in the raid.</summary>
    public static bool CanAct(this Frame frame, EntityHandle character) =>
        !frame.IsDead(character) && !frame.IsDown(character) && !frame.IsAboard(character);

    /// <summary>Whether the character kneels beside a mate and helps him up.</summary>
    public static bool IsHelping(this Frame frame, EntityHandle character)
    {
        foreach (var mate in frame.Each<LastStand>())
        {
            if (frame.IsDown(mate) && frame.Ref<LastStand>(mate).AssistingEntity == character) return true;
        }

        return false;
    }

    /// <summary>Whether the character can use what it carries. It can't before the raid begins, while it is stunned, or while it finishes off an
    /// opponent.</summary>
    public static bool CanUseHands(this Frame frame, EntityHandle character) =>
        !frame.HasYetToBegin && frame.CanAct(character) && !frame.IsShaken(character) && !frame.IsExecuting(character);

    /// <summary>Whether the character can also use, open and pick up what is around it. It can't while it helps a mate up: one hand is left, which is enough
    /// only for a bandage or a grenade.</summary>
    public static bool HasFreeHands(this Frame frame, EntityHandle character) =>
        frame.CanUseHands(character) && !frame.IsHelping(character);
}
