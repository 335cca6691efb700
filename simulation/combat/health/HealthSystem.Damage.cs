namespace Draskel.Simulation;

public sealed partial class HealthSystem : ISignalOnDamage
{
    public void OnDamage(Frame frame, DamageInfo hit)
    {
        if (frame.IsAboard(hit.Target) || (frame.IsAwaited && frame.Has<PlayerCharacter>(hit.Target))) return;
        var damage = hit.Value;
        if (!hit.IsDirectDamage) damage = SharpenByVulnerability(frame, ref hit);
        if (IsSpared(frame, hit, out var isBetweenPlayers)) return;

        damage += ArmorBonus(frame, hit);
        if (damage >= 1 && frame.Has<Health>(hit.Target) && frame.Ref<Health>(hit.Target).DamageReducedToOne) damage = 1;
        hit.Value = damage;

        // Before the target's luck is tried: a dodged hit feeds its attacker too.
        if (hit.LifeStealPercentage > 0 && frame.Has<Health>(hit.Source))
            OnHeal(frame, new HealingInfo
            {
                Value = ((Fixed)damage).Percent(hit.LifeStealPercentage).RoundToInt(), Source = hit.Source, Target = hit.Source,
            });

        if (IsEscaped(frame, hit, isBetweenPlayers)) return;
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

    /// The damage of a critical hit. A vulnerable target makes any hit critical, and is vulnerable no more, whatever comes of the hit.
    private static int SharpenByVulnerability(Frame frame, ref DamageInfo hit)
    {
        if (frame.Has<Health>(hit.Target) && frame.Ref<Health>(hit.Target).VulnerabilityDuration > 0)
        {
            frame.Ref<Health>(hit.Target).VulnerabilityDuration = 0;
            hit.IsCritical = true;
            frame.Events.VulnerabilityProc(hit.Target);
        }

        // Fire and poison have no multiplier, but hurt the vulnerable all the same.
        return hit.IsCritical && hit.CriticalHitDamageMultiplier != 0 ? (hit.CriticalHitDamageMultiplier * hit.Value).ToInt() : hit.Value;
    }

    /// Players don't hurt their mates, and nobody's turret or drone hurts a player in a cease-fire.
    private static bool IsSpared(Frame frame, in DamageInfo hit, out bool isBetweenPlayers)
    {
        var isOfPlayer = frame.Has<PlayerCharacter>(hit.Target);
        isBetweenPlayers = isOfPlayer && (frame.Has<PlayerLink>(hit.Source) || frame.Has<PlayerCharacter>(hit.Source));
        if (isOfPlayer && frame.IsBoundByTruce(hit.Source)) return true;
        return isBetweenPlayers
            && (frame.TryGetPlayerTeam(hit.Source, out var own) && frame.TryGetPlayerTeam(hit.Target, out var other) && own == other);
    }

    /// What the attacker's armour adds, reckoned from the hit as it came.
    private static int ArmorBonus(Frame frame, in DamageInfo hit) =>
        frame.Has<ArmorSlot>(hit.Source) && frame.Ref<ArmorSlot>(hit.Source).ArmorInventoryItem.Config.Find(frame) is ArmorConfig armor
            ? ((Fixed)hit.Value).Percent(armor.BonusWeaponDamagePercentage).RoundToInt()
            : 0;

    /// Who dodges by luck, dashes or finishes somebody off is invulnerable. Nothing saves it from the end of the raid.
    private static bool IsEscaped(Frame frame, in DamageInfo hit, bool isBetweenPlayers)
    {
        var target = hit.Target;
        if (!hit.IsDirectDamage && frame.TryGet(target, out Dodge dodge)
            && frame.RNG.Next((Fixed)0, 100) < dodge.GetCurrentChances(frame, target))
        {
            frame.Events.Dodged(target);
            return true;
        }

        var isAgent = frame.Has<HFSMAgent>(target);
        if (isAgent && frame.Has<Target>(hit.Source) && frame.Ref<Target>(hit.Source).IsActive)
            Behaviour<HFSMAgent>.Raise(frame, target, "Damaged");

        if (frame.Has<Dash>(target))
        {
            ref var dash = ref frame.Ref<Dash>(target);
            if (isAgent && !isBetweenPlayers && frame.Has<PlayerCharacter>(target) && frame.TryGet(target, out NavMeshSteeringAgent agent))
                dash.TryStartDash(frame, target, agent.Velocity.XOY);
            if (dash.IsDashing && !hit.IsDirectDamage) return true;
        }

        return !hit.IsDirectDamage && frame.IsExecuting(target);
    }
}
