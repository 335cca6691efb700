namespace Draskel.Simulation;

/// <summary>How near a character has to be to what it uses.</summary>
public static class Reach
{
    /// <summary>How far apart the middles of a character and of the thing that it uses can be. Clients offer things only from somewhat nearer, since they see
    /// the raid a little later.</summary>
    private static readonly Fixed Arm = 3;

    /// <summary>How much farther away a character may be while it uses something, or looks into a box.</summary>
    private static readonly Fixed Leeway = 1;

    /// <summary>Whether the character can use the thing: its hands are free, it is near enough, and no wall is between them.</summary>
    public static bool CanUse(this Frame frame, EntityHandle character, EntityHandle thing) =>
        character != thing && frame.HasFreeHands(character)
        && IsWithin(frame, character, thing, Arm) && !frame.IsWalledOff(character, thing);

    /// <summary>Whether the character can go on with a use that takes a while. It has to stay near the thing until the use is done.</summary>
    public static bool CanGoOnUsing(this Frame frame, EntityHandle character, EntityHandle thing) =>
        frame.CanAct(character) && IsWithin(frame, character, thing, Arm + Leeway);

    /// <summary>Whether the character has the open box before it. One that went away or round a corner without closing the box doesn't.</summary>
    public static bool IsLookingInto(this Frame frame, EntityHandle character, EntityHandle box)
    {
        if (!frame.TryGet(box, out Container container) || container.OpeningTimer > 0) return false;
        if (!frame.TryGet(box, out Interactable use) || use.User != character) return false;
        return frame.HasFreeHands(character) && IsWithin(frame, character, box, Arm + Leeway) && !frame.IsWalledOff(character, box);
    }

    private static bool IsWithin(Frame frame, EntityHandle character, EntityHandle thing, Fixed distance) =>
        frame.TryGet(character, out Transform3D here) && frame.TryGet(thing, out Transform3D there)
        && Targeting.IsWithin(here.Position, there.Position, distance);

    /// <summary>Whether a wall is between the two. Characters reach over low obstacles.</summary>
    public static bool IsWalledOff(this Frame frame, EntityHandle character, EntityHandle thing) =>
        frame.TryGet(character, out Transform3D here) && frame.TryGet(thing, out Transform3D there)
        && Clearance.IsBlocked(frame, here.Position, there.Position, Layers.Sight, out _);
}
