namespace Draskel.Client;

/// <summary>Says which layer of the interface lies over which: a higher number is further in front. Toasts, video ads and the publisher's consent dialog lie
/// over all of these. Screens share one order: the one that was opened last is in front.</summary>
public static class SortingOrders
{
    public const int Hud = -10, Screens = 0, Currencies = 50, Banners = 150, Blockers = 200, Tools = 1800, Covers = 3000;

    /// <summary>What lies over a lesson's blocker. <c>Highlight</c>: the buttons that can still be pressed, and the hand that points to one of them.
    /// <c>Dialogue</c>: the words of the lesson.</summary>
    public const int Highlight = Blockers + 1, Dialogue = Blockers + 10;

    /// <summary>Orders within one screen. <c>Lifted</c>: a part that lies over its neighbours. <c>HeldTile</c>: an item that is being dragged. <c>Badges</c>:
    /// the marks for news.</summary>
    public const int Lifted = 1, HeldTile = 2, Badges = 100;

    /// <summary>Message boxes lie even over the covers: the game may ask "Try Again" while a cover is visible.</summary>
    public const int Dialog = 4000;

    /// <summary>The problem report lies over all other layers here: the problem may be a message box or a cover that doesn't go away.</summary>
    public const int Report = Dialog + 1;
}
