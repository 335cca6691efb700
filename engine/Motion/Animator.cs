namespace Draskel.Engine;

/// Plays a controller's states on the bones below its node. Unknown names are warned of once, then ignored.
public class Animator : Component
{
    /// Swapping keeps state, time and parameters.
    public Controller Controller { get; set; } = null!;

    public void Set(string name, float value) { }
    public void Set(string name, int value) { }
    public void Set(string name, bool value) { }
    public bool GetBool(string name) => false;
    public void Trigger(string name) { }
    public void Play(string state, int layer = 0) { }

    /// Fraction: of the state's length.
    public void CrossFade(string state, float fraction) { }
}

/// Parameters, layers, states and the ways between them. Data, read from the content.
public class Controller;

/// Poses all figures, raises the events of their clips and bends their limbs.
static class Animation
{
    public static void Step() { }
}
