namespace Draskel.Client;

/// How something speeds up and slows down: by one of the named eases, or along a designer's curve.
public readonly record struct EditorEase(Ease ease, Curve? customCurve = null)
{
    public EditorEase(Curve customCurve) : this(Ease.Linear, customCurve) { }

    public bool useCustomCurve => customCurve != null;
}
