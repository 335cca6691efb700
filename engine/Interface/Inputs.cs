namespace Draskel.Engine;

public class Slider : Component
{
    public float Min { get; set; }
    public float Max { get; set; } = 1;
    public float Value { get; set; }

    /// Also raised when code sets the value.
    public Notice<float> Changed { get; } = new();
}

public class Toggle : Component
{
    public bool On { get; set; }

    /// Also raised when code sets it.
    public Notice<bool> Changed { get; } = new();
}

public class TextInput : Component
{
    public string Value { get; set; } = "";

    /// Also raised when code sets the value.
    public Notice<string> Changed { get; } = new();
    public Notice<string> EndEdit { get; } = new();
}
