using System.Numerics;
using Draskel.Engine.Figures;
using Raylib_cs;

namespace Draskel.Engine.Rendering;

/// <summary>Tells the graphics card where the parts of all figures are. The texture has one row for each figure, so all figures that share a mesh are drawn in
/// one call.</summary>
internal sealed unsafe class BoneTexture : IDisposable
{
    public const int Unit = 12;

    /// <summary>Three texels for each part, then one for the paint.</summary>
    public const int Width = 3 * PartsBySide.Count + 1;

    private const PixelFormat Format = PixelFormat.UncompressedR32G32B32A32;

    private Vector4[] _texels = new Vector4[32 * Width];
    private int _rowsOnCard;

    public uint Texture { get; private set; }
    public int Count { get; private set; }

    public void Clear() => Count = 0;

    /// <summary>Adds a row for one more figure, and returns it to be filled.</summary>
    public Span<Vector4> Next()
    {
        if ((Count + 1) * Width > _texels.Length) Array.Resize(ref _texels, 2 * _texels.Length);
        return _texels.AsSpan(Count++ * Width, Width);
    }

    public void Upload()
    {
        if (Count == 0) return;
        fixed (Vector4* first = _texels)
        {
            if (_rowsOnCard < Count)
            {
                Dispose();
                _rowsOnCard = _texels.Length / Width;
                Texture = Rlgl.LoadTexture(first, Width, _rowsOnCard, Format, 1);
            }
            else Rlgl.UpdateTexture(Texture, 0, 0, Width, Count, Format, first);
        }
    }

    public void Dispose()
    {
        if (Texture != 0) Rlgl.UnloadTexture(Texture);
    }
}
