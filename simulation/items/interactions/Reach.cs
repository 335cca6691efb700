namespace Draskel.Simulation;

/// How near a character has to be to what it uses.
public static class Reach
{
    /// From middle to middle. Clients offer things from somewhat nearer, as they see the raid a little later.
    private static readonly Fixed Arm = 3;

    /// How much farther away a character may be while it uses something, or looks into a box.
    private static readonly Fixed Leeway = 1;

    /// Nobody reaches through a wall.
    public static bool CanUse(this Frame frame, EntityHandle character, EntityHandle thing) =>
        character != thing && frame.HasFreeHands(character)
        && IsWithin(frame, character, thing, Arm) && !frame.IsWalledOff(character, thing);

    /// What takes a while needs its user there until it is done.
    public static bool CanGoOnUsing(this Frame frame, EntityHandle character, EntityHandle thing) =>
        frame.CanAct(character) && IsWithin(frame, character, thing, Arm + Leeway);

    /// Whether the character has the open box before it. One that went away or round a corner without closing the box doesn't.
    public static bool IsLookingInto(this Frame frame, EntityHandle character, EntityHandle box)
    {
        if (!frame.TryGet(box, out Container container) || container.openingTimer > 0) return false;
        if (!frame.TryGet(box, out Interactable use) || use.User != character) return false;
        return frame.HasFreeHands(character) && IsWithin(frame, character, box, Arm + Leeway) && !frame.IsWalledOff(character, box);
    }

    private static bool IsWithin(Frame frame, EntityHandle character, EntityHandle thing, Fixed distance) =>
        frame.TryGet(character, out Transform3D here) && frame.TryGet(thing, out Transform3D there)
        && Targeting.IsWithin(here.Position, there.Position, distance);

    /// Whether a wall is between the two. Characters reach over low obstacles.
    public static bool IsWalledOff(this Frame frame, EntityHandle character, EntityHandle thing) =>
        frame.TryGet(character, out Transform3D here) && frame.TryGet(thing, out Transform3D there)
        && Clearance.IsBlocked(frame, here.Position, there.Position, Layers.Sight, out _);
}
