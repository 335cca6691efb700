namespace Draskel.Lockstep;

/// Where an entity stands. Yaw 0 looks along z.
[Component(FrameworkIndex = 0)]
public partial struct Transform3D
{
    public FixedVector3 Position;
    public FixedQuaternion Rotation;

    public readonly FixedVector3 Right => Rotation * FixedVector3.Right;
    public readonly FixedVector3 Up => Rotation * FixedVector3.Up;
    public readonly FixedVector3 Forward => Rotation * FixedVector3.Forward;
}

/// The entity is shown by an instance of this template.
[Component(FrameworkIndex = 1)]
public partial struct View
{
    public AssetGuid Template;
}

/// The entity came with the map, at this place of its list.
[Component(FrameworkIndex = 2), NotInPrototype]
public partial struct MapEntityLink
{
    public int Index;
}
