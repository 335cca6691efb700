using System.Numerics;
using Raylib_cs;

namespace Draskel.Engine.Rendering;

/// <summary>The world as the sun sees it. Scenery is drawn into tiles, which are kept for later frames. Each frame copies the tiles around the character
/// together and adds what moves.</summary>
internal sealed class ShadowMap(int size) : IDisposable
{
    /// <summary>How far the camera is from the ground at the origin: enough for maps 200 wide. Equal for all tiles, so that their depths fit together.</summary>
    private const float Distance = 110;

    /// <summary>The map follows the character in steps of this many texels: whole ones, so that edges of shadows don't crawl.</summary>
    private const int Step = 16;

    /// <summary>How many tiles are kept. A frame needs at most 9; the others are there when the character comes back.</summary>
    private const int MostTiles = 16;

    private readonly record struct View(SceneryLayer Scenery, int Revision, Vector3 TowardsSun, float Width);

    private sealed class Tile(int size)
    {
        public readonly DepthTarget Target = new(size);
        public int Column, Row, LastUse;
        public bool Drawn;
    }

    private readonly int _tileSize = size / 2;
    private readonly DepthTarget _frame = new(size);
    private readonly List<Tile> _tiles = [];
    private View _view;
    private Vector3 _right, _up;
    private int _left, _bottom, _now;

    public uint Texture => _frame.Texture;

    /// <summary>From the world to the map.</summary>
    public Matrix4x4 Matrix { get; private set; }

    private float Texel => _view.Width / size;

    public void Follow(Stage stage)
    {
        var next = new View(stage.Scenery, stage.Scenery.Revision, stage.TowardsSun, stage.ShadowWidth);
        if (next != _view) Forget();
        _view = next;
        _right = Vector3.Normalize(Vector3.Cross(-Vector3.UnitZ, _view.TowardsSun));
        _up = Vector3.Cross(_view.TowardsSun, _right);
        _left = Snap(Vector3.Dot(stage.ShadowCenter, _right)) - size / 2;
        _bottom = Snap(Vector3.Dot(stage.ShadowCenter, _up)) - size / 2;
        _now++;
    }

    private void Forget()
    {
        foreach (var tile in _tiles) tile.Drawn = false;
    }

    /// <summary>Begins to draw the scenery of a tile that is still missing. False: no tile is missing.</summary>
    public bool BeginMissingTile()
    {
        if (!_view.Scenery.ThrowsShadows) return false;
        for (var column = FirstTile(_left); column * _tileSize < _left + size; column++)
            for (var row = FirstTile(_bottom); row * _tileSize < _bottom + size; row++)
            {
                if (Find(column, row) is not null) continue;
                Begin(column, row);
                return true;
            }
        return false;
    }

    public void BeginFrame()
    {
        foreach (var tile in _tiles)
            if (tile.Drawn) Copy(tile);
        _frame.Begin();
        if (!_view.Scenery.ThrowsShadows) Raylib.ClearBackground(Color.White);
        LookAt(_left, _bottom, size);
    }

    public void End() => Raylib.EndTextureMode();

    public void Dispose()
    {
        foreach (var tile in _tiles) tile.Target.Dispose();
        _frame.Dispose();
    }

    private Tile? Find(int column, int row)
    {
        foreach (var tile in _tiles)
        {
            if (!tile.Drawn || tile.Column != column || tile.Row != row) continue;
            tile.LastUse = _now;
            return tile;
        }
        return null;
    }

    private void Begin(int column, int row)
    {
        var tile = _tiles.Find(tile => !tile.Drawn);
        if (tile is null && _tiles.Count < MostTiles) _tiles.Add(tile = new(_tileSize));
        tile ??= _tiles.MinBy(tile => tile.LastUse)!;
        tile.Column = column;
        tile.Row = row;
        tile.LastUse = _now;
        tile.Drawn = true;

        tile.Target.Begin();
        Raylib.ClearBackground(Color.White);
        LookAt(column * _tileSize, row * _tileSize, _tileSize);
    }

    private void Copy(Tile tile)
    {
        int fromLeft = Math.Max(_left, tile.Column * _tileSize), fromBottom = Math.Max(_bottom, tile.Row * _tileSize);
        var width = Math.Min(_left + size, (tile.Column + 1) * _tileSize) - fromLeft;
        var height = Math.Min(_bottom + size, (tile.Row + 1) * _tileSize) - fromBottom;
        if (width <= 0 || height <= 0) return;
        tile.Target.CopyTo(_frame, fromLeft - tile.Column * _tileSize, fromBottom - tile.Row * _tileSize,
            fromLeft - _left, fromBottom - _bottom, width, height);
    }

    /// <summary>Looks at a square of texels, counted from the world's origin.</summary>
    private void LookAt(int left, int bottom, int side)
    {
        var middle = _right * ((left + side / 2) * Texel) + _up * ((bottom + side / 2) * Texel);
        var camera = new Camera3D(middle + _view.TowardsSun * Distance, middle, -Vector3.UnitZ, side * Texel, CameraProjection.Orthographic);
        Matrix = camera.ToPicture(aspect: 1, near: 1, far: 2 * Distance);
    }

    private int Snap(float position) => (int)MathF.Round(position / Texel / Step) * Step;

    private int FirstTile(int texel) => (int)MathF.Floor(texel / (float)_tileSize);
}
