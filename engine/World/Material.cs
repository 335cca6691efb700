namespace Draskel.Engine;

public enum Blend { Lit, Unlit, Transparent, SeeThrough }

public class Material
{
    readonly Dictionary<string, Color> colors = [];

    /// "_BaseColor" or "_EmissionColor".
    public Color this[string name]
    {
        get => colors.GetValueOrDefault(name, Color.White);
        set => colors[name] = value;
    }

    public Texture? Texture { get; set; }
    public Blend Blend { get; set; }
    public float Alpha { get; set; } = 1;
}
