namespace Draskel.Client;

/// <summary>A gun on legs, which unfolds in the colours of its team. While a player hacks an opponent's turret, it is folded up.</summary>
public sealed partial class AutomaticTurretView : UsableView
{
    static readonly Color green = new(0, 255, 0), red = new(255, 0, 0);

    bool _isDeployed;
    bool? isAlly;

    public float _recoilForce { get; init; } = .1f;

    /// <summary>The node that goes up and down, and turns to where the turret aims. Its first child is the head.</summary>
    public required Node _pivot { get; init; }

    /// <summary>The two arms, the left one first.</summary>
    public required Node[] _armPivots { get; init; }
    public required Node[] _barrels { get; init; }
    public required Node _rangeIndicatorPivot { get; init; }
    public required Renderer _rangeIndicator { get; init; }
    public required Line _rangeIndicatorEdges { get; init; }
    public required Node _model { get; init; }
    public required Node _destroyedModel { get; init; }
    public required HealthDisplayer _healthDisplayer { get; init; }
    public required Flickerer _flickerer { get; init; }
    public Clip _onUseAudioClip { get; init; } = new("turret.deploy");
    public required AudioSource _audioSource { get; init; }
    public required CameraShake _impulseSource { get; init; }
    public required Outline _outline { get; init; }
    public required ParticleEffect _interactionZone { get; init; }
    public required Line _laser { get; init; }

    /// <summary>The parts that show by their colour whether the turret is on the local player's team.</summary>
    public required Renderer[] _renderers { get; init; }

    protected override void Offer(InteractionPrompts offers)
    {
        if (!Q.FP.IsDead(Entity) && Q.FP.Has<AutomaticTurret>(Entity) && !GameManager.Instance!.IsInSameTeamAsLocal(Entity))
            offers.ShowHackAutomaticTurretButton(Entity, "Turret");
    }

    protected override void OnCreated() => SetClosed();

    protected override void OnStarted()
    {
        Hear<EventAutomaticTurretStartedDeploying>(static e => e.Source, _ => Deploy());
        Hear<EventWeaponAction>(static e => e.Source, fired => Recoil(fired.Weapon.leftRightToggle));
        Hear<EventDamaged>(static e => e.damageInfo.Target, _ => _flickerer.Flicker());
        HearTrue<EventKilled>(static e => e.character, _ => OnKilled());
        Hear<EventInteractionAnticipationStarted>(static e => e.Entity, _ => Close());
        Hear<EventInteraction>(static e => e.Entity, _ =>
        {
            OfferAgain();
            _audioSource.PlayOnce(_onUseAudioClip);
        });
        if (!Q.IsRunning || !Q.FP.TryGet(Entity, out AutomaticTurret turret)) return;
        if (Q.FV.IsDead(Entity)) OnKilled();
        else if (turret.HasStartedDeploying || turret.IsDeployed) Deploy();
    }

    /// <summary>Reads the turret's team in every frame, since a hack changes it, and the local player may join the raid after the turret was built.</summary>
    protected override void OnViewUpdate(Game game)
    {
        if (!game.Verified.TryGet(Entity, out AutomaticTurret turret)) return;
        var isOurs = GameManager.Instance?.IsInSameTeamAsLocal(turret.TeamID) == true;
        if (isOurs != isAlly) Paint(isOurs);
        if (_isDeployed && turret.CurrentAimDirection != default) _pivot.Euler = new(0, turret.CurrentAimDirection.ToVector().ToAngle(), 0);
    }

    void Paint(bool isOurs)
    {
        isAlly = isOurs;
        var side = isOurs ? ViewPieces.Ours : ViewPieces.Theirs;
        _flickerer.HardReset();
        foreach (var renderer in _renderers) renderer.SharedMaterials = [ViewPieces.Painted(side)];
        _flickerer.SetNewMatFlicker();
        _rangeIndicator.Materials[0]["_BaseColor"] = side;
        _rangeIndicatorEdges.Gradient = new(new(0, side with { A = 0 }), new(.5f, side with { A = 170 }), new(1, side with { A = 0 }));
        var beam = isOurs ? green : red;
        _laser.Start = beam;
        _laser.End = beam with { A = 0 };
        _healthDisplayer.SetFillColor(beam);
        ShowHackable();
    }

    void ShowHackable()
    {
        _outline.Enabled = _isDeployed && isAlly == false;
        if (_outline.Enabled) _interactionZone.Play();
        else _interactionZone.Stop();
    }

    void OnKilled()
    {
        Close();
        _model.Active = false;
        _destroyedModel.Active = true;
        MachineExplosion.Show(_pivot);
        _impulseSource.GenerateNearby();
        InteractionPrompts.Instance?.HideContextualActionButton(Entity);
    }
}
