namespace Draskel.Client;

/// <summary>A hand that taps on the target that a player with a mouse should shoot at. On a touch screen, a hand on the stick takes its place.</summary>
public sealed class AimingHand : Manager<AimingHand>
{
    static readonly Vector3 chest = new(0, 1, 0);

    readonly UiRect hand = Spotlight.Hand(At.Size(72, 72), tip: default);
    PracticeTargetView[] targets = [];

    public UiRect Dress() => new("Aiming hand", At.Full()) { this, hand.Inactive() };

    public void Display(bool display) => targets = display ? Scenes.FindAll<PracticeTargetView>() : [];

    /// <summary>Places the hand after the camera has moved. Otherwise, the hand would lag behind its target.</summary>
    protected override void OnLateFrame()
    {
        var target = targets.Length == 0 || Fingers.IsTouch || UIManager.Instance is not { UIOpen: false } ? null : FindNearest();
        hand.Active = target != null;
        if (target == null) return;
        var seen = CameraRig.Game.ToViewport(target.Position + chest);
        hand.Anchored = (new Vector2(seen.X, seen.Y) - new Vector2(.5f)) * ((UiRect)Node).Size;
    }

    Node? FindNearest()
    {
        if (!Q.IsRunning || GameManager.Instance?.LocalView.OrNone() is not { } player) return null;
        return targets.Where(static target => target.Alive() && Q.FP.TryGet(target.Entity, out Health health) && !health.IsDead)
            .Select(static target => target.Node).MinBy(target => Vector3.DistanceSquared(target.Position, player.Node.Position));
    }
}
