namespace Draskel.Lockstep;

/// <summary>Where an entity stands, and which way it looks. With a yaw of 0, it looks along the z axis.</summary>
[Component(FrameworkIndex = 0)]
public partial struct Transform3D
{
    public FixedVector3 Position;
    public FixedQuaternion Rotation;

    public readonly FixedVector3 Right => Rotation * FixedVector3.Right;
    public readonly FixedVector3 Up => Rotation * FixedVector3.Up;
    public readonly FixedVector3 Forward => Rotation * FixedVector3.Forward;
}

/// <summary>Makes an entity visible. <c>Template</c>: the client's template from which its view is created.</summary>
[Component(FrameworkIndex = 1)]
public partial struct View
{
    public AssetGuid Template;
}

/// <summary>Marks an entity that belongs to the map. <c>Index</c>: its index in <c>MapAsset.EntityPrototypes</c>.</summary>
[Component(FrameworkIndex = 2), NotInPrototype]
public partial struct MapEntityLink
{
    public int Index;
}
