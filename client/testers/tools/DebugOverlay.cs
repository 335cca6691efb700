/*
 * A repeating timer samples the frame rate into _count, and OnLateFrame draws it while debug info
 * is switched on. The second label needs a running raid, whose players it counts anew in each
 * frame.
 */
namespace Draskel.Client;

/// <summary>Shows the frames per second, and how many players and bots the raid has, at the foot of the screen.</summary>
public sealed class DebugOverlay : Component
{
    private const float Step = .1f;

    private float _count;

    /// <summary>
    /// Sampling ten times a second keeps the number readable. The lower limit avoids a division by
    /// zero and caps the result at 1000.
    /// </summary>
    protected override void OnStarted() => Invoke(() => _count = 1 / Math.Max(Clock.Delta, .001f), 0, Step);

    protected override void OnLateFrame()
    {
        if (!DebugOptions.ShowsDebugInfo) return;
        var window = Device.Window;
        DebugLabels.Show(new(window.X / 1.3f - 50, window.Y - 40, 110, 40), $"<b>FPS: {MathF.Round(_count)}</b>");
        if (!Q.IsRunning) return;
        int players = 0, bots = 0, dead = 0, broken = 0;
        foreach (var entity in Q.FP.Each<PlayerLink>())
        {
            // The order matters: a dead bot counts as dead, not as a bot.
            if (!Q.FP.TryGet(entity, out Health health)) broken++;
            else if (health.IsDead) dead++;
            else if (Q.FP.Ref<PlayerLink>(entity).Player.IsNone) bots++;
            else players++;
        }
        var tables = RaidManager.Instance is { EnemyTable: { } enemies, LootTable: { } loot } ? $" {enemies.Name} {loot.Name}" : "";
        DebugLabels.Show(new(50, window.Y - 80, 900, 40), $"Players: {players} / Bots: {bots} / DEAD : {dead}/ Bug : {broken}{tables}");
    }
}
