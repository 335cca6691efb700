namespace Draskel.Client;

// Shows how a character is hit, poisoned, set on fire and stunned, and rewards the player for kills and help.
public sealed partial class PlayerView
{
    private const float Jolt = .125f, HardestHit = 100;

    private ParticleEffect? _stunEffect;
    private Element _stunElement;
    private Element? _shownStun;

    public static Notice OnRecoveryAlly { get; } = new();

    private void HearFights(EntityEvents own)
    {
        own.Hear<EventDamaged>(static e => e.DamageInfo.Target, OnDamaged);
        own.Hear<EventStunned>(static e => e.StunInfo.Target, e => _stunElement = e.StunInfo.Element);

        // Waits until the help is confirmed, since experience is never taken back.
        own.HearTrue<EventRecoverAlly>(static e => e.Source, _ => RewardHelp());

        // Rewards the player for each kill of another player or bot that is credited to him, whether the victim was shot, finished off or bled out.
        own.HearTrue<EventKilled>(static e => e.Killer, e =>
        {
            if (e.Character != Entity && GameManager.Instance?.IsOrWasPlayer(e.Character) == true) RewardKill();
        });
    }

    private void OnDamaged(EventDamaged damaged)
    {
        if (damaged.IsArmorHit) _armorDamageEffect.Play();
        _flickerer.Flicker(GameManager.Instance?.IsInSameTeamAsLocal(Entity) == true);
        if (!CharacterView.IsBusy(~CharacterView.Busy.None)) CharacterView.Animator.Trigger("hit");
        if (!IsLocal) return;
        _impulseSource.Generate(new Vector3(Side(), Side(), Side()) * Math.Clamp(damaged.DamageInfo.Value / HardestHit, 0, 1));

        static float Side() => Engine.ClientRandom.Next(-1f, 1f) >= 0 ? Jolt : -Jolt;
    }

    private void ShowStates(Frame verified)
    {
        var suffers = verified.Has<DamageOverTime>(Entity);
        Play(_burningEffect, suffers && verified.Ref<DamageOverTime>(Entity).FireDot.Element != Element.Neutral);
        Play(_poisonedEffect, suffers && verified.Heap.List(verified.Ref<DamageOverTime>(Entity).PoisonDots).Count > 0);

        // The frame says whether the character is stunned, and the event has said by which element.
        var isStunned = verified.TryGet(Entity, out Stun stun) && stun.IsActive && !CharacterView.IsBusy(CharacterView.Busy.Dead);
        Element? shown = isStunned ? _stunElement : null;
        if (shown == _shownStun) return;
        EndStun();
        if (shown is { } element) BeginStun(element == Element.Electricity);
        _shownStun = shown;

        static void Play(ParticleEffect effect, bool plays)
        {
            if (plays == effect.IsPlaying) return;
            if (plays) effect.Play();
            else effect.Stop();
        }
    }

    private void BeginStun(bool isElectric)
    {
        CharacterView.SetBusy(CharacterView.Busy.Stunned, true);
        CharacterView.Animator.Set(isElectric ? "isElectrified" : "isStunned", true);
        if (ParticlePoolingManager.Instance is not { } pools) return;
        var spine = CharacterView.SpineBone;
        var head = CharacterView.IKController.LookAt.Bone;
        _stunEffect = isElectric
            ? pools.SpawnElectrifiedEffect(spine.Position, spine.Rotation, spine)
            : pools.SpawnStunnedEffect(head.Position + .55f * head.Up, head.Rotation, head);
        _stunEffect.Play();
    }

    private void EndStun()
    {
        CharacterView.Animator.Set("isStunned", false);
        CharacterView.Animator.Set("isElectrified", false);
        CharacterView.SetBusy(CharacterView.Busy.Stunned, false);
        _stunEffect?.Stop();
        _stunEffect = null;
        _shownStun = null;
    }

    private void RewardHelp()
    {
        if (!IsLocal) return;
        LevelManager.Instance?.AddXpBonus("Revive Ally", XPType.RevivePlayer);
        OnRecoveryAlly.Raise();
    }

    private void RewardKill()
    {
        if (IsLocal) LevelManager.Instance?.AddXpBonus("playerKill", XPType.KillPlayer, playFeedback: true);
    }
}
