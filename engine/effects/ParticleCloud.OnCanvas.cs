using System.Numerics;
using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Engine.Effects;

// Draws the particles flat, for effects that play in the interface.
internal sealed partial class ParticleCloud
{
    /// <summary><c>size</c>: how many canvas units a unit of the <c>Emitter</c> has.</summary>
    public void Paint(Painter paint, in Matrix4x4 place, float size)
    {
        for (var i = 0; i < Count; i++)
        {
            ref var particle = ref _particles[i];
            var (age, radius, tint) = Seen(particle, size);
            if (radius < .5f) continue;
            var at = UiCamera.ToCanvas(Vector3.Transform(particle.At, place));
            var flight = Vector3.TransformNormal(particle.Velocity, place);
            Paint(paint, at, radius, Colors.Hex(tint.Rgb, tint.Alpha), particle.Turn + age, new(flight.X, -flight.Y));
        }
    }

    private void Paint(Painter paint, Vector2 at, float radius, Color color, float turn, Vector2 flight)
    {
        switch (look.Shape)
        {
            case ParticleShape.Ball or ParticleShape.Clod: paint.Disc(at, radius, new Ramp(color.Lighter(.3f), color.Darker(.15f))); break;
            case ParticleShape.Ring or ParticleShape.FlatRing: paint.Ring(at, radius, radius * .15f, color); break;
            case ParticleShape.Star:
                using (paint.Turned(at, turn)) paint.Icon(Icon.Star, 2 * radius, at, color);
                break;
            case ParticleShape.Spark:
                using (paint.Turned(at, MathF.Atan2(flight.Y, flight.X)))
                    paint.Fill(new(at.X - 4 * radius, at.Y - radius / 2, 4 * radius, radius), radius / 2, color);
                break;
            default: paint.Blur(Rect.Around(at, radius), radius / 2, radius * .7f, color); break;
        }
    }
}
