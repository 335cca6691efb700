namespace Draskel.Simulation;

public sealed partial class HealthSystem : ISignalOnDamage
{
    public void OnDamage(Frame frame, DamageInfo hit)
    {
        if (frame.IsAboard(hit.Target) || (frame.HasYetToBegin && frame.Has<PlayerCharacter>(hit.Target))) return;
        var damage = hit.Value;
        if (!hit.IsDirectDamage) damage = ApplyCriticalHit(frame, ref hit);
        if (frame.Has<PlayerCharacter>(hit.Target) && frame.Spares(hit.Source, hit.Target)) return;

        damage += ArmorBonus(frame, hit);
        if (damage >= 1 && frame.Has<Health>(hit.Target) && frame.Ref<Health>(hit.Target).DamageReducedToOne) damage = 1;
        hit.Value = damage;

        // Life steal comes before the dodge, so even a dodged hit heals its attacker.
        if (hit.LifeStealPercentage > 0 && frame.Has<Health>(hit.Source))
            OnHeal(frame, new HealingInfo
            {
                Value = ((Fixed)damage).Percent(hit.LifeStealPercentage).RoundToInt(), Source = hit.Source, Target = hit.Source,
            });

        if (TryDodge(frame, hit)) return;
        var isBetweenPlayers = frame.Has<PlayerCharacter>(hit.Target)
            && (frame.Has<PlayerLink>(hit.Source) || frame.Has<PlayerCharacter>(hit.Source));
        Alarm(frame, hit, isBetweenPlayers);

        // A character that dashes or finishes off an opponent can't be hurt, except by direct damage, such as the end of the raid.
        if (!hit.IsDirectDamage && frame.IsUnshakable(hit.Target)) return;
        if (!frame.Has<Health>(hit.Target) || damage < 1) return;

        ref var health = ref frame.Ref<Health>(hit.Target);
        var isTooSoon = frame.Clock - health.LastDamageTakenFrame < health.InvulnerabilityFramesAfterHit;
        if (health.IsDead || (isTooSoon && !isBetweenPlayers && !hit.IsDirectDamage)) return;

        health.CurrentValue = Math.Clamp(health.CurrentValue - damage, 0, health.GetMaxHealth(frame, hit.Target));
        frame.Events.Damaged(hit, isArmorHit: false);
        if (frame.Has<PlayerCharacter>(hit.Target)) frame.Ref<PlayerCharacter>(hit.Target).LastDamageSource = hit.Source;
        else if (frame.Has<Enemy>(hit.Target)) frame.Ref<Enemy>(hit.Target).LastDamageSource = hit.Source;

        if (health.CurrentValue <= 0) Fall(frame, hit, ref health);
        health.LastDamageTakenFrame = frame.Clock;
    }

    /// <summary>The hit's damage, multiplied if it is critical. Every hit on a vulnerable target is critical, and ends the vulnerability, even if the target dodges it.</summary>
    private static int ApplyCriticalHit(Frame frame, ref DamageInfo hit)
    {
        if (frame.Has<Health>(hit.Target) && frame.Ref<Health>(hit.Target).VulnerabilityDuration > 0)
        {
            frame.Ref<Health>(hit.Target).VulnerabilityDuration = 0;
            hit.IsCritical = true;
            frame.Events.VulnerabilityProc(hit.Target);
        }

        // Damage from fire and poison has no multiplier, so vulnerable targets take no more of it than others.
        return hit.IsCritical && hit.CriticalHitDamageMultiplier != 0 ? (hit.CriticalHitDamageMultiplier * hit.Value).ToInt() : hit.Value;
    }

    /// <summary>What the attacker's armour adds: a percentage of the hit's original damage.</summary>
    private static int ArmorBonus(Frame frame, in DamageInfo hit) =>
        frame.Has<ArmorSlot>(hit.Source) && frame.Ref<ArmorSlot>(hit.Source).ArmorInventoryItem.Config.Find(frame) is ArmorConfig armor
            ? ((Fixed)hit.Value).Percent(armor.BonusWeaponDamagePercentage).RoundToInt()
            : 0;

    private static bool TryDodge(Frame frame, in DamageInfo hit)
    {
        if (hit.IsDirectDamage || !frame.TryGet(hit.Target, out Dodge dodge)
            || frame.RNG.Next((Fixed)0, 100) >= dodge.GetCurrentChances(frame, hit.Target)) return false;
        frame.Events.Dodged(hit.Target);
        return true;
    }

    /// <summary>Notifies agents that they are hit. Bots also dash away, but not from players and other bots.</summary>
    private static void Alarm(Frame frame, in DamageInfo hit, bool isBetweenPlayers)
    {
        var target = hit.Target;
        if (!frame.Has<HFSMAgent>(target)) return;
        if (frame.Has<Target>(hit.Source) && frame.Ref<Target>(hit.Source).IsActive) Behaviour<HFSMAgent>.Raise(frame, target, "Damaged");
        if (isBetweenPlayers || !frame.Has<PlayerCharacter>(target) || !frame.Has<Dash>(target)) return;
        if (frame.TryGet(target, out NavMeshSteeringAgent agent)) frame.Ref<Dash>(target).TryStartDash(frame, target, agent.Velocity.XOY);
    }
}
