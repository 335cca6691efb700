namespace Draskel.Client;

// Shows how the turret unfolds, folds up and recoils.
public sealed partial class AutomaticTurretView
{
    const float StepSeconds = .25f, LaserLength = 11;
    const float _pivotClosedY = .62f, _pivotDeployedY = 1, _armsClosedX = .1f, _armsDeployedX = .3f;
    const float _barrelClosedZ = -.1f, _barrelsDeployedZ = .1f, _barrelClosedScale = .37f;

    Tween? moving;

    public required WeaponView _cannonView { get; init; }

    public void Deploy()
    {
        var steps = Begin().Append(Raise(_pivotDeployedY, Ease.OutBack));
        Spread(steps, _armsDeployedX, Ease.OutBack);
        Slide(steps, _barrelsDeployedZ, 1, Ease.OutBack);
        steps.OnComplete(() =>
        {
            _isDeployed = true;
            ShowHackable();
            _rangeIndicatorPivot.Scale(1, .5f).Ease(Ease.OutBack);
            Reach(LaserLength);
        });
    }

    public void Close()
    {
        _isDeployed = false;
        ShowHackable();
        Reach(0);
        Tweens.Kill(_rangeIndicatorPivot);
        _rangeIndicatorPivot.Scale(0, StepSeconds).Ease(Ease.InBack);

        var steps = Begin();
        Slide(steps, _barrelClosedZ, _barrelClosedScale, Ease.InBack);
        Spread(steps, _armsClosedX, Ease.InBack);
        steps.Append(Raise(_pivotClosedY, Ease.InBack));
    }

    void SetClosed()
    {
        _pivot.LocalPosition = new(0, _pivotClosedY, 0);
        _rangeIndicatorPivot.LocalScale = Vector3.Zero;
        _armPivots[0].LocalPosition = new(-_armsClosedX, 0, 0);
        _armPivots[1].LocalPosition = new(_armsClosedX, 0, 0);
        foreach (var barrel in _barrels)
        {
            barrel.LocalPosition = new(0, 0, _barrelClosedZ);
            barrel.LocalScale = new(1, 1, _barrelClosedScale);
        }
    }

    void Recoil(bool left)
    {
        if (!_isDeployed) return;
        var barrel = _barrels[left ? 0 : 1];
        var head = _pivot.Children[0];
        var data = _cannonView.AnimationData;
        var rest = new Vector3(0, 0, _barrelsDeployedZ);
        Tweens.Kill(barrel);
        barrel.LocalMove(rest + 2 * data.recoilForce, data.backRecoilDuration).Ease(data.backRecoilEase)
            .OnComplete(() => barrel.LocalMove(rest, data.forthRecoilDuration).Ease(data.forthRecoilEase));
        Tweens.Kill(head, complete: true);
        head.PunchPosition(new(0, 0, -_recoilForce), data.backRecoilDuration + data.forthRecoilDuration / 2, vibrato: 1);
    }

    /// <summary>Starts a new sequence of moves. The last one is killed. Otherwise, it might end later and mark the turret as deployed.</summary>
    Sequence Begin()
    {
        moving?.Kill();
        return (Sequence)(moving = Tweens.Sequence());
    }

    Tween Raise(float height, Ease ease) => _pivot.LocalMove(new(0, height, 0), StepSeconds).Ease(ease);

    void Spread(Sequence steps, float aside, Ease ease) => steps
        .Append(_armPivots[0].LocalMove(new(-aside, 0, 0), StepSeconds).Ease(ease))
        .Join(_armPivots[1].LocalMove(new(aside, 0, 0), StepSeconds).Ease(ease));

    void Slide(Sequence steps, float ahead, float length, Ease ease)
    {
        steps.Append(Move(_barrels[0])).Join(Move(_barrels[1]));
        foreach (var barrel in _barrels) steps.Join(barrel.Scale(new Vector3(1, 1, length), StepSeconds).Ease(ease));

        Tween Move(Node barrel) => barrel.LocalMove(new(0, 0, ahead), StepSeconds).Ease(ease);
    }

    void Reach(float length)
    {
        Tweens.Kill(_laser);
        Tweens.To(_laser, () => _laser.Points[1].Z, ahead => _laser.Points[1] = new(0, 0, ahead), length, .5f).Ease(Ease.Linear);
    }
}
