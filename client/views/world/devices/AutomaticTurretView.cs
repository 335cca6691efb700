namespace Draskel.Client;

/// <summary>A gun on legs, which unfolds in the colours of its team. While a player hacks an opponent's turret, it is folded up.</summary>
public sealed partial class AutomaticTurretView : UsableView
{
    private static readonly Color Green = new(0, 255, 0), Red = new(255, 0, 0);

    private bool _isDeployed;
    private bool? _isAlly;

    public float RecoilForce { get; init; } = .1f;

    /// <summary>The node that goes up and down, and turns to where the turret aims. Its first child is the head.</summary>
    public required Node Pivot { get; init; }

    /// <summary>The two arms, the left one first.</summary>
    public required Node[] ArmPivots { get; init; }
    public required Node[] Barrels { get; init; }
    public required Node RangeIndicatorPivot { get; init; }
    public required Renderer RangeIndicator { get; init; }
    public required Line RangeIndicatorEdges { get; init; }
    public required Node Model { get; init; }
    public required Node DestroyedModel { get; init; }
    public required HealthDisplayer HealthDisplayer { get; init; }
    public required Flickerer Flickerer { get; init; }
    public Clip OnUseAudioClip { get; init; } = new("turret.deploy");
    public required AudioSource AudioSource { get; init; }
    public required CameraShake ImpulseSource { get; init; }
    public required Outline Outline { get; init; }
    public required ParticleEffect InteractionZone { get; init; }
    public required Line Laser { get; init; }

    /// <summary>The parts that show by their colour whether the turret is on the local player's team.</summary>
    public required Renderer[] Renderers { get; init; }

    protected override void Offer(InteractionPrompts offers)
    {
        if (!Q.FP.IsDead(Entity) && Q.FP.Has<AutomaticTurret>(Entity) && !GameManager.Instance!.IsInSameTeamAsLocal(Entity))
            offers.ShowHackAutomaticTurretButton(Entity, "Turret");
    }

    protected override void OnCreated() => SetClosed();

    protected override void OnStarted()
    {
        Hear<EventAutomaticTurretStartedDeploying>(static e => e.Source, _ => Deploy());
        Hear<EventWeaponAction>(static e => e.Source, fired => Recoil(fired.Weapon.LeftRightToggle));
        Hear<EventDamaged>(static e => e.DamageInfo.Target, _ => Flickerer.Flicker());
        HearTrue<EventKilled>(static e => e.Character, _ => OnKilled());
        Hear<EventInteractionAnticipationStarted>(static e => e.Entity, _ => Close());
        Hear<EventInteraction>(static e => e.Entity, _ =>
        {
            OfferAgain();
            AudioSource.PlayOnce(OnUseAudioClip);
        });
        if (!Q.IsRunning || !Q.FP.TryGet(Entity, out AutomaticTurret turret)) return;
        if (Q.FV.IsDead(Entity)) OnKilled();
        else if (turret.HasStartedDeploying || turret.IsDeployed) Deploy();
    }

    /// <summary>Reads the turret's team in every frame, since a hack changes it, and the local player may join the raid after the turret was built.</summary>
    protected override void OnViewUpdate(Game game)
    {
        if (!game.Verified.TryGet(Entity, out AutomaticTurret turret)) return;
        var isOurs = GameManager.Instance?.IsInSameTeamAsLocal(turret.TeamId) == true;
        if (isOurs != _isAlly) Paint(isOurs);
        if (_isDeployed && turret.CurrentAimDirection != default) Pivot.Euler = new(0, turret.CurrentAimDirection.ToVector().ToAngle(), 0);
    }

    private void Paint(bool isOurs)
    {
        _isAlly = isOurs;
        var side = isOurs ? ViewPieces.Ours : ViewPieces.Theirs;
        Flickerer.HardReset();
        foreach (var renderer in Renderers) renderer.SharedMaterials = [ViewPieces.Painted(side)];
        Flickerer.SetNewMatFlicker();
        RangeIndicator.Materials[0]["_BaseColor"] = side;
        RangeIndicatorEdges.Gradient = new(new(0, side with { A = 0 }), new(.5f, side with { A = 170 }), new(1, side with { A = 0 }));
        var beam = isOurs ? Green : Red;
        Laser.Start = beam;
        Laser.End = beam with { A = 0 };
        HealthDisplayer.SetFillColor(beam);
        ShowHackable();
    }

    private void ShowHackable()
    {
        Outline.Enabled = _isDeployed && _isAlly == false;
        if (Outline.Enabled) InteractionZone.Play();
        else InteractionZone.Stop();
    }

    private void OnKilled()
    {
        Close();
        Model.Active = false;
        DestroyedModel.Active = true;
        MachineExplosion.Show(Pivot);
        ImpulseSource.GenerateNearby();
        InteractionPrompts.Instance?.HideContextualActionButton(Entity);
    }
}
