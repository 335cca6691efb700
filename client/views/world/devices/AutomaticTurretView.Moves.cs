/*
 * Animates the turret with tweens. Unfolding raises the pivot, spreads the arms and slides out the
 * barrels, and folding up runs the same steps backwards. Both share one sequence slot, so a new
 * move replaces the one in progress. The _isDeployed flag turns true only when the unfolding has
 * ended and false as soon as the folding begins, and it gates recoil, aiming and the hack marker.
 */
namespace Draskel.Client;

// Shows how the turret unfolds, folds up and recoils.
public sealed partial class AutomaticTurretView
{
    private const float StepSeconds = .25f, LaserLength = 11;
    /// <summary>
    /// The closed values are used both by SetClosed and by the end of Close, so a new turret and a
    /// folded one look the same.
    /// </summary>
    private const float PivotClosedY = .62f, PivotDeployedY = 1, ArmsClosedX = .1f, ArmsDeployedX = .3f;
    private const float BarrelClosedZ = -.1f, BarrelsDeployedZ = .1f, BarrelClosedScale = .37f;

    private Tween? _moving;

    public required WeaponView CannonView { get; init; }

    public void Deploy()
    {
        var steps = Begin().Append(Raise(PivotDeployedY, Ease.OutBack));
        Spread(steps, ArmsDeployedX, Ease.OutBack);
        Slide(steps, BarrelsDeployedZ, 1, Ease.OutBack);
        // Runs after three steps of .25 s, so .75 s after the start. Until then the turret neither
        // aims nor recoils.
        steps.OnComplete(() =>
        {
            _isDeployed = true;
            ShowHackable();
            RangeIndicatorPivot.Scale(1, .5f).Ease(Ease.OutBack);
            Reach(LaserLength);
        });
    }

    public void Close()
    {
        _isDeployed = false;
        ShowHackable();
        Reach(0);
        // The range mark takes .5 s to grow and isn't part of the sequence, so Begin wouldn't stop
        // it.
        Tweens.Kill(RangeIndicatorPivot);
        RangeIndicatorPivot.Scale(0, StepSeconds).Ease(Ease.InBack);

        var steps = Begin();
        Slide(steps, BarrelClosedZ, BarrelClosedScale, Ease.InBack);
        Spread(steps, ArmsClosedX, Ease.InBack);
        steps.Append(Raise(PivotClosedY, Ease.InBack));
    }

    private void SetClosed()
    {
        Pivot.LocalPosition = new(0, PivotClosedY, 0);
        RangeIndicatorPivot.LocalScale = Vector3.Zero;
        ArmPivots[0].LocalPosition = new(-ArmsClosedX, 0, 0);
        ArmPivots[1].LocalPosition = new(ArmsClosedX, 0, 0);
        foreach (var barrel in Barrels)
        {
            barrel.LocalPosition = new(0, 0, BarrelClosedZ);
            barrel.LocalScale = new(1, 1, BarrelClosedScale);
        }
    }

    private void Recoil(bool left)
    {
        if (!_isDeployed) return;
        var barrel = Barrels[left ? 0 : 1];
        // The head has to stay the first child of the pivot, which also holds the cannon and the
        // laser.
        var head = Pivot.Children[0];
        var data = CannonView.AnimationData;
        var rest = new Vector3(0, 0, BarrelsDeployedZ);
        Tweens.Kill(barrel);
        // Both moves have fixed targets, so a barrel that is interrupted halfway by the next shot
        // still returns to its rest position.
        barrel.LocalMove(rest + 2 * data.RecoilForce, data.BackRecoilDuration).Ease(data.BackRecoilEase)
            .OnComplete(() => barrel.LocalMove(rest, data.ForthRecoilDuration).Ease(data.ForthRecoilEase));
        // The punch is relative to where the head is, so the last one is completed first to keep
        // rapid fire from shifting the head.
        Tweens.Kill(head, complete: true);
        head.PunchPosition(new(0, 0, -RecoilForce), data.BackRecoilDuration + data.ForthRecoilDuration / 2, vibrato: 1);
    }

    /// <summary>Starts a new sequence of moves. The last one is killed. Otherwise, it might end later and mark the turret as deployed.</summary>
    private Sequence Begin()
    {
        _moving?.Kill();
        // The assignment has the field's type, Tween, and so needs the cast back to Sequence.
        return (Sequence)(_moving = Tweens.Sequence());
    }

    private Tween Raise(float height, Ease ease) => Pivot.LocalMove(new(0, height, 0), StepSeconds).Ease(ease);

    private void Spread(Sequence steps, float aside, Ease ease) => steps
        .Append(ArmPivots[0].LocalMove(new(-aside, 0, 0), StepSeconds).Ease(ease))
        .Join(ArmPivots[1].LocalMove(new(aside, 0, 0), StepSeconds).Ease(ease));

    private void Slide(Sequence steps, float ahead, float length, Ease ease)
    {
        // All four tweens are joined into one step, so both barrels slide and stretch together.
        steps.Append(Move(Barrels[0])).Join(Move(Barrels[1]));
        foreach (var barrel in Barrels) steps.Join(barrel.Scale(new Vector3(1, 1, length), StepSeconds).Ease(ease));

        Tween Move(Node barrel) => barrel.LocalMove(new(0, 0, ahead), StepSeconds).Ease(ease);
    }

    private void Reach(float length)
    {
        Tweens.Kill(Laser);
        // Starts from the present length, so a beam that is only half out shrinks from there. It
        // takes .5 s whatever the distance.
        Tweens.To(Laser, () => Laser.Points[1].Z, ahead => Laser.Points[1] = new(0, 0, ahead), length, .5f).Ease(Ease.Linear);
    }
}
