namespace Draskel.Client;

/// <summary>How something speeds up and slows down: by one of the named eases, or along a designer's curve.</summary>
public readonly record struct EditorEase(Ease Ease, Curve? CustomCurve = null)
{
    public EditorEase(Curve customCurve) : this(Ease.Linear, customCurve) { }

    public bool UseCustomCurve => CustomCurve != null;
}
