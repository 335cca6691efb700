namespace Draskel.Client;

/// <summary>A hand that taps on the target that a player with a mouse should shoot at. On a touch screen, a hand on the stick takes its place.</summary>
public sealed class AimingHand : Manager<AimingHand>
{
    private static readonly Vector3 Chest = new(0, 1, 0);

    private readonly UiRect _hand = Spotlight.Hand(At.Size(72, 72), tip: default);
    private PracticeTargetView[] _targets = [];

    public UiRect Dress() => new("Aiming hand", At.Full()) { this, _hand.Inactive() };

    public void Display(bool display) => _targets = display ? Scenes.FindAll<PracticeTargetView>() : [];

    /// <summary>Places the hand after the camera has moved. Otherwise, the hand would lag behind its target.</summary>
    protected override void OnLateFrame()
    {
        var target = _targets.Length == 0 || Fingers.IsTouch || UIManager.Instance is not { UIOpen: false } ? null : FindNearest();
        _hand.Active = target != null;
        if (target == null) return;
        var seen = CameraRig.Game.ToViewport(target.Position + Chest);
        _hand.Anchored = (new Vector2(seen.X, seen.Y) - new Vector2(.5f)) * ((UiRect)Node).Size;
    }

    private Node? FindNearest()
    {
        if (!Q.IsRunning || GameManager.Instance?.LocalView.OrNone() is not { } player) return null;
        return _targets.Where(static target => target.Alive() && Q.FP.TryGet(target.Entity, out Health health) && !health.IsDead)
            .Select(static target => target.Node).MinBy(target => Vector3.DistanceSquared(target.Position, player.Node.Position));
    }
}
