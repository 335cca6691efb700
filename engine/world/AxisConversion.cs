using System.Numerics;

namespace Draskel.Engine;

/// <summary>Converts between the axes of the game, where z points forward, and those of drawing, where it points towards the viewer.
/// <para>Models are built with their left at +x, not their right, so their x is mirrored as well. Together, the two mirrorings keep the front faces of the
/// triangles in front.</para></summary>
public static class AxisConversion
{
    /// <summary>Converts a place or direction from the game's axes to those of drawing, or back.</summary>
    public static Vector3 Of(Vector3 at) => at with { Z = -at.Z };

    /// <summary>Converts the place of a model's node to the place at which the model is drawn.</summary>
    public static Matrix4x4 OfModel(Matrix4x4 world)
    {
        (world.M11, world.M12) = (-world.M11, -world.M12);
        (world.M23, world.M33, world.M43) = (-world.M23, -world.M33, -world.M43);
        return world;
    }

    /// <summary>Converts a place within a model from the axes in which the model was built to those of its node, or back.</summary>
    public static Vector3 WithinModel(Vector3 at) => at with { X = -at.X };

    public static Quaternion WithinModel(Quaternion turn) => new(turn.X, -turn.Y, -turn.Z, turn.W);

    /// <summary>Converts the pose of a model's part from the axes in which the model was built to those of its node, or back.</summary>
    public static Matrix4x4 WithinModel(Matrix4x4 pose)
    {
        (pose.M12, pose.M13, pose.M21, pose.M31, pose.M41) = (-pose.M12, -pose.M13, -pose.M21, -pose.M31, -pose.M41);
        return pose;
    }
}
