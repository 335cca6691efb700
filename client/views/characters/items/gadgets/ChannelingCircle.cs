namespace Draskel.Client;

/// <summary>A ring on the ground that closes clockwise. It doesn't turn with its owner.</summary>
public sealed class ChannelingCircle : Line
{
    private const int Pieces = 40;
    private const float Radius = .9f, Height = .15f;

    private static readonly Color Green = new(18, 200, 106);

    /// <summary>How much of the ring is closed, from 0 to 1.</summary>
    public float Fill { get; private set; }

    public static ChannelingCircle Under(Node parent, float seconds)
    {
        var circle = new ChannelingCircle { Width = .17f, Start = Green, End = Green, Points = new(Pieces + 1) };
        parent.Add(new Node("Channeling")
        {
            LocalScale = new(Radius), Components = { circle, new GroundMark { Shape = MarkShape.Disc, Color = Green with { A = 70 } } },
        });
        Tweens.To(circle, () => circle.Fill, fill => circle.Fill = fill, 1f, seconds).Ease(Ease.Linear);
        return circle;
    }

    protected override void OnLateFrame()
    {
        Points.Clear();
        for (var i = 0; i <= Pieces; i++)
        {
            var (sin, cos) = MathF.SinCos(MathF.Tau * Fill * i / Pieces);
            Points.Add(Node.Position + new Vector3(sin * Radius, Height, cos * Radius));
        }
    }
}
