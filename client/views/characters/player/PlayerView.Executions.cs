using static Draskel.Client.CameraManager;

namespace Draskel.Client;

// One character finishes off another that is down. The view of each plays its own part.
public sealed partial class PlayerView
{
    /// <summary>How long the simulation takes to move the two characters into place.</summary>
    private const float SecondsToGetInPlace = .375f;

    /// <summary>The camera's close-up ends at this share of the aggressor's clip.</summary>
    private const float CloseUp = .85f;

    private void HearExecutions(EntityEvents own)
    {
        own.Hear<EventExecutionStarted>(static e => e.Aggressor, e => Execute(e.ExecutionConfig));
        own.Hear<EventExecutionStarted>(static e => e.Victim, e => BeExecuted(e.ExecutionConfig));
        own.HearTrue<EventExecutionStarted>(static e => e.Victim, _ => HideMarkers());
        own.HearTrue<EventExecutionEnded>(static e => e.Victim, _ => Survive(Q.FV));
    }

    private void Execute(ExecutionConfig config)
    {
        var animator = CharacterView.Animator;
        var length = config.GetAggressorAnimationClipLength().ToFloat();
        if (IsLocal) LookThrough(CameraType.Contextual, CharacterView.CameraAnchor, .125f);
        CharacterView.SetBusy(CharacterView.Busy.Executing, true);
        ForwardPointer.Active = false;
        animator.Set("moveLookAngle", 0);
        animator.Set("isDodging", true);
        Invoke(() =>
        {
            animator.Set("isDodging", false);
            animator.Set("executionID", config.Number);
            animator.CrossFade("Execution", .25f);
            foreach (var impact in config.ImpactAnimationEvents)
                Invoke(() => Strike(impact), length * impact.TriggerTimePercentage.ToFloat());
            Invoke(StepBack, CloseUp * length);
            Invoke(EndExecution, length);
        }, SecondsToGetInPlace);
    }

    private void BeExecuted(ExecutionConfig config)
    {
        var animator = CharacterView.Animator;
        var length = config.GetAggressorAnimationClipLength().ToFloat();
        if (IsLocal) LookThrough(CameraType.Contextual, CharacterView.CameraAnchor);
        CharacterView.SetBusy(CharacterView.Busy.Executing, true);
        animator.Controller = CharacterView.InitialAnimatorController;
        Invoke(() =>
        {
            if (CharacterView.IsBusy(CharacterView.Busy.Executing)) animator.Play(config.VictimAnimationClipName);
        }, SecondsToGetInPlace + config.VictimStartingDelay.ToFloat());
        foreach (var impact in config.ImpactAnimationEvents)
            Invoke(() => Vibrate(impact), SecondsToGetInPlace + length * impact.TriggerTimePercentage.ToFloat());
        Invoke(EndCloseUp, SecondsToGetInPlace + CloseUp * length);
    }

    /// <summary>Ends the execution for a victim who is still alive when it ends.</summary>
    private void Survive(Frame verified)
    {
        if (!verified.TryGet(Entity, out Health health) || health.IsDead) return;
        CharacterView.SetBusy(CharacterView.Busy.Executing, false);
        CharacterView.StandUp();
        CharacterView.Animator.CrossFade("Crawl", 0);
        MarkIfDown();
    }

    private void Strike(ExecutionConfig.ImpactAnimationEvent impact)
    {
        Vibrate(impact);
        if (!impact.ShallPlayImpactEffect) return;
        var limb = CharacterView.IKController.GetIKSetting((IKGoal)impact.ImpactEffectAvatarIkGoal)!;
        var punch = CharacterView.PunchEffect;
        punch.Node.Position = limb.Bone.Position + impact.ImpactEffectPositionOffset.ToVector();
        punch.Node.LocalEuler = impact.ImpactEffectRotationOffset.ToVector();
        punch.Play();
        CharacterView.OnKick();
    }

    private void Vibrate(ExecutionConfig.ImpactAnimationEvent impact)
    {
        if (IsLocal && impact.VibrationType != HapticPresetKind.None) Haptics.Play((HapticPreset)impact.VibrationType);
    }

    /// <summary>Moves the character's entity to the place where the execution's clip has left the figure.</summary>
    private void StepBack()
    {
        var rig = CharacterView.Node;
        CharacterView.Animator.Set("horizontalVelocityMagnitude", 0);
        EndCloseUp();
        if (SpeaksFor()) MultiplayerManager.Send(new ResyncEntityAnimatorTransform { Entity = Entity, Position = rig.Position.ToFixed() });
        rig.LocalPosition = default;
    }

    /// <summary>Whether this client may tell the simulation where the character is. Each client may do that for its own player, and the leader's client also
    /// for bots.</summary>
    private bool SpeaksFor() => IsLocal || Q.IsLeader() && IsBot;

    private bool IsBot => Q.FP.TryGet(Entity, out PlayerLink link) && link.Player.IsNone;

    private void EndCloseUp()
    {
        if (IsLocal && !CharacterView.IsBusy(CharacterView.Busy.Dead)) LookThrough(CameraType.Main);
    }

    private void EndExecution()
    {
        CharacterView.SetBusy(CharacterView.Busy.Executing, false);
        if (!CharacterView.IsBusy(CharacterView.Busy.Dead)) ShowForwardPointer();
    }
}
