using System.IO.Compression;

namespace Draskel.Simulation;

/// Puts assets together that a client made for this session and sent in pieces.
public sealed class InjectAssetSystem : FreeSystem, ISignalOnMapChanged, ISharedState
{
    private const int PieceSize = 4096;
    private const int LargestAsset = 64 << 20;

    private readonly List<byte[]>?[] _pieces = new List<byte[]>?[PlayerInputs.Slots];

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

    /// Pieces that wait for the rest: a peer that joins now needs them too.
    public void Serialize(BitStream stream)
    {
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

    private void Take(Frame frame, int slot, InjectAssetCommand command)
    {
        var log = frame.Context.Log;
        log.Info($"Received InjectAssetCommand: {command.Path} {command.PartNumber}/{command.Parts} - {command.Data.Length}");

        var pieces = _pieces[slot] ??= [];
        if (command.PartNumber == 1) pieces.Clear();
        if (command.PartNumber < command.Parts && command.Data.Length != PieceSize)
        {
            log.Error($"Part {command.PartNumber} of \"{command.Path}\" has {command.Data.Length} bytes instead of {PieceSize}. It is left out.");
            return;
        }

        pieces.Add(command.Data);
        if (command.PartNumber < command.Parts) return;

        if (Unpack([.. pieces.SelectMany(piece => piece)]) is not { } bytes) log.Error($"\"{command.Path}\" can't be unpacked.");
        else Add(frame, command.Path, bytes);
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

    /// Maps are all that players make themselves. They come as designers write them, and are baked here.
    private static void Add(Frame frame, string path, byte[] bytes)
    {
        var (assets, log) = (frame.Context.Assets, frame.Context.Log);
        if (assets.Find<Asset>(path) != null)
        {
            log.Error($"Asset with path {path} aleady exists in Dynamic DB");
            return;
        }

        if (GameContent.ReadOne<MapDrawing>(path, bytes, assets, out var problem) is not { } map)
        {
            log.Error($"\"{path}\" is no map: {problem}");
            return;
        }

        assets.Add(map);
        map.Loaded(assets);
        foreach (var mesh in map.NavMeshes) frame.Signals.OnNavMeshInjected(mesh.Id);
    }
}
