using Draskel.Engine.Rendering;

namespace Draskel.Engine;

/// <summary>Advances all figures, raises the events of their clips, poses those that are seen and bends their limbs.</summary>
internal static class Animation
{
    // How near to the picture a figure must be to get a pose. Its shadow may be seen before the figure itself is.
    private const float Reach = 4;

    public static readonly List<Animator> Animators = [];

    private static readonly List<(ViewFrustum View, int Mask)> Views = [];

    public static void Step()
    {
        // A copy of the list: events may switch animators on and off.
        using var now = PooledList<Animator>.Take();
        now.Items.AddRange(Animators);
        foreach (var animator in now.Items)
            if (animator.IsOn && !animator.IsDead && !RaidPause.Holds(animator.Node)) animator.Step();

        Views.Clear();
        foreach (var camera in VisibleObjects.Cameras) Views.Add((new(camera.Drawing.ToPicture(camera.Aspect)), camera.Mask));
        foreach (var animator in now.Items)
            if (animator.IsOn && !animator.IsDead) animator.Pose(IsSeen(animator.Node));
    }

    private static bool IsSeen(Node node)
    {
        var middle = AxisConversion.Of(node.Position);
        foreach (var (view, mask) in Views)
            if ((mask & 1 << node.Layer) != 0 && view.Sees(middle, Reach * node.Scale.Y)) return true;
        return false;
    }
}
