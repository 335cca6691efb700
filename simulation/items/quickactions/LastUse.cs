namespace Draskel.Simulation;

/// <summary>When a character last used an item for a purpose. The pause after this use also counts for other items for the same purpose that the character puts
/// on later, wherever they come from.</summary>
internal static class LastUse
{
    public static void Note(Frame frame, EntityHandle user, QuickActionItemType purpose)
    {
        if (frame.Has<PlayerCharacter>(user)) Of(ref frame.Ref<PlayerCharacter>(user), purpose) = frame.Clock;
    }

    public static Fixed? SecondsAgo(Frame frame, EntityHandle user, QuickActionItemType purpose) =>
        frame.Has<PlayerCharacter>(user) && Of(ref frame.Ref<PlayerCharacter>(user), purpose) is var tick and > 0
            ? frame.SecondsSince(tick)
            : null;

    private static ref int Of(ref PlayerCharacter character, QuickActionItemType purpose)
    {
        if (purpose == QuickActionItemType.Heal) return ref character.LastHeal;
        if (purpose == QuickActionItemType.Grenade) return ref character.LastGrenade;
        return ref character.LastGadget;
    }
}
