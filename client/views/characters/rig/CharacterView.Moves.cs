namespace Draskel.Client;

// Short scenes in which the figure moves or turns without its entity, such as climbing into the helicopter. Meanwhile, only clips move its body.
public sealed partial class CharacterView
{
    private const float TurnSeconds = .25f, TurnBackSeconds = .125f;

    /// <summary>Lets the character slide down the helicopter's rope into the raid.</summary>
    public void Drop(float height, float duration)
    {
        SetBusy(Busy.Moving, true);
        Animator.Trigger("drop");

        // The tween belongs to this view instead of its node: a bot may kick a box on its way down, and that kills the node's tweens.
        Tweens.Kill(this);
        Tweens.To(this, () => Node.Position.Y, y => Node.Position = Node.Position.SetY(y), 0f, duration)
            .From(height).Ease(Ease.InExpo).OnComplete(Land);
    }

    /// <summary>Lets the character climb into the helicopter, where he stays. <c>point</c>: the edge of its door, looking outwards.</summary>
    public void ClimbOn(Node point, float delay)
    {
        Animator.Set("horizontalVelocityMagnitude", 0);
        Invoke(() =>
        {
            LeaveWith(point);

            // The character hangs from the edge of the door. If that is low, he hangs less far down, so that his feet stay above the ground.
            Node.LocalMove(new(0, -MathF.Min(.8914f, point.Position.Y), .875f), TurnSeconds);
            Node.LocalRotate(new(0, 180, 0), TurnSeconds).OnComplete(() => Animator.Trigger("climb"));
            Node.LocalMove(new(0, 0, -1), TurnSeconds).Delay(1.5f).Ease(Ease.InOutSine);
            Node.Rotate(new(0, 180, 0), TurnSeconds).Delay(1.5f).Ease(Ease.InOutSine);
        }, delay);
    }

    /// <summary>Lets the character hang on a helicopter's rope, where he stays.</summary>
    public void HangOn(Node point, float delay)
    {
        Animator.Set("horizontalVelocityMagnitude", 0);
        var approach = (point.Position - Node.Position).SetY(0).SetMagnitude(1);
        Node.LookAtIgnoreY(point.Position);
        Invoke(() =>
        {
            LeaveWith(point);
            var grip = Vector3.Transform(new Vector3(0, 0, .06f), Angles.Rotation(0, ViewPieces.SignedAngle(point.Forward, -approach), 0));
            Node.LocalJump(grip, .25f, 1, .3125f).Delay(.5f);
            Animator.Trigger("hang");
        }, delay);
    }

    public void Touch(Vector3 position) => Handle(position, "touch");
    public void Kick(Vector3 position) => Handle(position, "kick");

    private void HearMoves(EntityEvents own)
    {
        own.Hear<EventInteractionAnticipationStarted>(static e => e.Actor, e => Approach(e.Entity));
        own.HearTrue<EventStartedAssistingCharacterInLastStand>(static e => e.Source, e =>
        {
            if (EntityViews.Find(e.Target) is { } mate) Face(mate.Node.Position);
            SetBusy(Busy.Assisting, true);
        });
        own.HearTrue<EventStoppedAssistingCharacterInLastStand>(static e => e.Source, _ =>
        {
            // A move that is killed here never reaches its `OnComplete`, so `Moving` ends here, too.
            Tweens.Kill(Node);
            Node.LocalRotate(default, TurnBackSeconds);
            SetBusy(Busy.Assisting | Busy.Moving, false);
        });
    }

    private void Land()
    {
        _landEffect.Play();
        Animator.Trigger("land");
        Invoke(EndDrop, 1);
    }

    private void EndDrop()
    {
        Node.LocalPosition = default;
        Node.LocalRotation = Quaternion.Identity;
        SetBusy(Busy.Moving, false);
    }

    private void LeaveWith(Node point)
    {
        // Ends all tweens of the figure. If it was just kicking a box, the end of the kick would put the weapon back into the hand during the flight.
        Tweens.Kill(Node);
        _entityView = null;
        SimulationEvents.UnsubscribeAll(this);
        IsAiming = false;
        IsSprinting = false;
        IsGrounded = true;
        Animator.Set("isDodging", false);
        SetBusy(Busy.Dashing, false);
        ShowDust();
        SetBusy(Busy.Moving, true);
        Animator.Controller = InitialAnimatorController;
        Node.SetParent(point);
    }

    private void Handle(Vector3 position, string trigger)
    {
        SetBusy(Busy.Moving, true);
        Animator.Trigger(trigger);
        Tweens.Kill(Node);
        Face(position).OnComplete(() =>
            Node.LocalRotate(default, TurnBackSeconds).Delay(.75f).OnComplete(() => SetBusy(Busy.Moving, false)));
        Invoke(() =>
        {
            PunchEffect.Node.Position = IKController.GetIKSetting(IKGoal.RightFoot)!.Bone.Position;
            PunchEffect.Node.Rotation = Angles.Looking(Node.Position - position, Vector3.UnitY);
            PunchEffect.Play();
        }, .34375f);
    }

    private Tween Face(Vector3 position) => Node.Rotate(new(0, (position - Node.Position).ToAngle(), 0), TurnSeconds);

    private void Approach(EntityHandle thing)
    {
        var frame = Q.FP;
        var isBox = frame.TryGet(thing, out Container box) && box.IsSolo;
        var isFoe = frame.IsDown(thing)
            && frame.TryGet(thing, out PlayerLink theirs) && frame.TryGet(Entity, out PlayerLink ours) && theirs.TeamId != ours.TeamId;
        if (!isBox && !isFoe || EntityViews.Find(thing) is not { } view) return;

        if (Q.IsMe(Entity))
        {
            CameraManager.Instance?.WatchAtWork(TurnSeconds);
            Invoke(EndCloseUp, 1);
            if (isBox) TrackOpening(frame, thing, box.Type);
        }
        if (isBox && box.Type is LootPointType.Drop or LootPointType.DropKeyCard) Touch(view.Node.Position);
        else Kick(view.Node.Position);
    }

    /// <summary>Moves the camera back, unless the character is dead, on board or in an execution: these have cameras of their own.</summary>
    private void EndCloseUp()
    {
        if (_entityView != null && !IsBusy(Busy.Dead | Busy.Executing))
            CameraManager.Instance?.SetCameraPriorityTo(CameraManager.CameraType.Main, null, TurnSeconds);
    }

    private static void TrackOpening(Frame frame, EntityHandle box, LootPointType type)
    {
        var items = frame.TryGet(box, out Inventory inventory) ? frame.Heap.List(inventory.InventoryItems) : default;
        var first = items.Count > 0 ? items[0].Config.Find(frame)?.ItemId ?? "" : "";
        var (name, item) = type switch
        {
            LootPointType.DropKeyCard => ("Raid_Drop_2_Opened", "KeyCard"),
            LootPointType.Drop => ("Raid_Drop_1_Opened", first),
            LootPointType.Crate => ("Raid_Crate_Opened", first),
            _ => (null, ""),
        };
        if (name != null) Tracking.TrackEvent(name, new() { ["item_name"] = item });
    }
}
