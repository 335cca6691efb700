using System.Numerics;
using Draskel.Engine.Rendering;

namespace Draskel.Engine;

public enum Blend
{
    Lit,

    /// <summary>The model is plain red, whatever light falls on it. This shows for a moment that it was hit.</summary>
    Unlit,

    /// <summary>Like <c>Unlit</c>, for a character on the player's team: it is pale, and its helmet keeps its colour. Red stands for enemies.</summary>
    UnlitOurs,

    /// <summary><c>Alpha</c> and the alpha of the base colour say how much the model covers.</summary>
    Transparent,

    /// <summary>Cloaked: faint, with a bright rim.</summary>
    SeeThrough,
}

/// <summary>How a model looks besides its own colours.</summary>
public class Material
{
    private const string BaseColor = "_BaseColor", EmissionColor = "_EmissionColor";

    // How much light a model gives off at full emission, like a lamp.
    private const float FullGlow = 2;

    private Color _color = Color.White, _emission = Color.Black;

    /// <summary>"_BaseColor" is multiplied with the model's colours; "_EmissionColor" is light that it gives off.</summary>
    public Color this[string name]
    {
        get => name switch
        {
            BaseColor => _color,
            EmissionColor => _emission,
            _ => Color.White,
        };
        set
        {
            if (name == BaseColor) _color = value;
            else if (name == EmissionColor) _emission = value;
        }
    }

    public Blend Blend { get; set; }
    public float Alpha { get; set; } = 1;

    public Material Copy() => (Material)MemberwiseClone();

    internal bool IsGhost => Blend >= Blend.Transparent || Alpha < 1;

    /// <summary>The model's colour and the way it is drawn, encoded as the shader world.glsl reads them. <c>opacity</c>: below 1 makes any model
    /// transparent.</summary>
    internal Vector4 Paint(float opacity = 1)
    {
        var tint = ToVector(_color);
        if (IsGhost || opacity < 1) return new(tint, Blend == Blend.SeeThrough ? -1 : Alpha * opacity * _color.A / 255);
        if (Blend == Blend.Unlit) return new(tint, -1);
        if (Blend == Blend.UnlitOurs) return new(tint, -PaintEncoding.OursStruck);

        var light = ToVector(_emission);
        var strength = MathF.Max(light.X, MathF.Max(light.Y, light.Z));
        return strength == 0 ? new(tint, 0) : new(Vector3.Lerp(tint, light / strength, strength), strength * FullGlow);
    }

    private static Vector3 ToVector(Color color) => new Vector3(color.R, color.G, color.B) / 255;
}
