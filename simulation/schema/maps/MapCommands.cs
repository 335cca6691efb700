namespace Draskel.Simulation;

/// <summary>A piece of an asset, such as a map, that a client has made for this session. The asset was compressed and cut into <c>Parts</c> pieces.</summary>
[Command(3, Sender.Alone)]
public partial class InjectAssetCommand
{
    public string Path = "";
    public byte[] Data = [];
    public byte PartNumber;   // from 1
    public byte Parts;
}

/// <summary>Switches a wall of the map on or off. This shuts and opens gates, which only the map of the first lesson has.</summary>
[Command(41, Sender.Alone)]
public partial class SetStaticColliderStateCommand
{
    public int ColliderIndex;
    public bool Status;
}

[Command(42, Sender.Alone)]
public partial class SpawnEntityCommand
{
    public FixedVector3 Position;
    public FixedQuaternion Rotation;
    public AssetRefEntityPrototype EntityPrototype;
}

[Command(43, Sender.Alone)]
public partial class TeleportEntityCommand
{
    public FixedVector3 Position;
    public FixedQuaternion Rotation;
    public EntityHandle Entity;
}

/// <summary>A navigation mesh that a client had sent was added to the session's assets.</summary>
[Signal] public interface ISignalOnNavMeshInjected { void OnNavMeshInjected(Frame frame, AssetGuid navMesh); }
