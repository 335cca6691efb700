namespace Draskel.Client;

/// <summary>What lies over what in the interface: the higher, the further in front. Toasts have a layer of their own over all of these.
/// Screens all have the same order: whichever opened last is in front, with everything in it.</summary>
public static class SortingOrders
{
    public const int Hud = -10, Screens = 0, Currencies = 50, Banners = 150, Blockers = 200, Tools = 1800, Covers = 3000;

    /// <summary>Over a lesson's blocker: the only button that can be pressed, the hand that points to it, and the words about it.
    /// Such a button is drawn above its own screen.</summary>
    public const int Highlight = Blockers + 1, Dialogue = Blockers + 10;

    /// <summary>Within a screen: above neighbours, an item that is dragged, and badges.</summary>
    public const int Lifted = 1, HeldTile = 2, Badges = 100;

    /// <summary>Over the covers too: "Try Again" is asked while one of them is up.</summary>
    public const int Dialog = 4000;
}
