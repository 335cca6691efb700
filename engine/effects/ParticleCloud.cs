using System.Numerics;
using Draskel.Engine.Rendering;
using Draskel.Engine.Shapes;
using Draskel.Engine.Themes;

namespace Draskel.Engine.Effects;

/// <summary>The living particles of one effect, in the game's axes. New particles reuse the memory of dead ones, so nothing is allocated.</summary>
internal sealed partial class ParticleCloud(Emitter look, float lifetime)
{
    private const int MostParticles = 256;

    /// <summary><c>Arriving</c>: during which share of its life a particle grows from nothing. <c>Leaving</c>: during which share, at the end, it
    /// fades.</summary>
    private const float Arriving = .12f, Leaving = .45f;

    private struct Particle
    {
        public Vector3 At, Velocity;
        public float Age, Life, Turn, Size;
    }

    private readonly Particle[] _particles = new Particle[Math.Clamp(2 * look.Burst + (int)(look.Rate * lifetime) + 8, 8, MostParticles)];

    /// <summary>Particles are born at a steady rate. This is the fraction of the next one that is due already.</summary>
    private float _due;

    public int Count { get; private set; }

    public bool Shows(Emitter emitter, float seconds) => (look, lifetime) == (emitter, seconds);

    public void Clear() => Count = 0;

    public void Burst(in Matrix4x4 place)
    {
        for (var i = 0; i < look.Burst; i++) Add(place);
    }

    public void Emit(in Matrix4x4 place)
    {
        for (_due += look.Rate * Clock.Delta; _due >= 1; _due--) Add(place);
    }

    public void Step()
    {
        var slower = MathF.Exp(-look.Drag * Clock.Delta);
        for (var i = Count - 1; i >= 0; i--)
        {
            ref var particle = ref _particles[i];
            particle.Age += Clock.Delta;
            if (particle.Age >= particle.Life)
            {
                particle = _particles[--Count];
                continue;
            }
            particle.Velocity = particle.Velocity * slower - Vector3.UnitY * (look.Gravity * Clock.Delta);
            particle.At += particle.Velocity * Clock.Delta;
        }
    }

    /// <summary><c>size</c>: how large a unit of the <c>Emitter</c> is in the world.</summary>
    public void Draw(Stage stage, in Matrix4x4 place, float size)
    {
        for (var i = 0; i < Count; i++)
        {
            ref var particle = ref _particles[i];
            var (age, radius, tint) = Seen(particle, size);
            var at = AxisConversion.Of(Vector3.Transform(particle.At, place));
            var color = tint.Rgb;
            if (radius <= 0) continue;

            switch (look.Shape)
            {
                case ParticleShape.Ball: stage.Lumps.Ball(at, radius, Palette.ToVector(color), look.Adds); break;
                case ParticleShape.Clod: stage.Lumps.Clod(at, radius, Palette.ToVector(color), particle.Turn * 90 + age * 400); break;
                case ParticleShape.Glow: stage.Effects.Face(EffectShape.Glow, at, radius, tint); break;
                case ParticleShape.Star: stage.Effects.Face(EffectShape.Star, at, radius, tint, particle.Turn + age); break;
                case ParticleShape.Ring: stage.Effects.Face(EffectShape.Ring, at, radius, tint); break;
                case ParticleShape.FlatRing: stage.Effects.Flat(EffectShape.Ring, at, radius, tint); break;
                case ParticleShape.FlatGlow: stage.Effects.Flat(EffectShape.Glow, at, radius, tint); break;
                case ParticleShape.Spark:
                    var along = AxisConversion.Of(Vector3.TransformNormal(particle.Velocity, place));
                    var length = along.Length();
                    if (length > .01f) stage.Effects.Line(EffectShape.Streak, at - along / length * (4 * radius), at, radius, tint);
                    break;
            }
        }
    }

    private (float Age, float Radius, BlendColor Tint) Seen(in Particle particle, float size)
    {
        var age = particle.Age / particle.Life;
        var radius = float.Lerp(look.Size, look.EndSize, age * age) * particle.Size * Easing.Between(0, Arriving, age) * size;
        var alpha = look.Alpha * (1 - Easing.Between(1 - Leaving, 1, age));
        return (age, radius, new(look.EndColor < 0 ? look.Color : Palette.Mix(look.Color, look.EndColor, age), alpha, look.Adds));
    }

    private void Add(in Matrix4x4 place)
    {
        if (Count == _particles.Length) return;
        var around = ClientRandom.InCircle() * look.Radius;
        var at = new Vector3(around.X, ClientRandom.Next(0, look.Height), around.Y);
        _particles[Count++] = new()
        {
            At = Vector3.Transform(at, place),
            Velocity = Vector3.TransformNormal(Direction() * (look.Speed * ClientRandom.Next(1 - look.Uneven, 1)), place),
            Life = lifetime * ClientRandom.Next(1 - look.Uneven, 1),
            Size = ClientRandom.Next(1 - look.Uneven, 1),
            Turn = ClientRandom.Next(0, MathF.Tau),
        };
    }

    private Vector3 Direction()
    {
        var (sin, cos) = MathF.SinCos(float.DegreesToRadians(look.Spread) * MathF.Sqrt(ClientRandom.Next(0, 1f)));
        var (aside, across) = MathF.SinCos(ClientRandom.Next(0, MathF.Tau));
        return look.Ahead ? new(aside * sin, across * sin, cos) : new(aside * sin, cos, across * sin);
    }
}
