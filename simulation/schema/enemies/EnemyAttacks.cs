namespace Draskel.Simulation;

/// <summary>The great attacks of brutes and bosses, which players have to read and dodge. A dog's leap is a <c>JumpAttack</c>, too.</summary>
public enum AttackType
{
    JumpAttack, SlamAttack, ChargeAttack, BattleCry, GroundCast, Kamehameha, Overload, QuadPunch,
    Roar, Spin, Sweep, UpwardAttack, SummonAdds,
}

/// <summary>An attack is announced.</summary>
[Event(15)] public partial class EventEnemyStartedAttackAnticipation { public EntityHandle Entity; public AttackType AttackType; }

[Event(16, Silent = true)] public partial class EventEnemyEndedAttackAnticipation;

/// <summary>The attack itself begins. If it was announced, the announcement is over.</summary>
[Event(17)] public partial class EventEnemyStartedAttack { public EntityHandle Entity; public AttackType AttackType; }

[Event(18, Silent = true)] public partial class EventEnemyEndedAttack;

/// <summary>A charge, or a dog's leap, is over. The attacker rests.</summary>
[Event(19)] public partial class EventEnemyStartedAttackRemission { public EntityHandle Entity; public AttackType AttackType; }

[Event(20, Silent = true)] public partial class EventEnemyEndedAttackRemission;
