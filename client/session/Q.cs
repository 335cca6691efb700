using Draskel.Online;

namespace Draskel.Client;

/// <summary>Reads the state of the running session. Frames may only be read while <c>IsRunning</c> is true.</summary>
public static class Q
{
    private const int SecondsOfSilence = 3;

    public static Game Game => SessionRunner.Default!.Game!;

    /// <summary>The newest state, partly predicted.</summary>
    public static Frame FP => Game.Predicted;

    /// <summary>The newest state that is confirmed, and so the same on all machines.</summary>
    public static Frame FV => Game.Verified;

    public static bool IsRunning => SessionRunner.Default is { IsRunning: true };

    /// <summary>The raid has begun and isn't over.</summary>
    public static bool IsPlaying => IsRunning && FP.Global.Playing;

    /// <summary>The raid has begun, and may be over: a match in an arena ends for all players at once, and can still be seen.</summary>
    public static bool HasBegun => IsRunning && FV.Global.GameStartFrame != 0;

    /// <summary>The local player's character.</summary>
    public static EntityHandle Me => GameManager.Instance?.LocalView.OrNone()?.Entity ?? EntityHandle.None;

    /// <summary>The local player's character in the verified frame, whether it is shown yet or not.</summary>
    public static EntityHandle Own => OwnIn(Game);

    /// <summary>The local player's character in the verified frame of a session that may be about to end.</summary>
    public static EntityHandle OwnIn(Game game)
    {
        foreach (var entity in game.Verified.Each<PlayerLink, PlayerCharacter>())
            if (game.IsLocal(game.Verified.Ref<PlayerLink>(entity).Player)) return entity;
        return EntityHandle.None;
    }

    /// <summary>The character's player has lost his connection, or his game hangs. The server may still show him as online.
    /// Always false until a moment after the raid's start, when his game may only be busy with loading.</summary>
    public static bool IsCutOff(EntityHandle character) => FV.Global.TimeSpentInRaid > SecondsOfSilence && IsSilent(character);

    /// <summary>The character's player sends no input, for whatever reason.</summary>
    public static bool IsSilent(EntityHandle character) =>
        FV.TryGet(character, out PlayerLink link) && Game.SilentTicks(link.Player) > SecondsOfSilence * FV.UpdateRate;

    /// <summary>The character's player has loaded the raid. Before that, only his character is there.</summary>
    public static bool HasLoaded(EntityHandle character) => FV.TryGet(character, out PlayerLink link)
        && ((FV.Global.PlayersReady | FV.Global.PlayersReadyToStart) >> link.Player.Slot & 1) != 0;

    /// <summary>How long a player who is down can still be helped. If his connection is lost, his character may be removed before it has bled to death.</summary>
    public static float SecondsToHelp(EntityHandle fallen)
    {
        if (!FV.TryGet(fallen, out LastStand state)) return 0;
        var bleeding = state.DeathCountDown.ToFloat();
        if (!IsSilent(fallen)) return bleeding;

        // The relay first repeats a silent player's input for a second, so his silence is a second longer than `SilentTicks`. A character that is still here
        // after `SecondsToComeBack` belongs to a player who is connected, but whose game hangs. It stays.
        var silence = 1 + Game.SilentTicks(FV.Ref<PlayerLink>(fallen).Player) / (float)FV.UpdateRate;
        var left = ReconnectInformation.SecondsToComeBack - silence;
        return left < -1 ? bleeding : Math.Min(bleeding, Math.Max(left, 0));
    }

    public static bool IsMe(EntityHandle entity) => !entity.IsNone && entity == Me;

    /// <summary>Whether the local player leads the session. That isn't the leader of his squad: the simulation chooses one of the players in the raid. The
    /// leader's client also tells the simulation where bots are after an execution.</summary>
    public static bool IsLeader() => IsRunning && Game.IsLocal(FP.Global.Leader) && FP.Has<Transform3D>(Me);

    /// <summary>The characters of all players, people and bots.</summary>
    public static EntityHandle[] Players
    {
        get
        {
            var found = new List<EntityHandle>();
            foreach (var entity in FV.Each<PlayerLink, PlayerCharacter>()) found.Add(entity);
            return [.. found];
        }
    }

    // Between sessions, all methods below return false, and zero or an empty list.

    public static bool TryGetAllPlayers(out List<PlayerLink> players)
    {
        players = IsRunning ? [.. Players.Select(entity => FV.Ref<PlayerLink>(entity))] : [];
        return IsRunning;
    }

    public static bool TryGetDeathmatchScores(out List<DeathmatchScore> scores) =>
        TryCopy(static frame => frame.Global.ListDeathmatchScores, out scores);

    /// <summary>The raid's modifiers, as indexes in the list of its mode.</summary>
    public static bool TryGetGameModifiers(out List<int> indexes) => TryCopy(static frame => frame.Global.GameModeIndexes, out indexes);

    public static bool TryGetEnemyTable(out int index)
    {
        index = IsRunning ? FV.Global.EnemyTableIndex : 0;
        return IsRunning;
    }

    public static bool TryGetLootTable(out int index)
    {
        index = IsRunning ? FV.Global.LootTableIndex : 0;
        return IsRunning;
    }

    /// <summary><c>time</c>: seconds since the item was last used. False for an empty slot, too.</summary>
    public static bool TryGetQuickActionItemCooldownTimer1(out Fixed time) => TryGetCooldownTimer<QuickActionItemSlot1>(out time);
    public static bool TryGetQuickActionItemCooldownTimer2(out Fixed time) => TryGetCooldownTimer<QuickActionItemSlot2>(out time);

    private static bool TryGetCooldownTimer<TSlot>(out Fixed time) where TSlot : unmanaged, IEquipmentSlot<TSlot>
    {
        time = 0;
        if (!IsRunning || !FP.TryGet(Me, out TSlot slot) || TSlot.ItemOf(ref slot).IsNull()) return false;
        time = TSlot.ItemOf(ref slot).Data.QuickActionItem.TimeSinceLastUse;
        return true;
    }

    private static bool TryCopy<T>(Func<Frame, HeapList<T>> list, out List<T> copy) where T : unmanaged
    {
        copy = [];
        if (!IsRunning) return false;
        foreach (ref var entry in FV.Heap.List(list(FV))) copy.Add(entry);
        return true;
    }
}
