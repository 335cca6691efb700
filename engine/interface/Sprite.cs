using System.Reflection;
using Draskel.Engine.Themes;

namespace Draskel.Engine;

/// <summary>A picture on the shared sheet: an item, outfit or figure by its id, as "rifle", or an icon, as "icon/coins".</summary>
public sealed record Sprite(string Name)
{
    private const string IconFolder = "icon/";

    private static readonly Dictionary<string, int> Icons = typeof(Icon).GetFields(BindingFlags.Public | BindingFlags.Static)
        .ToDictionary(icon => icon.Name, icon => (int)icon.GetRawConstantValue()!, StringComparer.OrdinalIgnoreCase);

    /// <summary>The icon's number in the icon font. 0: the sprite is a picture.</summary>
    internal int Codepoint { get; } = Name.StartsWith(IconFolder, StringComparison.Ordinal) ? Find(Name[IconFolder.Length..]) : 0;

    /// <summary><c>icon</c>: one of the constants in <c>Icon</c>.</summary>
    public static Sprite Of(int icon) => new(IconFolder + Icons.First(pair => pair.Value == icon).Key);

    private static int Find(string icon) => Icons.TryGetValue(icon, out var codepoint) ? codepoint
        : throw new ArgumentException($"There is no icon \"{icon}\". Take one of {string.Join(", ", Icons.Keys)}, or add it to Icon.");
}

/// <summary>Colours from one side of a picture to the other.</summary>
public readonly record struct ColorGradient(Color From, Color To);

/// <summary>Colours from the top of a line of text to its foot.</summary>
public readonly record struct TextGradient(Color Top, Color Bottom);
