using Draskel.Engine.Rendering;

namespace Draskel.Engine;

/// <summary>Puts itself on the stage in each frame: lines, trails, marks on the ground.</summary>
public abstract class DrawnShape : Component
{
    protected internal abstract void Draw(Stage stage);

    internal override void SwitchedOn() => VisibleObjects.Shapes.Add(this);
    internal override void SwitchedOff() => VisibleObjects.Shapes.Remove(this);
}
