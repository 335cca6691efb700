using Draskel.Engine.Drawing;

namespace Draskel.Engine;

/// <summary>Particles in the interface. They are drawn again in each frame, and can fly out of the rectangle that they belong to.</summary>
internal sealed class UiEffect(ParticleEffect effect) : Graphic
{
    protected internal override void Paint(Painter paint, Rect area) => effect.Paint(paint);
}
