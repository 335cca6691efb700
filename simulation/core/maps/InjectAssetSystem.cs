using System.IO.Compression;
using System.Text;

namespace Draskel.Simulation;

/// <summary>Assembles assets that a client made for this session and sent in pieces.</summary>
public sealed class InjectAssetSystem : TickSystem, ISignalOnMapChanged, IStateOutsideFrame
{
    /// <summary>How many bytes each piece has but the last, and how many pieces an asset has at most.</summary>
    public const int PieceSize = 4096, MostPieces = byte.MaxValue;

    /// <summary>How many bytes an asset can have, unpacked. The game's own maps have less than 20 kB.</summary>
    private const int LargestAsset = 1 << 20;

    /// <summary>How many bits a byte array takes at least in the stream: those of its length. So a damaged or harmful stream is refused if it announces more
    /// arrays than it has room for.</summary>
    private const int SmallestEntryBits = 32;

    private readonly List<byte[]>?[] _pieces = new List<byte[]>?[PlayerInputs.Slots];

    /// <summary>The assets that were added to this session, still packed.</summary>
    private readonly List<(string Path, byte[] Packed)> _added = [];

    public void OnMapChanged(Frame frame, AssetGuid previousMap) =>
        frame.Context.Log.Info($"Map changed from {previousMap} to {frame.Map}");

    public override void Update(Frame frame)
    {
        if (!frame.IsVerified) return;
        for (var slot = 0; slot < frame.PlayerCount; slot++)
        {
            if (frame.GetPlayerCommand<InjectAssetCommand>(PlayerHandle.OfSlot(slot)) is { } command) Take(frame, slot, command);
        }
    }

    /// <summary>Writes what a machine that joins later needs: the added assets, and the pieces of unfinished ones.</summary>
    public void Write(BitStream stream)
    {
        stream.SerializeCount(_added.Count);
        foreach (var (path, packed) in _added)
        {
            Write(stream, Encoding.UTF8.GetBytes(path));
            Write(stream, packed);
        }

        foreach (var pieces in _pieces)
        {
            stream.SerializeCount(pieces?.Count ?? 0);
            foreach (var piece in pieces ?? []) Write(stream, piece);
        }
    }

    public Action? Read(SessionContext context, BitStream stream)
    {
        // In a session for several players there are no added assets, since their clients can't send any.
        var most = context.PlayerCount > 1 ? 0 : MostPieces;
        var added = new List<(Asset Asset, byte[] Packed)>();
        for (var left = stream.SerializeCount(0, SmallestEntryBits * 2); left > 0; left--)
        {
            if (left > most) return null;
            var path = Encoding.UTF8.GetString(ReadBytes(stream));
            var packed = ReadBytes(stream);
            if (context.Assets.Find<Asset>(path) != null) continue;
            if (Read(path, packed, context.Assets, out _) is not { } asset) return null;
            added.Add((asset, packed));
        }

        var pieces = new List<byte[]>?[_pieces.Length];
        for (var slot = 0; slot < pieces.Length; slot++)
        {
            var count = stream.SerializeCount(0, SmallestEntryBits);
            if (count > most) return null;
            if (count > 0) pieces[slot] = [.. Enumerable.Range(0, count).Select(_ => ReadBytes(stream))];
        }

        return () =>
        {
            foreach (var (asset, packed) in added) Add(context, asset, packed);
            pieces.CopyTo(_pieces, 0);
        };
    }

    private static void Write(BitStream stream, byte[]? bytes) => stream.Serialize(ref bytes);

    private static byte[] ReadBytes(BitStream stream)
    {
        byte[]? bytes = null;
        stream.Serialize(ref bytes);
        return bytes!;
    }

    private void Take(Frame frame, int slot, InjectAssetCommand command)
    {
        var log = frame.Context.Log;
        log.Info($"Received InjectAssetCommand: {command.Path} {command.PartNumber}/{command.Parts} - {command.Data.Length}");

        var pieces = _pieces[slot] ??= [];
        if (command.PartNumber == 1) pieces.Clear();
        if (command.PartNumber < command.Parts && command.Data.Length != PieceSize)
        {
            log.Error(
                $"Part {command.PartNumber} of \"{command.Path}\" has {command.Data.Length} bytes instead of {PieceSize}. It is left out.");
            return;
        }

        if (pieces.Count == MostPieces)
        {
            log.Error($"\"{command.Path}\" never ends. It is left out.");
            return;
        }

        pieces.Add(command.Data);
        if (command.PartNumber < command.Parts) return;

        byte[] packed = [.. pieces.SelectMany(piece => piece)];
        if (frame.FindAsset<Asset>(command.Path) != null)
        {
            log.Error($"Asset with path {command.Path} already exists in Dynamic DB");
            return;
        }

        if (Read(command.Path, packed, frame.Context.Assets, out var problem) is not { } asset)
        {
            log.Error($"\"{command.Path}\" {problem}");
            return;
        }

        foreach (var mesh in Add(frame.Context, asset, packed)) frame.Signals.OnNavMeshInjected(mesh.Id);
    }

    /// <summary>Unpacks an asset. Null: the bytes aren't packed, or the asset is larger than <c>LargestAsset</c>.</summary>
    private static byte[]? Unpack(byte[] packed)
    {
        try
        {
            using var source = new GZipStream(new MemoryStream(packed), CompressionMode.Decompress);
            using var result = new MemoryStream();
            var buffer = new byte[1 << 16];
            while (source.Read(buffer) is var read and > 0)
            {
                result.Write(buffer, 0, read);
                if (result.Length > LargestAsset) return null;
            }

            return result.ToArray();
        }
        catch (InvalidDataException)
        {
            return null;
        }
    }

    /// <summary>Adds the asset to the session, and returns its navigation meshes.</summary>
    private NavMesh[] Add(SessionContext context, Asset asset, byte[] packed)
    {
        context.Assets.Add(asset);
        asset.Loaded(context.Assets);
        _added.Add((asset.Name, packed));
        return asset is MapDefinition map ? map.NavMeshes : [(NavMesh)asset];
    }

    /// <summary>Reads a navigation mesh, or a map as designers write it, which is baked when it is added. Null: the asset can't be used, and <c>problem</c>
    /// says why.</summary>
    private static Asset? Read(string path, byte[] packed, AssetDatabase assets, out string problem)
    {
        problem = "has no name.";
        if (string.IsNullOrEmpty(path)) return null;
        problem = "can't be unpacked.";
        if (Unpack(packed) is not { } bytes) return null;
        if (NavMeshStream.IsMesh(bytes))
        {
            problem = "is no navigation mesh.";
            return NavMeshStream.Read(path, bytes);
        }

        var map = GameContent.ReadOne<MapDefinition>(path, bytes, assets, out problem);
        if (map != null && MapLimits.ProblemsOf(map) is [var (field, text), ..])
        {
            map = null;
            problem = $"{field} {text}";
        }

        problem = $"is no map: {problem}";
        return map;
    }
}
