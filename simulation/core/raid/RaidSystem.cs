namespace Draskel.Simulation;

/// <summary>Leads a raid from its first player to the end of its time.</summary>
public sealed partial class RaidSystem : TickSystem, IAdded<EnemySpawnerContainer>, ISignalOnPlayerDataSet
{
    /// <summary>The <c>RaidTimer</c> at which the time is really up. Players see a zero until then.</summary>
    private static readonly Fixed Grace = -5;

    /// <summary>Whether the raid's time is up. Characters that haven't left by then die.</summary>
    public static bool IsTimeUp(Frame frame) => frame.Global.RaidTimer <= Grace;

    public override void OnEnabled(Frame frame)
    {
        frame.Global.GameModeIndexes = frame.Heap.Allocate<int>();
        RaidSpawner.Allocate(frame);
    }

    public void OnAdded(Frame frame, EntityHandle entity, ref EnemySpawnerContainer container) =>
        container.Spawners = frame.Heap.Allocate<EnemySpawningData>();

    /// <summary>Runs when a player has come, or is back. He no longer counts as ready: his client hasn't loaded the map yet, nor was it asked to confirm the
    /// start.</summary>
    public void OnPlayerDataSet(Frame frame, PlayerHandle player)
    {
        var others = ~(1 << player.Slot);
        frame.Global.PlayersReady &= (short)others;
        frame.Global.PlayersAsked &= others;
    }

    public override void Update(Frame frame)
    {
        if (frame.RuntimeConfig.IsLobby) return;

        RequestContent(frame);

        // The first slot leads at the start, even if no player has taken it. Such a leader is replaced only after the raid's content was asked for.
        if (frame.Global.AskedForGenerationCommand) MapLeaderSystem.ReplaceAbsentLeader(frame);
        MakeContent(frame);

        Start(frame);
        if (frame.Global.Playing) frame.Global.TimeSpentInRaid += frame.DeltaTime;
        CountDown(frame);
        RaidSpawner.Update(frame);
        foreach (var player in frame.Each<PlayerLink>())
        {
            var sender = frame.Ref<PlayerLink>(player).Player;
            if (frame.GetPlayerCommand(sender) is { } command) Apply(frame, sender, command);
        }
    }

    /// <summary>Asks for the raid's content once the time is up in which players could come.</summary>
    private static void RequestContent(Frame frame)
    {
        ref var global = ref frame.Global;
        if (global.AskedForGenerationCommand) return;
        if (global.TimeBeforeAutoGeneration > 0) global.TimeBeforeAutoGeneration = Lower(frame, global.TimeBeforeAutoGeneration);
        if (global.TimeBeforeAutoGeneration >= 0) return;

        global.AskedForGenerationCommand = true;
        frame.Events.RequestGenerationCommandRequired(global.Leader);
    }

    /// <summary>Creates one part of the raid's content in each tick, since all at once would take too long. Runs on verified frames only: predicted ones would
    /// create each part many times.</summary>
    private static void MakeContent(Frame frame)
    {
        ref var global = ref frame.Global;
        var content = frame.RuntimeConfig.Content;
        if (!frame.IsVerified || !global.AskedForGenerationCommand || global.PartsMade >= content.Count) return;
        using var random = frame.DrawApart(RandomStream.Content, global.PartsMade);
        var part = content[global.PartsMade++];
        if (frame.Context.Definition.Commands.Decode(part, frame.Context.Log) is IRaidSetupCommand command) command.Apply(frame);
    }

    private static void Start(Frame frame)
    {
        ref var global = ref frame.Global;
        // A deathmatch that has ended clears `Playing` and must not begin again.
        if (global.Playing || global.GameStartFrame != 0) return;

        if (global.TimeBeforeAutoStart > 0) global.TimeBeforeAutoStart = Lower(frame, global.TimeBeforeAutoStart);
        if (!global.IsRaidReady) return;

        var isLate = global.TimeBeforeAutoStart < 0;

        // Clients are asked once to confirm the start. They are asked again if another player gets ready while they do so.
        var ready = global.PlayersReady | global.PlayersReadyToStart;
        if (isLate || (AreAll(frame, ready) && !AreAll(frame, global.PlayersAsked)))
        {
            global.PlayersAsked = ready;
            frame.Events.OnGameReadyToStart();
        }

        if (!isLate && !AreAll(frame, global.PlayersReadyToStart)) return;
        global.Playing = true;
        global.GameStartFrame = frame.Clock;
        frame.Events.OnGameStart();
        using (frame.DrawApart(RandomStream.Start, 0)) frame.Signals.OnGameStart();
        using (frame.DrawApart(RandomStream.Boss, 0)) RaidModifiers.Begin(frame);
    }

    /// <summary>When the raid's time is up, all characters die that haven't left.</summary>
    private static void CountDown(Frame frame)
    {
        ref var global = ref frame.Global;
        if (frame.RuntimeConfig.GameMode is not (GameMode.Raid or GameMode.FTUE) || !global.Playing || IsTimeUp(frame)) return;

        global.RaidTimer -= frame.DeltaTime;
        if (!IsTimeUp(frame)) return;

        foreach (var entity in frame.Each<PlayerCharacter, Health>())
        {
            if (frame.Ref<PlayerCharacter>(entity).Extracted) continue;
            // The damage is at least 1: characters on the ground have no health left, but have to die, too.
            var all = Math.Max(frame.Ref<Health>(entity).CurrentValue, 1);
            frame.Signals.OnDamage(new DamageInfo { Target = entity, Value = all, IsDirectDamage = true });
        }

        frame.Events.RaidTimerExpired();
        frame.Signals.OnRaidTimerExpired();
    }

    /// <summary>Lowers a countdown by one tick. It is over when it is negative, so one that lands exactly on zero is set just below.</summary>
    private static Fixed Lower(Frame frame, Fixed countdown)
    {
        var left = countdown - frame.DeltaTime;
        return left == 0 ? -Fixed.Epsilon : left;
    }

    private static void KillAllEnemies(Frame frame, EntityHandle killer)
    {
        foreach (var enemy in frame.Each<Enemy, Health>())
            frame.Signals.OnDamage(new DamageInfo { Source = killer, Target = enemy, Value = frame.Ref<Health>(enemy).CurrentValue });
    }
}
