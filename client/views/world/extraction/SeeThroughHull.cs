namespace Draskel.Client;

/// <summary>Makes a helicopter see-through while a character is behind it: the local player has to see himself there, and his attackers.</summary>
public sealed class SeeThroughHull : Component
{
    private const float Faint = .35f, FadeSeconds = .2f, Chest = .9f;

    /// <summary>The space that the helicopter's cabin covers, with room for arms and heads: the height of its widest part, where its middle lies, and how far
    /// it reaches from there.</summary>
    private const float Height = 1, Middle = -.1f, HalfWidth = 1.2f, HalfLength = 2.2f;

    private Renderer[] _parts = [];

    public float Opacity { get; private set; } = 1;

    protected override void OnStarted() => _parts = Node.AllInChildren<Renderer>(inactive: true);

    protected override void OnFrame()
    {
        if (!Q.IsRunning) return;
        var isInTheWay = !Q.FP.IsAboard(Q.Me) && (Hides<PlayerCharacter>() || Hides<Enemy>());
        var opacity = ViewPieces.MoveTowards(Opacity, isInTheWay ? Faint : 1, Clock.Delta / FadeSeconds);
        if (opacity == Opacity) return;
        Opacity = opacity;
        foreach (var part in _parts)
            foreach (var material in part.Materials) material.Alpha = opacity;
    }

    private bool Hides<T>() where T : unmanaged, IComponent<T>
    {
        foreach (var figure in Q.FP.Each<T>())
            if (!Q.FP.IsOutOfRaid(figure) && EntityViews.Find(figure) is { } view && Hides(view.Node.Position)) return true;
        return false;
    }

    private bool Hides(Vector3 feet)
    {
        if (CameraRig.Game.OrNone() is not { } camera) return false;
        var (figure, eye) = (Node.ToLocal(feet + Chest * Vector3.UnitY), Node.ToLocal(camera.Node.Position));
        var seen = Vector3.Lerp(figure, eye, (Height - figure.Y) / (eye.Y - figure.Y));
        return MathF.Abs(seen.X) < HalfWidth && MathF.Abs(seen.Z - Middle) < HalfLength;
    }
}
