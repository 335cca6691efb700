namespace Draskel.Engine;

/// Calls the hooks of all components that are on, in the order of their creation.
static class Hooks
{
    public static void StartPending() { }
    public static void RunFixedSteps() { }
    public static void RunFrames() { }
    public static void RunLateFrames() { }
}

/// Where destroyed nodes wait for their last hooks.
static class Graveyard
{
    public static void Bury() { }
}
