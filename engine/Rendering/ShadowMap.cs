using System.Numerics;
using Raylib_cs;

namespace Draskel.Engine.Rendering;

/// <summary>The world as the sun sees it. Scenery is drawn into tiles, which are kept for later frames. Each frame copies the tiles around the character
/// together and adds what moves.</summary>
sealed class ShadowMap(int size) : IDisposable
{
    /// <summary>How far the camera is from the ground at the origin: enough for maps 200 wide. Equal for all tiles, so that their depths fit together.</summary>
    const float Distance = 110;

    /// <summary>The map follows the character in steps of this many texels: whole ones, so that edges of shadows don't crawl.</summary>
    const int Step = 16;

    /// <summary>How many tiles are kept. A frame needs at most 9; the others are there when the character comes back.</summary>
    const int MostTiles = 16;

    readonly record struct View(SceneryLayer Scenery, int Revision, Vector3 TowardsSun, float Width);

    sealed class Tile(int size)
    {
        public readonly DepthTarget Target = new(size);
        public int Column, Row, LastUse;
        public bool Drawn;
    }

    readonly int tileSize = size / 2;
    readonly DepthTarget frame = new(size);
    readonly List<Tile> tiles = [];
    View view;
    Vector3 right, up;
    int left, bottom, now;

    public uint Texture => frame.Texture;

    /// <summary>From the world to the map.</summary>
    public Matrix4x4 Matrix { get; private set; }

    float Texel => view.Width / size;

    public void Follow(Stage stage)
    {
        var next = new View(stage.Scenery, stage.Scenery.Revision, stage.TowardsSun, stage.ShadowWidth);
        if (next != view) Forget();
        view = next;
        right = Vector3.Normalize(Vector3.Cross(-Vector3.UnitZ, view.TowardsSun));
        up = Vector3.Cross(view.TowardsSun, right);
        left = Snap(Vector3.Dot(stage.ShadowCenter, right)) - size / 2;
        bottom = Snap(Vector3.Dot(stage.ShadowCenter, up)) - size / 2;
        now++;
    }

    void Forget()
    {
        foreach (var tile in tiles) tile.Drawn = false;
    }

    /// <summary>Begins to draw the scenery of a tile that is still missing. False: no tile is missing.</summary>
    public bool BeginMissingTile()
    {
        if (!view.Scenery.ThrowsShadows) return false;
        for (var column = FirstTile(left); column * tileSize < left + size; column++)
            for (var row = FirstTile(bottom); row * tileSize < bottom + size; row++)
            {
                if (Find(column, row) is not null) continue;
                Begin(column, row);
                return true;
            }
        return false;
    }

    public void BeginFrame()
    {
        foreach (var tile in tiles)
            if (tile.Drawn) Copy(tile);
        frame.Begin();
        if (!view.Scenery.ThrowsShadows) Raylib.ClearBackground(Color.White);
        LookAt(left, bottom, size);
    }

    public void End() => Raylib.EndTextureMode();

    public void Dispose()
    {
        foreach (var tile in tiles) tile.Target.Dispose();
        frame.Dispose();
    }

    Tile? Find(int column, int row)
    {
        foreach (var tile in tiles)
        {
            if (!tile.Drawn || tile.Column != column || tile.Row != row) continue;
            tile.LastUse = now;
            return tile;
        }
        return null;
    }

    void Begin(int column, int row)
    {
        var tile = tiles.Find(tile => !tile.Drawn);
        if (tile is null && tiles.Count < MostTiles) tiles.Add(tile = new(tileSize));
        tile ??= tiles.MinBy(tile => tile.LastUse)!;
        tile.Column = column;
        tile.Row = row;
        tile.LastUse = now;
        tile.Drawn = true;

        tile.Target.Begin();
        Raylib.ClearBackground(Color.White);
        LookAt(column * tileSize, row * tileSize, tileSize);
    }

    void Copy(Tile tile)
    {
        int fromLeft = Math.Max(left, tile.Column * tileSize), fromBottom = Math.Max(bottom, tile.Row * tileSize);
        var width = Math.Min(left + size, (tile.Column + 1) * tileSize) - fromLeft;
        var height = Math.Min(bottom + size, (tile.Row + 1) * tileSize) - fromBottom;
        if (width <= 0 || height <= 0) return;
        tile.Target.CopyTo(frame, fromLeft - tile.Column * tileSize, fromBottom - tile.Row * tileSize,
            fromLeft - left, fromBottom - bottom, width, height);
    }

    /// <summary>Looks at a square of texels, counted from the world's origin.</summary>
    void LookAt(int left, int bottom, int side)
    {
        var middle = right * ((left + side / 2) * Texel) + up * ((bottom + side / 2) * Texel);
        var camera = new Camera3D(middle + view.TowardsSun * Distance, middle, -Vector3.UnitZ, side * Texel, CameraProjection.Orthographic);
        Matrix = camera.ToPicture(aspect: 1, near: 1, far: 2 * Distance);
    }

    int Snap(float position) => (int)MathF.Round(position / Texel / Step) * Step;

    int FirstTile(int texel) => (int)MathF.Floor(texel / (float)tileSize);
}
