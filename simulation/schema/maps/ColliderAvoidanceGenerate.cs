namespace Draskel.Simulation;

/// <summary>The shape of an obstacle, for the check whether obstacles of a map overlap. No entity has this component.</summary>
[Component]
public partial struct ColliderAvoidanceGenerate
{
    public ShapeType ShapeType;
    private readonly int _gap;
    public Fixed SphereRadius;
    public FixedVector3 BoxExtents;
    public FixedVector3 OffsetPosition;
    public FixedVector3 OffsetRotation;   // degrees
    public FixedVector3 Position;
    public FixedVector3 Rotation;         // degrees
}

public enum ShapeType { Box, Sphere }
