namespace Draskel.Client;

/// <summary>A weapon whose shots follow each other so closely that they are one beam.</summary>
public sealed class ZARBeamWeaponView : HitScanWeaponView
{
    public sealed record ZARBeamEffectsVersion(Node LaserHolder, Line[] LaserLines, Node Tip);

    private static readonly HitScanEffectsVersion AllyImpact = new(ShotLooks.OurScorch, null), OpponentImpact = new(ShotLooks.TheirScorch, null);

    private ZARBeamEffectsVersion _zarBeamAllyEffects = null!, _zarBeamOpponentVersion = null!;
    private ParticleEffect? _impactEffectInstance;
    private int _lastFrameImpactEffectPlayed = -1;

    public override HitScanEffectsVersion RelevantHitScanEffects => IsAlly ? AllyImpact : OpponentImpact;
    public ZARBeamEffectsVersion RelevantZarBeamEffects => IsAlly ? _zarBeamAllyEffects : _zarBeamOpponentVersion;

    protected override bool HasMuzzleFlash => false;

    private bool FollowsTarget => Config is HitScanWeaponConfig { FollowTarget: true };
    private EntityHandle Target => Q.IsRunning && Q.FP.TryGet(Owner, out TargetProvider provider) ? provider.TargetEntity : EntityHandle.None;

    protected override void BuildParts()
    {
        base.BuildParts();
        _zarBeamAllyEffects = AddBeam(ShotLooks.Ours);
        _zarBeamOpponentVersion = AddBeam(ShotLooks.Theirs);
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        if (!_zarBeamAllyEffects.LaserHolder.Active && !_zarBeamOpponentVersion.LaserHolder.Active) return;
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
        beam.LaserHolder.Active = true;

        // Only the beam's length comes from the shot. Until the next shot, the beam turns with the barrel, so that it never comes out of it sideways.
        var length = Vector3.Distance(Muzzle.Position, e.Hit.Point.ToVector()) / Muzzle.Scale.Z;
        beam.Tip.LocalPosition = new(0, 0, length);
        foreach (var line in beam.LaserLines) line.Points[1] = beam.Tip.LocalPosition;
    }

    /// <summary>The hits of one tick share one effect.</summary>
    protected override void OnHitScanWeaponHit(EventWeaponHitScanHit e)
    {
        var point = e.HitInfo.Point.ToVector();
        var back = Muzzle.Position - point;
        if (back != Vector3.Zero) point += Vector3.Normalize(back) * .1f;

        if (e.Tick == _lastFrameImpactEffectPlayed && _impactEffectInstance.Alive()) _impactEffectInstance.Node.Position = point;
        else _impactEffectInstance = RelevantHitScanEffects.ImpactEffect?.PlayAt(point);
        _lastFrameImpactEffectPlayed = e.Tick;
    }

    private void HideBeam() => _zarBeamAllyEffects.LaserHolder.Active = _zarBeamOpponentVersion.LaserHolder.Active = false;

    private ZARBeamEffectsVersion AddBeam(Color color)
    {
        Line[] lines = [Ray(color with { A = 70 }, .36f), Ray(color with { A = 255 }, .18f), Ray(new(255, 255, 240), .06f)];
        var holder = new Node("Beam") { Active = false };
        foreach (var line in lines) holder.Add(line);
        AddGlow(holder, color);
        Muzzle.Add(holder);
        return new(holder, lines, AddGlow(holder, color));
    }

    private static Node AddGlow(Node holder, Color color)
    {
        var glow = holder.AddEffect(ShotLooks.Glow(color), loops: true);
        glow.PlayWhenEnabled = true;
        glow.Node.LocalScale = new(.7f);
        return glow.Node;
    }

    private static Line Ray(Color color, float width) =>
        new() { World = false, Width = width, Start = color, End = color, Points = { default, default } };
}
