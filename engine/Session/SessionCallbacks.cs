namespace Draskel.Engine;

/// The base of what listens to a session. Called while enabled.
public abstract class SessionCallbacks : Component
{
    internal static void UpdateViews() { }
}
