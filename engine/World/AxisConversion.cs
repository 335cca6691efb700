using System.Numerics;

namespace Draskel.Engine;

/// <summary>Converts between the axes of the game, where z points forward, and those of drawing, where it points towards the viewer.
/// Models, too, are mirrored: they are built with their left at +x, not their right. Mirrored twice, their front faces stay in front.</summary>
public static class AxisConversion
{
    /// <summary>A place or direction of the game as the drawing sees it, and back.</summary>
    public static Vector3 Of(Vector3 at) => at with { Z = -at.Z };

    /// <summary>Where the drawing puts a model whose node stands here.</summary>
    public static Matrix4x4 OfModel(Matrix4x4 world)
    {
        (world.M11, world.M12) = (-world.M11, -world.M12);
        (world.M23, world.M33, world.M43) = (-world.M23, -world.M33, -world.M43);
        return world;
    }

    /// <summary>A place within a model, as its node sees it, and back.</summary>
    public static Vector3 WithinModel(Vector3 at) => at with { X = -at.X };

    public static Quaternion WithinModel(Quaternion turn) => new(turn.X, -turn.Y, -turn.Z, turn.W);

    /// <summary>The same for the pose of a part.</summary>
    public static Matrix4x4 WithinModel(Matrix4x4 pose)
    {
        (pose.M12, pose.M13, pose.M21, pose.M31, pose.M41) = (-pose.M12, -pose.M13, -pose.M21, -pose.M31, -pose.M41);
        return pose;
    }
}
