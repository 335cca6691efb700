using Draskel.Engine.Rendering;

namespace Draskel.Engine;

/// <summary>Something that is drawn into the world in each frame, such as a line, a trail or a mark on the ground.</summary>
public abstract class DrawnShape : Component
{
    protected internal abstract void Draw(Stage stage);

    internal override void SwitchedOn() => VisibleObjects.Shapes.Add(this);
    internal override void SwitchedOff() => VisibleObjects.Shapes.Remove(this);
}
