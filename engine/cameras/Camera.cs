using System.Numerics;
using Draskel.Engine.Rendering;
using Raylib_cs;

namespace Draskel.Engine;

/// <summary>A camera that looks in its node's forward direction.</summary>
public class Camera : Component
{
    /// <summary>The vertical field of view, in degrees.</summary>
    public float FieldOfView { get; set; } = 40;

    /// <summary>The layers that the camera draws, one bit for each.</summary>
    public int Mask { get; set; } = -1;

    /// <summary>The texture that the camera draws into while it is on. Null: the window.</summary>
    public RenderTexture? Target { get; set; }

    private Vector2 Size => Target is { } target ? new(target.Width, target.Height) : Device.Window;

    internal float Aspect => Size.Y > 0 ? Size.X / Size.Y : 1;

    /// <summary>This camera as the graphics library needs it, in the axes of drawing (<c>AxisConversion</c>).</summary>
    internal Camera3D Drawing => new(
        AxisConversion.Of(Node.Position), AxisConversion.Of(Node.Position + Node.Forward), AxisConversion.Of(Node.Up),
        FieldOfView, CameraProjection.Perspective);

    private Matrix4x4 ToPicture => Drawing.ToPicture(Aspect);

    /// <summary>The place of <c>world</c> in the picture, from (0, 0) at the bottom left to (1, 1); z is its distance ahead of the camera.</summary>
    public Vector3 ToViewport(Vector3 world)
    {
        var at = Vector4.Transform(new Vector4(AxisConversion.Of(world), 1), ToPicture);
        var ahead = at.W == 0 ? 1 : at.W;
        return new((at.X / ahead + 1) / 2, (at.Y / ahead + 1) / 2, at.W);
    }

    /// <summary>The ray from the camera through a point of the picture. <c>screen</c>: that point, in pixels from the bottom left.</summary>
    public Ray ThroughPixel(Vector2 screen)
    {
        var place = screen / Size * 2 - Vector2.One;
        var half = MathF.Tan(float.DegreesToRadians(FieldOfView) / 2);
        var direction = Node.Forward + (Node.Right * (place.X * Aspect) + Node.Up * place.Y) * half;
        return new(Node.Position, Vector3.Normalize(direction));
    }

    /// <summary>Whether the renderer's bounding box touches the picture.</summary>
    public bool Sees(Renderer renderer)
    {
        var box = renderer.Bounds;
        Vector3 one = AxisConversion.Of(box.Min), other = AxisConversion.Of(box.Max);
        return new ViewFrustum(ToPicture).Sees(new BoundingBox(Vector3.Min(one, other), Vector3.Max(one, other)));
    }

    internal override void SwitchedOn()
    {
        VisibleObjects.Cameras.Add(this);
        if (Target == null && !CameraRig.HasGame) CameraRig.Game = this;
    }

    internal override void SwitchedOff() => VisibleObjects.Cameras.Remove(this);
}

public readonly record struct Ray(Vector3 Origin, Vector3 Direction)
{
    public Vector3 At(float distance) => Origin + Direction * distance;
}
