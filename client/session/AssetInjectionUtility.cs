using System.IO.Compression;
using static Draskel.Simulation.InjectAssetSystem;

namespace Draskel.Client;

/// <summary>Sends a map or a mesh that this client has made to everybody in the session.</summary>
public static class AssetInjectionUtility
{
    public static void InjectAsset(Game game, int player, string assetName, NavMesh mesh) =>
        InjectAsset(game, player, assetName, NavMeshStream.Write(mesh));

    /// <summary><c>data</c>: a map's file as designers write it, or a mesh.</summary>
    public static void InjectAsset(Game game, int player, string assetName, byte[] data)
    {
        using var packed = new MemoryStream();
        using (var packing = new GZipStream(packed, CompressionLevel.SmallestSize, leaveOpen: true)) packing.Write(data);
        var pieces = packed.ToArray().Chunk(PieceSize).ToArray();
        if (pieces.Length > MostPieces)
            throw new ArgumentException(
                $"\"{assetName}\" is too large: packed it may have {PieceSize * MostPieces:N0} bytes, and it has {packed.Length:N0}.");

        for (var i = 0; i < pieces.Length; i++)
            game.Send(player, new InjectAssetCommand
            {
                Path = assetName, Data = pieces[i], PartNumber = (byte)(i + 1), Parts = (byte)pieces.Length,
            });
        Log.Info(pieces.Length == 1
            ? $"Created single InjectAssetCommand. Path: {assetName}. Data size: {data.Length:N0} -> {packed.Length:N0}."
            : $"Created Multi InjectAssetCommand. Path: {assetName}. Parts: {pieces.Length}. Data size {data.Length:N0} -> {packed.Length:N0}.");
    }
}
