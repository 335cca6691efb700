using System.Numerics;

namespace Draskel.Engine;

/// Looks along its node's forward.
public class Camera : Component
{
    public float FieldOfView { get; set; } = 40;

    /// A bit for each layer that it draws.
    public int Mask { get; set; } = -1;

    /// Draws into this instead of the window, while active.
    public RenderTexture? Target { get; set; }

    /// From (0, 0) at the bottom left to (1, 1); z is the distance ahead.
    public Vector3 ToViewport(Vector3 world) => default;
    public Ray ThroughPixel(Vector2 screen) => default;
    public bool Sees(Renderer renderer) => false;
}

public readonly record struct Ray(Vector3 Origin, Vector3 Direction)
{
    public Vector3 At(float distance) => Origin + Direction * distance;
}
