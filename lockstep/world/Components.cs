namespace Draskel.Lockstep;

/// <summary>Where an entity stands. Yaw 0 looks along z.</summary>
[Component(FrameworkIndex = 0)]
public partial struct Transform3D
{
    public FixedVector3 Position;
    public FixedQuaternion Rotation;

    public readonly FixedVector3 Right => Rotation * FixedVector3.Right;
    public readonly FixedVector3 Up => Rotation * FixedVector3.Up;
    public readonly FixedVector3 Forward => Rotation * FixedVector3.Forward;
}

/// <summary>The entity is shown by an instance of this template.</summary>
[Component(FrameworkIndex = 1)]
public partial struct View
{
    public AssetGuid Template;
}

/// <summary>The entity came with the map, at this place of its list.</summary>
[Component(FrameworkIndex = 2), NotInPrototype]
public partial struct MapEntityLink
{
    public int Index;
}
