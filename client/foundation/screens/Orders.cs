namespace Draskel.Client;

/// What lies over what in the interface: the higher, the further in front. Toasts have a layer of their own over all of these.
public static class Orders
{
    public const int Hud = -10, Screens = 0, Currencies = 50, Banners = 150, Blockers = 200, Tools = 1800, Covers = 3000;

    /// Over the covers too: "Try Again" is asked while one of them is up.
    public const int Dialog = 4000;
}
