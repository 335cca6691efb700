using Draskel.Engine.Drawing;

namespace Draskel.Engine;

/// <summary>Particles in the interface. They are painted live, and fly as far as they like.</summary>
sealed class UiEffect(ParticleEffect effect) : Graphic
{
    protected internal override void Paint(Painter paint, Rect area) => effect.Paint(paint);
}
