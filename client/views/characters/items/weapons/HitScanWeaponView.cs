using Chance = Draskel.Engine.ClientRandom;

namespace Draskel.Client;

/// <summary>A weapon whose shot is there at once: it leaves a trail in the air, and sparks where it hits.</summary>
public class HitScanWeaponView : WeaponView
{
    private const float TrailStartOffset = .05f, TrailEndOffset = .2f, TrailDuration = .2f;

    /// <summary>How far before the hit point a trail ends, so that it isn't seen behind what was hit.</summary>
    private const float ShortOfHit = .25f;

    /// <summary>How a trail vanishes. <c>Alpha</c>: it widens and fades. <c>Movement</c>: its rear end follows the shot.</summary>
    public enum TrailFadeOutBehaviour { Alpha, Movement }

    public sealed record HitScanEffectsVersion(EffectLook? ImpactEffect, Color? TrailColor);

    private static readonly HitScanEffectsVersion HitScanAllyEffects = new(EffectLooks.Hit, ShotLooks.Ours);
    private static readonly HitScanEffectsVersion HitScanOpponentEffects = new(EffectLooks.Hit, ShotLooks.Theirs);

    private readonly Pool _bulletPool = new();
    private bool _leftShot;

    public virtual HitScanEffectsVersion RelevantHitScanEffects => IsAlly ? HitScanAllyEffects : HitScanOpponentEffects;

    protected override void OnStarted()
    {
        base.OnStarted();
        SimulationEvents.Subscribe<EventWeaponHitScanFired>(this, e => { if (e.Source == Owner) OnHitScanWeaponFired(e); });
        SimulationEvents.Subscribe<EventWeaponHitScanHit>(this, e => { if (e.Source == Owner) OnHitScanWeaponHit(e); });
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        _bulletPool.Destroy();
    }

    protected virtual void OnHitScanWeaponFired(EventWeaponHitScanFired e)
    {
        var aside = Muzzle.Right * (_leftShot ? -1 : 1);
        _leftShot = !_leftShot;
        if (RelevantHitScanEffects.TrailColor is not { } color) return;

        var start = Muzzle.Position + aside * Chance.Next(0, TrailStartOffset);
        var end = (e.Hit.Point.ToVector() + aside * Chance.Next(0, TrailEndOffset)) with { Y = Node.Position.Y };
        if (start != end) end -= Vector3.Normalize(end - start) * ShortOfHit;
        ShowTrail(start, end, color);
    }

    protected virtual void OnHitScanWeaponHit(EventWeaponHitScanHit e)
    {
        var point = e.HitInfo.Point.ToVector();
        RelevantHitScanEffects.ImpactEffect?.PlayAt(point, Angles.Looking(Muzzle.Position - point, Vector3.UnitY));
        if (e.HitInfo.IsStatic) ProjectileLooks.WallSounds.PlayAt(point);
    }

    private void ShowTrail(Vector3 start, Vector3 end, Color color)
    {
        var trail = _bulletPool.Spawn(NewTrail, start, Quaternion.Identity);
        var lines = trail.AllInChildren<Line>();
        lines[0].Start = lines[0].End = color;
        Fade(0);
        Tweens.To(trail, static () => 0f, Fade, 1f, TrailDuration).Ease(Ease.InQuad).OnKill(() => trail.Active = false);

        void Fade(float progress)
        {
            var (run, faded) = Values.TrailFadeOutBehaviour == TrailFadeOutBehaviour.Movement ? (progress, 0f) : (0f, progress);
            foreach (var line in lines)
            {
                line.Points[0] = Vector3.Lerp(start, end, run);
                line.Points[1] = end;
                line.WidthFactor = 1 + faded;
                line.Alpha = 1 - faded;
            }
        }
    }

    /// <summary>A trail is made of two lines: a wide one in the colour of the team, and a white core.</summary>
    private static Node NewTrail() =>
        new("Ray") { new Line { Width = .2f, Points = { default, default } }, new Line { Width = .07f, Points = { default, default } } };
}

/// <summary>An enemy sniper's rifle, whose laser shows where the shot will go.</summary>
public sealed class EnemySniperWeaponView : HitScanWeaponView
{
    private static readonly Color Red = new(255, 0, 0);

    public void SetLaserActive(bool value) => Laser!.Node.Active = value;

    protected override void BuildParts()
    {
        base.BuildParts();
        Laser = AddLaser(Config.Range.ToFloat(), Red, Red);
    }

    protected override void OnWeaponAnticipation(EventWeaponAnticipation e)
    {
        base.OnWeaponAnticipation(e);
        ShowLaser(Red);
    }

    protected override void OnWeaponAction(EventWeaponAction e)
    {
        base.OnWeaponAction(e);
        Laser!.Enabled = false;
    }

    protected override void OnWeaponReloadingEnded(EventWeaponReloadingEnded e)
    {
        base.OnWeaponReloadingEnded(e);
        ShowLaser(Red with { A = 128 });
    }

    private void ShowLaser(Color color)
    {
        Laser!.Start = color;
        Laser.End = color;
        Laser.Enabled = true;
    }
}
