using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Trials.Arena;

/// <summary>The result of a duel: after how many ticks each of the two players died, and how often the second one was hit. <c>MostTicks</c>: the player
/// survived.</summary>
public sealed record Duel(int FirstLived, int SecondLived, int Hits)
{
    public const int MostTicks = 15 * EmptyArena.TicksPerSecond;

    private const int TicksOneWay = 80;

    public bool SecondDied => SecondLived < MostTicks;

    public static Duel Fight(AssetDatabase content, WeaponConfig first, WeaponConfig second, int distance, int seed) =>
        Fight(content, first, second, distance, seed, isFair: true, isRunning: false);

    /// <summary>Lets the first player shoot at the second, who never aims at him. <c>isRunning</c>: the second player runs from side to side. False: he stands
    /// still.</summary>
    public static Duel Shoot(AssetDatabase content, WeaponConfig weapon, int distance, int seed, bool isRunning) =>
        Fight(content, weapon, content.Find<WeaponConfig>("pistol_basic")!, distance, seed, isFair: false, isRunning);

    private static Duel Fight(
        AssetDatabase content, WeaponConfig first, WeaponConfig second, int distance, int seed, bool isFair, bool isRunning)
    {
        using var floor = new EmptyArena(content, seed);
        var (a, b) = (floor.Join(first, default), floor.Join(second, new FixedVector3(0, 0, distance)));
        floor.Step(30);

        var firstLived = MostTicks;
        var secondLived = MostTicks;
        var hits = 0;
        for (var tick = 0; tick < MostTicks && firstLived == MostTicks && secondLived == MostTicks; tick++)
        {
            var way = (floor.Frame.Ref<Transform3D>(b).Position - floor.Frame.Ref<Transform3D>(a).Position).XZ.Normalized;
            floor.Hold(0, Approach(first, way), way, fire: true);
            if (isFair) floor.Hold(1, Approach(second, way * -1), way * -1, fire: true);
            else if (isRunning) floor.Hold(1, new FixedVector2(SideAt(tick), 0), way, fire: true);
            floor.Step();

            hits += floor.Raised<EventDamaged>().Count(hit => hit.DamageInfo.Target == b);
            if (floor.Frame.Ref<Health>(a).IsDead) firstLived = tick;
            if (floor.Frame.Ref<Health>(b).IsDead) secondLived = tick;
        }

        return new Duel(firstLived, secondLived, hits);
    }

    /// <summary>Players with a melee weapon run at their opponent. The others stand still.</summary>
    private static FixedVector2 Approach(WeaponConfig weapon, FixedVector2 way) => weapon.WeaponType == WeaponType.Melee ? way : default;

    /// <summary>Which way the runner goes. His first run is half as long as the others, so that he stays in front of the shooter.</summary>
    private static int SideAt(int tick) => ((tick + (TicksOneWay / 2)) / TicksOneWay) % 2 == 0 ? 1 : -1;
}
