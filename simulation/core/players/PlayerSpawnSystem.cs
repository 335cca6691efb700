namespace Draskel.Simulation;

/// Makes a character of every player who comes, fills up with bots, and asks for the raid when all are there.
public sealed partial class PlayerSpawnSystem : FreeSystem, ISignalOnPlayerDataSet, ISignalOnPlayerSpawnRequest
{
    private static readonly Fixed LowestHeight = -10;

    public override void OnInit(Frame frame)
    {
        ref var global = ref frame.Global;
        global.listSpawns = frame.Heap.Allocate<FixedVector3>();
        global.listExits = frame.Heap.Allocate<FixedVector3>();
        global.listKeyEnemyDestroy = frame.Heap.Allocate<EntityHandle>();
        global.listEnemyDestroy = frame.Heap.Allocate<EnemyDeath>();
    }

    public override void Update(Frame frame)
    {
        foreach (var player in frame.Each<PlayerLink, Transform3D>()) BringBack(frame, player);

        ref var global = ref frame.Global;
        if (global.SpawnedBots || global.TimeBeforeAutoGeneration > 0) return;
        if (frame.RuntimeConfig.SoloMode) global.SpawnedBots = true;
        else SpawnBots(frame);
    }

    public void OnPlayerDataSet(Frame frame, PlayerHandle player)
    {
        if (frame.GetPlayerData(player) is not { } data) return;

        var link = new PlayerLink
        {
            Player = player,
            Username = QString64.Cut(data.Username, frame.Context.Log),
            UserID = QString128.Cut(string.IsNullOrEmpty(data.UserID) ? $"Player_{player.Slot}" : data.UserID, frame.Context.Log),
            listPerks = frame.Heap.Allocate<AssetGuid>(),
        };
        var character = SpawnPlayer(frame, link, data.CharacterPrototype);
        if (character.IsNone) return;

        var linked = frame.Count<PlayerLink>();
        if (linked == 1) frame.Global.TimeBeforeAutoGeneration = frame.RuntimeConfig.SecondsBeforeAutoGeneration;
        if (!frame.RuntimeConfig.IsLobby && linked >= frame.RuntimeConfig.PlayerCount) AskForRaid(frame);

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

        var prototype = link.Player.IsNone ? BotPrototype(frame) : frame.GetPlayerData(link.Player)!.CharacterPrototype;
        var character = SpawnPlayer(frame, link, prototype);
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

    /// Asks the leader's client for the raid's content, once.
    internal static void AskForRaid(Frame frame)
    {
        ref var global = ref frame.Global;
        if (global.AskedForGenerationCommand) return;

        if (frame.RuntimeConfig.SoloMode) global.SpawnedBots = true;
        else SpawnBots(frame);
        global.AskedForGenerationCommand = true;
        frame.Events.RequestGenerationCommandRequired(global.Leader);
    }

    private static void SpawnBots(Frame frame)
    {
        var missing = frame.RuntimeConfig.MaxBots + frame.RuntimeConfig.PlayerCount - frame.Count<PlayerLink>();
        for (var i = 0; i < missing; i++)
        {
            var name = DrawName(frame);
            var link = new PlayerLink { Username = QString64.Cut(name, frame.Context.Log), UserID = $"Bot_{frame.Global.botUserID++}" };
            SpawnPlayer(frame, link, BotPrototype(frame));
        }

        frame.Global.SpawnedBots = true;
    }

    private static string DrawName(Frame frame)
    {
        var names = frame.GameplaySettings?.Names ?? [];
        if (names.Length == 0) return "Bot";

        // Two spaces in a row leave an empty name between them.
        var name = "";
        for (var draw = 0; draw < 10 && name == ""; draw++) name = names[frame.RNG.Next(0, names.Length)];
        return name;
    }

    private static AssetRefEntityPrototype BotPrototype(Frame frame)
    {
        if (frame.GameplaySettings is not { } settings) return default;
        return frame.RuntimeConfig.Difficulty switch
        {
            Difficulty.VERY_EASY => settings.VeryEasyBotPrototype,
            Difficulty.NORMAL => settings.MediumBotPrototype,
            Difficulty.HARD => settings.HardBotPrototype,
            _ => settings.EasyBotPrototype,
        };
    }

    /// Whoever fell out of the world stands on it again.
    private static void BringBack(Frame frame, EntityHandle player)
    {
        ref var position = ref frame.Ref<Transform3D>(player).Position;
        if (position.Y >= LowestHeight) return;
        position.Y = Fixed.Ratio(3, 2);
        if (frame.Has<CharacterController3D>(player)) frame.Ref<CharacterController3D>(player).Velocity.Y = 0;
    }
}
