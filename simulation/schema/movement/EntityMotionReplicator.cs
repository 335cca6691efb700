namespace Draskel.Simulation;

/// <summary>Carries an entity along with another one: an orb around its owner, a knife in its victim.</summary>
[Component]
public partial struct EntityMotionReplicator
{
    public Bool32 LocalOffset;              // the offset turns with the linked entity
    public EntityHandle LinkedEntity;
    private readonly int _gap;
    public Fixed CurrentAngle;              // degrees, around the linked entity
    public Fixed RotationSpeed;             // degrees a second
    public FixedVector3 Offset;
    public FixedVector3 RelativeRotation;   // degrees
}
