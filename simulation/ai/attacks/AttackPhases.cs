using System.Diagnostics.CodeAnalysis;

namespace Draskel.Simulation;

/// <summary>How far the current attack of an enemy or a dog is: announced, under way or over. The references lead to the agent's own fields.</summary>
internal readonly ref struct AttackPhases
{
    public readonly ref Bool32 IsAnnounced;
    public readonly ref Bool32 HasBegun;
    public readonly ref Bool32 IsOver;

    /// <summary>Seconds spent in each phase.</summary>
    public readonly ref Fixed Anticipation;
    public readonly ref Fixed Attack;
    public readonly ref Fixed Remission;
    public readonly ref Fixed SinceLastAttack;

    /// <summary>Where a jump starts and lands.</summary>
    public readonly ref FixedVector3 Start;
    public readonly ref FixedVector3 Landing;

    private AttackPhases([UnscopedRef] ref Enemy enemy)
    {
        IsAnnounced = ref enemy.CurrentAttackAnticipationHasStarted;
        HasBegun = ref enemy.CurrentAttackHasStarted;
        IsOver = ref enemy.CurrentAttackRemissionHasStarted;
        Anticipation = ref enemy.CurrentAttackAnticipationElapsedTime;
        Attack = ref enemy.CurrentAttackElapsedTime;
        Remission = ref enemy.CurrentAttackRemissionElapsedTime;
        SinceLastAttack = ref enemy.TimeSinceLastAttack;
        Start = ref enemy.CurrentAttackInitialPosition;
        Landing = ref enemy.CurrentAttackDestination;
    }

    private AttackPhases([UnscopedRef] ref Dog dog)
    {
        IsAnnounced = ref dog.CurrentAttackAnticipationHasStarted;
        HasBegun = ref dog.CurrentAttackHasStarted;
        IsOver = ref dog.CurrentAttackRemissionHasStarted;
        Anticipation = ref dog.CurrentAttackAnticipationElapsedTime;
        Attack = ref dog.CurrentAttackElapsedTime;
        Remission = ref dog.CurrentAttackRemissionElapsedTime;
        SinceLastAttack = ref dog.TimeSinceLastAttack;
        Start = ref dog.CurrentAttackInitialPosition;
        Landing = ref dog.CurrentAttackDestination;
    }

    public bool IsAiming => IsAnnounced && !HasBegun;
    public bool IsUnderWay => HasBegun && !IsOver;

    /// <summary>Finds the fields of an enemy or a dog. False: the agent is neither.</summary>
    public static bool TryGet(Frame frame, EntityHandle entity, out AttackPhases phases)
    {
        phases = default;
        if (frame.Has<Enemy>(entity)) phases = new AttackPhases(ref frame.Ref<Enemy>(entity));
        else if (frame.Has<Dog>(entity)) phases = new AttackPhases(ref frame.Ref<Dog>(entity));
        else return false;
        return true;
    }

    /// <summary>Announces the attack, unless that has happened. True only in the tick in which it is announced.</summary>
    public bool Announce(Frame frame, EntityHandle entity, AttackType type)
    {
        if (IsAnnounced || Anticipation < 0) return false;
        IsAnnounced = true;
        frame.Events.EnemyStartedAttackAnticipation(entity, type);
        return true;
    }

    /// <summary>Begins the attack itself once it was announced for long enough. True only in the tick in which it begins.</summary>
    public bool Begin(Fixed anticipationDuration)
    {
        if (HasBegun || Anticipation < anticipationDuration) return false;
        HasBegun = true;
        return true;
    }

    /// <summary>Ends the attack itself after <c>duration</c>. True only in the tick in which the attacker begins to rest.</summary>
    public bool End(Fixed duration)
    {
        if (IsOver || Attack < duration) return false;
        IsOver = true;
        return true;
    }
}
