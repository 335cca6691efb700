namespace Draskel.Engine;

/// Rich text: b, color, size and sprite tags; tags left open end with the text.
public class Text : Graphic
{
    public string Value { get; set; } = "";
    public float FontSize { get; set; } = 32;
    public TextGradient? Gradient { get; set; }
    public bool GradientOn { get; set; }

    /// Letters without the tags.
    public int CharacterCount => Value.Length;
    public int MaxVisible { get; set; } = int.MaxValue;

    /// A text's content changed or it was activated; never for its colour or how much of it shows.
    public static Notice<Text> Changed { get; } = new();

    internal static void RaiseChanged() { }
}
