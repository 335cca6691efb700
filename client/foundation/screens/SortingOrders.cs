namespace Draskel.Client;

/// What lies over what in the interface: the higher, the further in front. Toasts have a layer of their own over all of these.
/// Screens all have the same order: whichever opened last is in front, with everything in it.
public static class SortingOrders
{
    public const int Hud = -10, Screens = 0, Currencies = 50, Banners = 150, Blockers = 200, Tools = 1800, Covers = 3000;

    /// Over a lesson's blocker: the one button that it leaves, the hand that points to it, and what is said about it.
    /// Such a button leaves its screen.
    public const int Highlight = Blockers + 1, Dialogue = Blockers + 10;

    /// Within a screen: over its neighbours, an item under the finger, and badges.
    public const int Lifted = 1, HeldTile = 2, Badges = 100;

    /// Over the covers too: "Try Again" is asked while one of them is up.
    public const int Dialog = 4000;
}
