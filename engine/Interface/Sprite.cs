namespace Draskel.Engine;

/// A picture on the shared sheet.
public sealed record Sprite(string Name);

/// Colours from one side of a picture to the other.
public readonly record struct ColorGradient(Color From, Color To);

/// Colours from the top of a line of text to its foot.
public readonly record struct TextGradient(Color Top, Color Bottom);
