namespace Draskel.Client;

/// <summary>The raid's keycards, for a player who still seeks one.</summary>
public static class KeyCards
{
    /// <summary>The player carries no keycard, and still seeks one: the next map is locked for him, but this one isn't.</summary>
    public static bool AreSought(Frame frame) =>
        frame.TryGet(Q.Me, out PlayerLink link) && frame.GetPlayerData(link.Player) is { SeeksKeyCard: true } && !Carries(frame, Q.Me);

    /// <summary>Another player has the last keycard that this one could have got.</summary>
    public static bool AreLost(Frame frame) => AreSought(frame) && !AreToCome(frame) && !CanBeTaken(frame);

    /// <summary>Whether a keycard is still to come. It is dropped in a capsule once the player's team has scored enough.</summary>
    private static bool AreToCome(Frame frame)
    {
        if (!frame.TryGetTeam(Q.Me, out var team)) return false;
        var score = frame.Heap.List(frame.Global.Teams)[team].Score;
        foreach (var mark in ScoreSystem.MarksOf(frame, team))
            if (mark.Score > score && mark.Action.Find(frame) is { Type: TypeScoreStreak.DropPodKey }) return true;
        return false;
    }

    /// <summary>Whether a keycard can be taken from its capsule or from the ground.</summary>
    private static bool CanBeTaken(Frame frame)
    {
        foreach (var pod in frame.Each<Container>())
            if (frame.Ref<Container>(pod).Type == LootPointType.DropKeyCard && Carries(frame, pod)) return true;
        foreach (var item in frame.Each<Pickable>())
            if (IsCard(frame, frame.Ref<Pickable>(item).InventoryItem)) return true;
        return false;
    }

    /// <summary>Whether a character has a keycard in its backpack or pocket, or a container holds one.</summary>
    public static bool Carries(Frame frame, EntityHandle owner) =>
        Holds(frame, owner) || (frame.TryGet(owner, out PlayerCharacter character) && Holds(frame, character.PocketSlots));

    private static bool Holds(Frame frame, EntityHandle grid)
    {
        if (!frame.TryGet(grid, out Inventory bag)) return false;
        foreach (ref readonly var item in frame.Heap.List(bag.InventoryItems))
            if (IsCard(frame, item)) return true;
        return false;
    }

    public static bool IsCard(Frame frame, in InventoryItem item) => item.Config.Find(frame) is KeyCardConfig;
}
