namespace Draskel.Client;

/// <summary>Goes through the same points as another line.</summary>
public sealed class LineRendererCopier : Component
{
    public bool Alpha { get; init; }
    public required Line LineRendererToCopy { get; init; }

    protected override void OnFrame()
    {
        var (own, other) = (Node.Get<Line>()!, LineRendererToCopy);
        for (var i = 0; i < Math.Min(own.Points.Count, other.Points.Count); i++) own.Points[i] = other.Points[i];

        // Sets the colours only if they have changed, because setting `Start` or `End` creates a new gradient.
        if (Alpha && (own.Start.A, own.End.A) != (other.Start.A, other.End.A))
            (own.Start, own.End) = (own.Start with { A = other.Start.A }, own.End with { A = other.End.A });
    }
}
