namespace Draskel.Simulation;

/// <summary>Creates the characters of players who come, fills up with bots, and asks for the raid's content when all are there.</summary>
public sealed partial class PlayerSpawnSystem : TickSystem, ISignalOnPlayerDataSet, ISignalOnPlayerSpawnRequest
{
    private static readonly Fixed LowestHeight = -10;

    public override void OnInit(Frame frame)
    {
        ref var global = ref frame.Global;
        global.PlacedUsers = frame.Heap.Allocate<QString128>();
        global.ListSpawns = frame.Heap.Allocate<FixedVector3>();
        global.ListExits = frame.Heap.Allocate<FixedVector3>();
        global.ListKeyEnemyDestroy = frame.Heap.Allocate<EntityHandle>();
        global.ListEnemyDestroy = frame.Heap.Allocate<EnemyDeath>();
    }

    public override void Update(Frame frame)
    {
        foreach (var player in frame.Each<PlayerLink, Transform3D>()) BringBack(frame, player);
        OneLife.NoteSpectators(frame);

        ref var global = ref frame.Global;
        if (!global.SpawnedBots && global.TimeBeforeAutoGeneration < 0) SpawnBots(frame);
    }

    /// <summary>Runs when a player has come, or is back after his connection broke. If he is back, his character is still there, with all that it
    /// carries.</summary>
    public void OnPlayerDataSet(Frame frame, PlayerHandle player)
    {
        if (frame.GetPlayerData(player) is not { } data) return;
        if (!frame.CharacterOf(player).IsNone)
        {
            AskIfComplete(frame);
            return;
        }

        if (OneLife.IsOver(frame, player)) return; // the player may watch

        var link = new PlayerLink
        {
            Player = player, UserId = PlayerDataCheck.IdOf(frame, player, data), Username = PlayerDataCheck.NameOf(player, data),
            ListPerks = frame.Heap.Allocate<AssetGuid>(),
        };
        var character = PlayerDataCheck.IsPlayable(frame, data.CharacterPrototype)
            ? SpawnPlayer(frame, link, data.CharacterPrototype)
            : EntityHandle.None;
        if (character.IsNone) return;

        MakeRoom(frame);
        if (frame.Count<PlayerLink>() == 1) frame.Global.TimeBeforeAutoGeneration = frame.RuntimeConfig.SecondsBeforeAutoGeneration;
        AskIfComplete(frame);

        if (frame.Has<Transform3D>(character))
        {
            ref var position = ref frame.Ref<Transform3D>(character).Position;
            (position.X, position.Y) = (0, 1);
        }

        PlayerEquipment.Equip(frame, character, data);
        if (frame.Global.RaidTimer > 0) LateArrival.Place(frame, character);
    }

    public void OnPlayerSpawnRequest(Frame frame, ref PlayerLink link)
    {
        if (frame.RuntimeConfig.GameMode != GameMode.Deathmatch) return;

        var prototype = BotPrototype(frame);
        if (frame.GetPlayerData(link.Player) is { } data && PlayerDataCheck.IsPlayable(frame, data.CharacterPrototype))
            prototype = data.CharacterPrototype;
        var character = SpawnPlayer(frame, link, prototype);
        PlayerEquipment.TakeOver(frame, character, link.Character);
        foreach (var map in frame.Each<GameMap>()) frame.MapConfigOf(map)?.RespawnPlayerToFreestSpawn(frame, character);
    }

    public static EntityHandle SpawnPlayer(Frame frame, PlayerLink link, AssetRefEntityPrototype prototype)
    {
        var entity = frame.Create(prototype.Id);
        if (entity.IsNone) return entity;

        link.Character = entity;
        frame.Set(entity, link);
        frame.Signals.OnPlayerSpawned(entity);
        return entity;
    }

    /// <summary>Asks for the raid's content if all expected players are there. In a room for friends their number isn't known, so the raid waits until the time
    /// is up.
    /// <para>The raid also waits for a squad's member who stays at home. If his mates could report that he won't come, they could make the raid begin before
    /// rivals who come late.</para></summary>
    private static void AskIfComplete(Frame frame)
    {
        var expected = frame.RuntimeConfig.PlayerCount;
        if (!frame.RuntimeConfig.IsLobby && expected > 0 && frame.Count<PlayerLink>() >= expected) AskForRaid(frame);
    }

    /// <summary>Asks for the raid's content, once.</summary>
    internal static void AskForRaid(Frame frame)
    {
        ref var global = ref frame.Global;
        if (global.AskedForGenerationCommand) return;

        SpawnBots(frame);
        global.AskedForGenerationCommand = true;
        frame.Events.RequestGenerationCommandRequired(global.Leader);
    }

    private static void SpawnBots(Frame frame)
    {
        var config = frame.RuntimeConfig;
        var missing = config.SoloMode ? 0 : config.MaxBots + config.PlayerCount - frame.Count<PlayerLink>();
        for (var i = 0; i < missing; i++)
        {
            var name = DrawName(frame);
            var link = new PlayerLink { Username = QString64.Cut(name, frame.Context.Log), UserId = $"Bot_{frame.Global.BotUserId++}" };
            SpawnPlayer(frame, link, BotPrototype(frame));
        }

        frame.Global.SpawnedBots = true;
    }

    private static string DrawName(Frame frame)
    {
        var names = frame.GameplaySettings?.BotNames ?? [];
        if (names.Length == 0) return "Bot";

        // An empty name is drawn again. The list has one wherever the designer typed two spaces between two names.
        var name = "";
        for (var draw = 0; draw < 10 && (name == "" || IsTaken(frame, name)); draw++) name = names[frame.RNG.Next(0, names.Length)];
        return name;
    }

    /// <summary>Whether a character already has this name. Two characters of the same name couldn't be told apart in the feed.</summary>
    private static bool IsTaken(Frame frame, string name)
    {
        foreach (var other in frame.Each<PlayerLink>())
        {
            if (frame.Ref<PlayerLink>(other).Username.ToString() == name) return true;
        }

        return false;
    }

    private static AssetRefEntityPrototype BotPrototype(Frame frame)
    {
        if (frame.GameplaySettings is not { } settings) return default;
        return frame.RuntimeConfig.Difficulty switch
        {
            Difficulty.VeryEasy => settings.VeryEasyBotPrototype,
            Difficulty.Normal => settings.MediumBotPrototype,
            Difficulty.Hard => settings.HardBotPrototype,
            _ => settings.EasyBotPrototype,
        };
    }

    /// <summary>Puts a character that fell out of the world back onto the ground.</summary>
    private static void BringBack(Frame frame, EntityHandle player)
    {
        ref var position = ref frame.Ref<Transform3D>(player).Position;
        if (position.Y >= LowestHeight) return;
        position.Y = Fixed.Ratio(3, 2);
        if (frame.Has<CharacterController3D>(player)) frame.Ref<CharacterController3D>(player).Velocity.Y = 0;
    }
}
