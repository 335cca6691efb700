namespace Draskel.Engine;

/// The raid that runs, if one does.
static class Sessions
{
    public static void Simulate() { }
}
