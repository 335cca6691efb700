using System.Numerics;

namespace Draskel.Engine;

public enum Shape { Box, Sphere, Capsule }

/// A shape that knows what touches it.
public class Collider : Component
{
    public Shape Shape { get; set; }
    public Vector3 Centre { get; set; }
    public Vector3 Size { get; set; } = Vector3.One;
    public float Radius { get; set; } = .5f;
    public float Height { get; set; } = 1;
    public bool Trigger { get; set; }
    public IReadOnlyList<Collider> Contacts => [];
}

/// Tells colliders whom they touch and whom no more: first all that part, then all that meet.
static class Contacts
{
    public static void Step() { }

    /// Both sides of contacts that have ended since, because something was switched off or destroyed.
    public static void TellLeft() { }
}
