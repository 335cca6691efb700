namespace Draskel.Client;

/// <summary>Places and directions. The ground is x and z.</summary>
public static partial class ExtenderVector
{
    private const float Epsilon = 1e-5f;

    public static Vector3 SetX(this Vector3 v, float value) => v with { X = value };
    public static Vector3 SetY(this Vector3 v, float value) => v with { Y = value };
    public static Vector3 SetZ(this Vector3 v, float value) => v with { Z = value };
    public static Vector2 SetX(this Vector2 v, float value) => v with { X = value };
    public static Vector2 SetY(this Vector2 v, float value) => v with { Y = value };

    /// <summary>Lays the vector onto the ground: its y becomes z.</summary>
    public static Vector3 XOY(this Vector2 v) => new(v.X, 0, v.Y);
    public static Vector2 XZ(this Vector3 v) => new(v.X, v.Z);
    public static Vector2 XY(this Vector3 v) => new(v.X, v.Y);
    public static Vector2 Flipped(this Vector2 v) => new(v.Y, v.X);

    public static Vector3 DirectionTo(this Vector3 source, Vector3 target) => target - source;
    public static Vector3 DirectionTo(this Node source, Node target) => target.Position - source.Position;
    public static Vector3 DirectionTo(this Node source, Vector3 target) => target - source.Position;
    public static Vector3 DirectionTo(this Vector3 source, Node target) => target.Position - source;
    public static Vector2 DirectionTo(this Vector2 source, Vector2 target) => target - source;

    public static Vector3 DirectionFrom(this Vector3 source, Vector3 target) => source - target;
    public static Vector3 DirectionFrom(this Node source, Node target) => source.Position - target.Position;
    public static Vector3 DirectionFrom(this Node source, Vector3 target) => source.Position - target;
    public static Vector3 DirectionFrom(this Vector3 source, Node target) => source - target.Position;
    public static Vector2 DirectionFrom(this Vector2 source, Vector2 target) => source - target;

    /// <summary>A vector that is too short to have a direction becomes zero.</summary>
    public static Vector3 SetMagnitude(this Vector3 v, float magnitude) => v.Length() > Epsilon ? v / v.Length() * magnitude : default;
    public static Vector2 SetMagnitude(this Vector2 v, float magnitude) => v.Length() > Epsilon ? v / v.Length() * magnitude : default;

    /// <summary>Degrees from straight ahead, clockwise, from 0 to below 360.</summary>
    public static float ToAngle(this Vector3 v) => v.XZ().ToAngle();
    public static float ToAngle(this Vector2 v) => MathF.Atan2(v.X, v.Y) * 57.29578f + (v.X < 0 ? 360 : 0);

    /// <summary><c>degree</c> is measured from the right (x), anticlockwise, as in geometry. So this doesn't reverse <c>ToAngle</c>.</summary>
    public static Vector2 DegreeToVector2(float degree) =>
        new(MathF.Cos(float.DegreesToRadians(degree)), MathF.Sin(float.DegreesToRadians(degree)));

    public static Vector3 DegreeToVector3(float degree) => DegreeToVector2(degree).XOY();

    public static void LookAtIgnoreY(this Node node, Vector3 target)
    {
        var way = (target - node.Position).XZ();
        if (way.Length() > Epsilon) node.Euler = new(0, way.ToAngle(), 0);
    }

    public static int GetHierarchyLevel(this Node node)
    {
        var level = 0;
        for (var above = node.Parent; above != null; above = above.Parent) level++;
        return level;
    }

    /// <summary>Null: the nodes have no common ancestor.</summary>
    public static Node? FindCommonAncestor(Node a, Node b)
    {
        for (var first = a; first != null; first = first.Parent)
            for (var second = b; second != null; second = second.Parent)
                if (first == second) return first;
        return null;
    }

    /// <summary>The position of <c>fromObject</c> in the local space of <c>toObject</c>'s parent.</summary>
    public static Vector3 ConvertLocalPosition(Node fromObject, Node toObject) => toObject.Parent!.ToLocal(fromObject.Position);

    /// <summary>Each step is a whole number of degrees: if <c>segments</c> doesn't divide 360, the circle stays open.</summary>
    public static void DrawCircle(Vector3 center, float radius, Vector3 normal, Color color, int segments = 36)
    {
        var axis = normal.SetMagnitude(1);
        var step = float.DegreesToRadians(360 / segments);
        Gizmos.Draw(color, Enumerable.Range(1, segments + 1)
            .Select(k => center + Vector3.Transform(Vector3.UnitY * radius, Quaternion.CreateFromAxisAngle(axis, k * step))));
    }
}
