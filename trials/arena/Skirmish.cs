/*
 * Plays out a battle of scripted fighters on an EmptyArena and tallies its events. Step gives all
 * players their input from the same frame, advances the arena by one tick, and only then counts
 * what was raised. A fighter turns to a fallen mate first, and otherwise to the nearest foe who
 * isn't down. An index into _players is also the player's slot in the arena, because the
 * constructor joins them in that order.
 */
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Trials.Arena;

/// <summary>Five teams of two players, who walk towards the other teams, shoot, and help their teammates up.</summary>
public sealed class Skirmish : IDisposable
{
    private const int Players = 10;
    private static readonly string[] Weapons =
        ["rifle", "shotgun", "smg", "arc_gun", "burst_rifle", "launcher", "lmg", "machete", "sniper", "laser"];
    private static readonly Fixed ArmLength = Fixed.Ratio(15, 10);

    private readonly EmptyArena _floor;
    private readonly EntityHandle[] _players = new EntityHandle[Players];
    private readonly SortedDictionary<string, int> _counts = new(StringComparer.Ordinal);

    public Skirmish(AssetDatabase content, int seed)
    {
        _floor = new EmptyArena(content, seed, teamSize: 2, slots: Players);
        for (var i = 0; i < Players; i++)
        {
            // Teams stand on a circle, mates side by side.
            var place = FixedQuaternion.Euler(0, (i / 2 * 72) + (i % 2 * 8), 0) * new FixedVector3(0, 0, 30);
            // Player 5 belongs to pair 2 and stands at 2 * 72 + 8 = 152 degrees, 30 units from the
            // centre.
            _players[i] = _floor.Join(content.Find<WeaponConfig>(Weapons[i]), place, armor: "exo");
        }
    }

    public Frame Frame => _floor.Frame;

    /// <summary>How many events of each counted kind have happened, by a name such as "helped up".</summary>
    public IReadOnlyDictionary<string, int> Counts => _counts;

    public int TeamsLeft => _players.Where(IsAlive).Select(player => Frame.Ref<PlayerLink>(player).TeamId).Distinct().Count();

    public void Step()
    {
        for (var slot = 0; slot < Players; slot++)
        {
            // The dead are given empty input, so that what they held last doesn't stay in force.
            if (IsAlive(_players[slot])) Act(slot, _players[slot]);
            else _floor.Hold(slot, default, default, fire: false);
        }

        _floor.Step();
        Count<EventKilled>("killed");
        Count<EventLastStandStarted>("went down");
        Count<EventRecoveredFromLastStand>("helped up");
        Count<EventStunned>("stunned");
        Count<EventKnockedBack>("knocked back");
        Count<EventSpeedModifierStarted>("slowed");
        Count<EventDamageOverTimeStarted>("set on fire, poisoned or shocked");
        Count<EventDamaged>("hits");
    }

    public void Dispose() => _floor.Dispose();

    private void Act(int slot, EntityHandle player)
    {
        if (Nearest(player, other => IsMate(player, other) && IsDown(other)) is { IsNone: false } mate)
        {
            Help(slot, player, mate);
            return;
        }

        var foe = Nearest(player, other => !IsMate(player, other) && !IsDown(other));
        var way = WayTo(player, foe);
        var weapon = Frame.Ref<WeaponSlot>(player).WeaponInventoryItem.Config.Find(Frame) as WeaponConfig;
        var reach = weapon?.Range ?? 0;
        var isInReach = !foe.IsNone && way.Length < reach;
        // With a range of 20 he walks up without firing, fires as he walks once he is nearer than
        // 20, and stands still below 10. Without a foe the way is zero and he holds his fire.
        _floor.Hold(slot, way.Length < reach / 2 ? default : way.Normalized, isInReach ? way.Normalized : default, isInReach);
    }

    private void Help(int slot, EntityHandle player, EntityHandle mate)
    {
        var way = WayTo(player, mate);
        var isBeside = way.Length < ArmLength;
        _floor.Hold(slot, isBeside ? default : way.Normalized, default, fire: false);
        // The command is sent only while nobody assists the mate, so help that has begun isn't
        // asked for again.
        if (isBeside && Frame.Ref<LastStand>(mate).AssistingEntity.IsNone) _floor.Send(slot, new InteractCommand { Interactable = mate });
    }

    /// <summary>
    /// DefaultIfEmpty supplies an empty handle when nobody fits, and callers test for it with
    /// IsNone. Of two equally near players, the one with the lower slot is taken.
    /// </summary>
    private EntityHandle Nearest(EntityHandle from, Func<EntityHandle, bool> isMeant) =>
        _players.Where(other => other != from && IsAlive(other) && isMeant(other))
            .DefaultIfEmpty().MinBy(other => WayTo(from, other).Length);

    private FixedVector2 WayTo(EntityHandle from, EntityHandle to) =>
        to.IsNone ? default : (Frame.Ref<Transform3D>(to).Position - Frame.Ref<Transform3D>(from).Position).XZ;

    private bool IsAlive(EntityHandle player) => Frame.Has<Health>(player) && !Frame.Ref<Health>(player).IsDead;

    /// <summary>
    /// Somebody who is getting up no longer counts as down: mates stop helping him, and foes may
    /// choose him as a target.
    /// </summary>
    private bool IsDown(EntityHandle player) =>
        Frame.Ref<LastStand>(player) is { IsActive: var isActive, IsGettingUp: var isGettingUp } && isActive && !isGettingUp;

    private bool IsMate(EntityHandle player, EntityHandle other) =>
        Frame.Ref<PlayerLink>(player).TeamId == Frame.Ref<PlayerLink>(other).TeamId;

    /// <summary>
    /// Writes the entry even when nothing was raised, so after the first step each counted name is
    /// present, if only with 0.
    /// </summary>
    private void Count<T>(string name) where T : EventBase => _counts[name] = _counts.GetValueOrDefault(name) + _floor.Raised<T>().Count();
}
