using System.IO.Compression;
using System.Text;

namespace Draskel.Simulation;

/// Puts assets together that a client made for this session and sent in pieces.
public sealed class InjectAssetSystem : FreeSystem, ISignalOnMapChanged, ISharedState
{
    private const int PieceSize = 4096;
    private const int MostPieces = 255;

    /// Unpacked. The maps of the game take 20 kB.
    private const int LargestAsset = 1 << 20;

    private readonly List<byte[]>?[] _pieces = new List<byte[]>?[PlayerInputs.Slots];

    /// What was added to this session's assets, as it came.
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

    /// A peer that joins now needs what was added, and the pieces that wait for the rest.
    public void Serialize(SessionContext context, BitStream stream)
    {
        SerializeAdded(context, stream);
        for (var slot = 0; slot < _pieces.Length; slot++)
        {
            var count = stream.SerializeCount(_pieces[slot]?.Count ?? 0, 32);
            if (stream.IsReading) _pieces[slot] = count == 0 ? null : [.. Enumerable.Repeat(Array.Empty<byte>(), count)];
            for (var i = 0; i < count; i++)
            {
                byte[]? piece = _pieces[slot]![i];
                stream.Serialize(ref piece);
                _pieces[slot]![i] = piece!;
            }
        }
    }

    private void SerializeAdded(SessionContext context, BitStream stream)
    {
        var count = stream.SerializeCount(_added.Count, 64);
        for (var i = 0; i < count; i++)
        {
            var path = stream.IsWriting ? Encoding.UTF8.GetBytes(_added[i].Path) : null;
            var packed = stream.IsWriting ? _added[i].Packed : null;
            stream.Serialize(ref path);
            stream.Serialize(ref packed);
            if (stream.IsReading && context.Assets.Find<Asset>(Encoding.UTF8.GetString(path!)) == null)
                Add(context, Encoding.UTF8.GetString(path!), packed!);
        }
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

        foreach (var mesh in Add(frame.Context, command.Path, [.. pieces.SelectMany(piece => piece)]))
            frame.Signals.OnNavMeshInjected(mesh.Id);
    }

    /// None for bytes that aren't packed or would fill the memory.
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

    /// Players make maps and meshes. Maps come as designers write them, and are baked here. Answers the meshes that are there now.
    private NavMesh[] Add(SessionContext context, string path, byte[] packed)
    {
        var (assets, log) = (context.Assets, context.Log);
        if (assets.Find<Asset>(path) != null)
        {
            log.Error($"Asset with path {path} aleady exists in Dynamic DB");
            return [];
        }

        if (Unpack(packed) is not { } bytes)
        {
            log.Error($"\"{path}\" can't be unpacked.");
            return [];
        }

        if (Read(path, bytes, assets, out var problem) is not { } asset)
        {
            log.Error($"\"{path}\" is {problem}");
            return [];
        }

        assets.Add(asset);
        asset.Loaded(assets);
        _added.Add((path, packed));
        return asset is MapDrawing map ? map.NavMeshes : [(NavMesh)asset];
    }

    private static Asset? Read(string path, byte[] bytes, AssetDatabase assets, out string problem)
    {
        if (NavMeshStream.IsMesh(bytes))
        {
            problem = "no navigation mesh.";
            return NavMeshStream.Read(path, bytes);
        }

        var map = GameContent.ReadOne<MapDrawing>(path, bytes, assets, out problem);
        if (map != null && MapLimits.ProblemsOf(map) is [var (field, text), ..]) (map, problem) = (null, $"{field} {text}");
        problem = $"no map: {problem}";
        return map;
    }
}
