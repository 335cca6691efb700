namespace Draskel.Engine.Audio.Synthesis;

/// <summary>A value that changes with time, such as a pitch, a filter's cutoff or a level. A plain number converts to a value that stays the same.</summary>
public readonly struct AutomationCurve(Func<float, float> at)
{
    public float At(float seconds) => at(seconds);

    public static implicit operator AutomationCurve(double value) => new(_ => (float)value);

    /// <summary>Moves from one value to the other, fast at first and then ever more slowly, like the pitch of a struck drum.</summary>
    public static AutomationCurve Settle(double from, double to, double seconds)
    {
        var rate = (float)(-4 / seconds);
        return new(t => (float)to + (float)(from - to) * MathF.Exp(rate * t));
    }

    /// <summary>Straight lines through evenly spaced points; the last value stays.</summary>
    public static AutomationCurve Through(double seconds, params double[] points) => new(t =>
    {
        var place = Math.Clamp(t / (float)seconds, 0, 1) * (points.Length - 1);
        var index = Math.Min((int)place, points.Length - 2);
        return (float)(points[index] + (points[index + 1] - points[index]) * (place - index));
    });

    /// <summary>Swings around the middle, <c>times</c> a second.</summary>
    public static AutomationCurve Wave(double middle, double swing, double times, double start = 0) =>
        new(t => (float)(middle + swing * Math.Sin(Math.Tau * (times * t + start))));

    public static AutomationCurve operator *(AutomationCurve one, AutomationCurve other) => new(t => one.At(t) * other.At(t));

    public static AutomationCurve operator +(AutomationCurve one, AutomationCurve other) => new(t => one.At(t) + other.At(t));
}
