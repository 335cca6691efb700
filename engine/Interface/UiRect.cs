using System.Numerics;

namespace Draskel.Engine;

/// A rectangle of the interface, placed by anchors in its parent's rectangle. 100 canvas units are one unit of the world.
public class UiRect(string name = "") : Node(name)
{
    public Vector2 AnchorMin { get; set; } = new(.5f);
    public Vector2 AnchorMax { get; set; } = new(.5f);

    /// Setting it moves the rectangle.
    public Vector2 Pivot { get; set; } = new(.5f);
    public Vector2 Anchored { get; set; }
    public Vector2 SizeDelta { get; set; } = new(100);
    public Vector2 OffsetMin { get; set; }
    public Vector2 OffsetMax { get; set; }
    public Vector2 Size { get; set; }

    public void SetFirst() => Index = 0;
    public void SetLast() => Index = int.MaxValue;

    /// In the world: bottom left, top left, top right, bottom right, turned with the rectangle.
    public Vector3[] Corners() => new Vector3[4];

    public bool ScreenToLocal(Vector2 screen, out Vector2 local)
    {
        local = default;
        return false;
    }
}
