namespace Draskel.Client;

/// <summary>A weapon whose shots follow each other so closely that they are one beam.</summary>
public sealed class ZARBeamWeaponView : HitScanWeaponView
{
    public sealed record ZARBeamEffectsVersion(Node laserHolder, Line[] laserLines, Node tip);

    static readonly HitScanEffectsVersion allyImpact = new(ShotLooks.OurScorch, null), opponentImpact = new(ShotLooks.TheirScorch, null);

    ZARBeamEffectsVersion _ZARBeamAllyEffects = null!, _ZARBeamOpponentVersion = null!;
    ParticleEffect? _impactEffectInstance;
    int _lastFrameImpactEffectPlayed = -1;

    public override HitScanEffectsVersion RelevantHitScanEffects => IsAlly ? allyImpact : opponentImpact;
    public ZARBeamEffectsVersion RelevantZarBeamEffects => IsAlly ? _ZARBeamAllyEffects : _ZARBeamOpponentVersion;

    protected override bool HasMuzzleFlash => false;

    bool FollowsTarget => Config is HitScanWeaponConfig { FollowTarget: true };
    EntityHandle Target => Q.IsRunning && Q.FP.TryGet(Owner, out TargetProvider provider) ? provider.TargetEntity : EntityHandle.None;

    protected override void BuildParts()
    {
        base.BuildParts();
        _ZARBeamAllyEffects = AddBeam(ShotLooks.Ours);
        _ZARBeamOpponentVersion = AddBeam(ShotLooks.Theirs);
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        if (!_ZARBeamAllyEffects.laserHolder.Active && !_ZARBeamOpponentVersion.laserHolder.Active) return;
        if (!KeepsFiring || FollowsTarget && Target.IsNone) HideBeam();
    }

    protected override void OnStoppedUsing()
    {
        base.OnStoppedUsing();
        HideBeam();
    }

    protected override void OnWeaponReloadingStarted(EventWeaponReloadingStarted e)
    {
        base.OnWeaponReloadingStarted(e);
        HideBeam();
    }

    protected override void OnHitScanWeaponFired(EventWeaponHitScanFired e)
    {
        base.OnHitScanWeaponFired(e);
        var beam = RelevantZarBeamEffects;
        beam.laserHolder.Active = true;

        // Only the beam's length comes from the shot. Until the next shot, the beam turns with the barrel, so that it never comes out of it sideways.
        var length = Vector3.Distance(Muzzle.Position, e.hit.Point.ToVector()) / Muzzle.Scale.Z;
        beam.tip.LocalPosition = new(0, 0, length);
        foreach (var line in beam.laserLines) line.Points[1] = beam.tip.LocalPosition;
    }

    /// <summary>The hits of one tick share one effect.</summary>
    protected override void OnHitScanWeaponHit(EventWeaponHitScanHit e)
    {
        var point = e.HitInfo.Point.ToVector();
        var back = Muzzle.Position - point;
        if (back != Vector3.Zero) point += Vector3.Normalize(back) * .1f;

        if (e.Tick == _lastFrameImpactEffectPlayed && _impactEffectInstance.Alive()) _impactEffectInstance.Node.Position = point;
        else _impactEffectInstance = RelevantHitScanEffects.impactEffect?.PlayAt(point);
        _lastFrameImpactEffectPlayed = e.Tick;
    }

    void HideBeam() => _ZARBeamAllyEffects.laserHolder.Active = _ZARBeamOpponentVersion.laserHolder.Active = false;

    ZARBeamEffectsVersion AddBeam(Color color)
    {
        Line[] lines = [Ray(color with { A = 70 }, .36f), Ray(color with { A = 255 }, .18f), Ray(new(255, 255, 240), .06f)];
        var holder = new Node("Beam") { Active = false };
        foreach (var line in lines) holder.Add(line);
        AddGlow(holder, color);
        Muzzle.Add(holder);
        return new(holder, lines, AddGlow(holder, color));
    }

    static Node AddGlow(Node holder, Color color)
    {
        var glow = holder.AddEffect(ShotLooks.Glow(color), loops: true);
        glow.PlayWhenEnabled = true;
        glow.Node.LocalScale = new(.7f);
        return glow.Node;
    }

    static Line Ray(Color color, float width) =>
        new() { World = false, Width = width, Start = color, End = color, Points = { default, default } };
}
