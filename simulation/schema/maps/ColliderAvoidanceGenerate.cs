namespace Draskel.Simulation;

/// <summary>The shape of an obstacle, for the check whether obstacles of a map overlap. No entity has this component.</summary>
[Component]
public partial struct ColliderAvoidanceGenerate
{
    public ShapeType shapeType;
    private readonly int _gap;
    public Fixed sphereRadius;
    public FixedVector3 boxExtends;
    public FixedVector3 offSetPosition;
    public FixedVector3 offSetRotation;   // degrees
    public FixedVector3 position;
    public FixedVector3 rotation;         // degrees
}

public enum ShapeType { Box, Sphere }
