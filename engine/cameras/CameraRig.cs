using System.Numerics;

namespace Draskel.Engine;

/// <summary>Moves the game's camera to the live virtual camera, which is the one with the highest priority. When another one becomes live, the picture blends
/// to its view.</summary>
public static class CameraRig
{
    private readonly record struct View(Vector3 Position, Quaternion Rotation, float FieldOfView);

    private static VirtualCamera? _live;

    /// <summary><c>_from</c>: the view from which the last blend began. <c>_shown</c>: the view that the camera shows now.</summary>
    private static View _from, _shown;
    private static float _blended, _blendLength;

    /// <summary>How long the next blend takes. Zero: a cut.</summary>
    public static float BlendSeconds { get; set; }
    public static TargetGroup Group { get; set; } = null!;

    /// <summary>The camera that draws the world. While it is missing or off, the next camera that is switched on without a target of its own takes its
    /// place.</summary>
    public static Camera Game { get; set; } = null!;

    /// <summary>The node that the picture is about: roofs and treetops open around it. Null: the node that the live camera follows.</summary>
    public static Node? Subject { get; set; }

    /// <summary>Copies the next picture of the world into a new texture of this size, at least 1 x 1. The caller disposes of the texture.</summary>
    public static RenderTexture SnapShot(int width, int height)
    {
        var picture = new RenderTexture(Math.Max(1, width), Math.Max(1, height));
        Film(picture);
        return picture;
    }

    /// <summary>Copies the next world picture into <c>picture</c>, also while something covers the world.</summary>
    public static void Film(RenderTexture picture) => FrameOutput.Copy(picture);

    internal static bool HasGame => Game is { IsOn: true };

    /// <summary>The point that the picture is about: the place of <c>Subject</c>, or else of the node that the live camera follows. If there is neither, it is
    /// a point on the ground ahead of the camera.</summary>
    internal static Vector3 Focus
    {
        get
        {
            if ((Subject.OrNone() ?? _live.OrNone()?.Follow.OrNone()) is { } subject) return subject.Position;
            if (!HasGame) return default;
            var sight = new Ray(Game.Node.Position, Game.Node.Forward);
            return sight.Direction.Y < -.2f ? sight.At(-sight.Origin.Y / sight.Direction.Y) : sight.At(10) with { Y = 0 };
        }
    }

    internal static void Step()
    {
        foreach (var group in TargetGroup.All) group.Step();
        foreach (var camera in VirtualCamera.All) camera.Step();
        Choose();
        if (_live == null || !HasGame) return;

        var to = new View(_live.Node.Position, _live.Node.Rotation, _live.FieldOfView);
        _blended += Clock.Delta;
        _shown = _blended >= _blendLength ? to : Blend(_from, to, _blended / _blendLength);
        Game.Node.Rotation = _shown.Rotation;
        Game.Node.Position = _shown.Position + Vector3.Transform(CameraShake.Step(), _shown.Rotation);
        Game.FieldOfView = _shown.FieldOfView;
    }

    internal static void Reset()
    {
        _live = null;
        Subject = null;
        Group = null!;
        Game = null!;
        BlendSeconds = 0;
        CameraShake.Reset();
    }

    private static void Choose()
    {
        VirtualCamera? best = null;
        foreach (var camera in VirtualCamera.All)
            if (best == null || (camera.Priority, camera.Raised).CompareTo((best.Priority, best.Raised)) > 0) best = camera;
        if (best == _live) return;

        _from = _shown;
        _blended = 0;

        // The first camera has nothing to blend from.
        _blendLength = _live == null ? 0 : BlendSeconds;
        _live = best;
    }

    private static View Blend(in View from, in View to, float part)
    {
        part = part * part * (3 - 2 * part);
        return new(Vector3.Lerp(from.Position, to.Position, part), Quaternion.Slerp(from.Rotation, to.Rotation, part),
            float.Lerp(from.FieldOfView, to.FieldOfView, part));
    }
}
