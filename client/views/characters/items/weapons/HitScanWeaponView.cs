using Chance = Draskel.Engine.ClientRandom;

namespace Draskel.Client;

/// <summary>A weapon whose shot is there at once: it leaves a trail in the air, and sparks where it hits.</summary>
public class HitScanWeaponView : WeaponView
{
    const float _trailStartOffset = .05f, _trailEndOffset = .2f, _trailDuration = .2f;

    /// <summary>How far before the hit point a trail ends, so that it isn't seen behind what was hit.</summary>
    const float ShortOfHit = .25f;

    /// <summary>How a trail vanishes. <c>Alpha</c>: it widens and fades. <c>Movement</c>: its rear end follows the shot.</summary>
    public enum TrailFadeOutBehaviour { Alpha, Movement }

    public sealed record HitScanEffectsVersion(EffectLook? impactEffect, Color? trailColor);

    static readonly HitScanEffectsVersion _hitScanAllyEffects = new(EffectLooks.Hit, ShotLooks.Ours);
    static readonly HitScanEffectsVersion _hitScanOpponentEffects = new(EffectLooks.Hit, ShotLooks.Theirs);

    readonly Pool bulletPool = new();
    bool _leftShot;

    public virtual HitScanEffectsVersion RelevantHitScanEffects => IsAlly ? _hitScanAllyEffects : _hitScanOpponentEffects;

    protected override void OnStarted()
    {
        base.OnStarted();
        SimulationEvents.Subscribe<EventWeaponHitScanFired>(this, e => { if (e.Source == Owner) OnHitScanWeaponFired(e); });
        SimulationEvents.Subscribe<EventWeaponHitScanHit>(this, e => { if (e.Source == Owner) OnHitScanWeaponHit(e); });
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        bulletPool.Destroy();
    }

    protected virtual void OnHitScanWeaponFired(EventWeaponHitScanFired e)
    {
        var aside = Muzzle.Right * (_leftShot ? -1 : 1);
        _leftShot = !_leftShot;
        if (RelevantHitScanEffects.trailColor is not { } color) return;

        var start = Muzzle.Position + aside * Chance.Next(0, _trailStartOffset);
        var end = (e.hit.Point.ToVector() + aside * Chance.Next(0, _trailEndOffset)) with { Y = Node.Position.Y };
        if (start != end) end -= Vector3.Normalize(end - start) * ShortOfHit;
        ShowTrail(start, end, color);
    }

    protected virtual void OnHitScanWeaponHit(EventWeaponHitScanHit e)
    {
        var point = e.HitInfo.Point.ToVector();
        RelevantHitScanEffects.impactEffect?.PlayAt(point, Angles.Looking(Muzzle.Position - point, Vector3.UnitY));
        if (e.HitInfo.IsStatic) ProjectileLooks.WallSounds.PlayAt(point);
    }

    void ShowTrail(Vector3 start, Vector3 end, Color color)
    {
        var trail = bulletPool.Spawn(NewTrail, start, Quaternion.Identity);
        var lines = trail.AllInChildren<Line>();
        lines[0].Start = lines[0].End = color;
        Fade(0);
        Tweens.To(trail, static () => 0f, Fade, 1f, _trailDuration).Ease(Ease.InQuad).OnKill(() => trail.Active = false);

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
    static Node NewTrail() =>
        new("Ray") { new Line { Width = .2f, Points = { default, default } }, new Line { Width = .07f, Points = { default, default } } };
}

/// <summary>An enemy sniper's rifle, whose laser shows where the shot will go.</summary>
public sealed class EnemySniperWeaponView : HitScanWeaponView
{
    static readonly Color red = new(255, 0, 0);

    public void SetLaserActive(bool value) => Laser!.Node.Active = value;

    protected override void BuildParts()
    {
        base.BuildParts();
        Laser = AddLaser(Config.Range.ToFloat(), red, red);
    }

    protected override void OnWeaponAnticipation(EventWeaponAnticipation e)
    {
        base.OnWeaponAnticipation(e);
        ShowLaser(red);
    }

    protected override void OnWeaponAction(EventWeaponAction e)
    {
        base.OnWeaponAction(e);
        Laser!.Enabled = false;
    }

    protected override void OnWeaponReloadingEnded(EventWeaponReloadingEnded e)
    {
        base.OnWeaponReloadingEnded(e);
        ShowLaser(red with { A = 128 });
    }

    void ShowLaser(Color color)
    {
        Laser!.Start = color;
        Laser.End = color;
        Laser.Enabled = true;
    }
}
