namespace Draskel.Client;

// Hits, poison, fire and stuns.
public sealed partial class PlayerView
{
    const float Jolt = .125f, HardestHit = 100;

    ParticleEffect? _stunEffect;

    public static Notice OnRecoveryAlly { get; } = new();

    void HearFights(OwnEvents own)
    {
        own.Hear<EventDamaged>(static e => e.damageInfo.Target, OnDamaged);
        own.Hear<EventDamageOverTimeStarted>(static e => e.Entity, e =>
        {
            if (EffectOf(e.Element) is { IsPlaying: false } effect) effect.Play();
        });
        own.Hear<EventDamageOverTimeEnded>(static e => e.Entity, e => EffectOf(e.Element)?.Stop());
        own.Hear<EventStunned>(static e => e.StunInfo.Target, e => Stun(e.StunInfo.Element == Element.ELECTRICITY));
        own.Hear<EventRecoveredFromStun>(static e => e.Source, _ => EndStun());

        // Experience is never taken back.
        own.HearTrue<EventRecoverAlly>(static e => e.Source, _ => RewardHelp());
        own.HearTrue<EventKilledPlayer>(static e => e.killer, _ => RewardKill());
    }

    void OnDamaged(EventDamaged damaged)
    {
        if (damaged.isArmorHit) _armorDamageEffect.Play();
        _flickerer.Flicker();
        if (!CharacterView.IsBusy(~CharacterView.Busy.None)) CharacterView.Animator.Trigger("hit");
        if (!IsLocal) return;
        _impulseSource.Generate(new Vector3(Side(), Side(), Side()) * Math.Clamp(damaged.damageInfo.Value / HardestHit, 0, 1));

        static float Side() => Engine.ClientRandom.Next(-1f, 1f) >= 0 ? Jolt : -Jolt;
    }

    ParticleEffect? EffectOf(Element element) => element switch
    {
        Element.POISON => _poisonedEffect,
        Element.FIRE => _burningEffect,
        _ => null,
    };

    void Stun(bool isElectric)
    {
        EndStun();
        CharacterView.SetBusy(CharacterView.Busy.Stunned, true);
        CharacterView.Animator.Set(isElectric ? "isElectrified" : "isStunned", true);
        if (ParticlePoolingManager.Instance is not { } pools) return;
        var (spine, head) = (CharacterView.SpineBone, CharacterView.IKController.LookAtIkSetting.Bone);
        _stunEffect = isElectric
            ? pools.SpawnElectrifiedEffect(spine.Position, spine.Rotation, spine)
            : pools.SpawnStunnedEffect(head.Position + .55f * head.Up, head.Rotation, head);
        _stunEffect.Play();
    }

    void EndStun()
    {
        CharacterView.Animator.Set("isStunned", false);
        CharacterView.Animator.Set("isElectrified", false);
        CharacterView.SetBusy(CharacterView.Busy.Stunned, false);
        _stunEffect?.Stop();
        _stunEffect = null;
    }

    void RewardHelp()
    {
        if (!IsLocal) return;
        LevelManager.Instance?.AddXpBonus("Revive Ally", XPType.RevivePlayer);
        OnRecoveryAlly.Raise();
    }

    void RewardKill()
    {
        if (IsLocal) LevelManager.Instance?.AddXpBonus("playerKill", XPType.KillPlayer, playFeedback: true);
    }
}
