/*
 * Checks that a raid shrugs off a forged leader, by running two simulations of it in step. Run
 * picks a mode for each trick, and Play joins the same players to both raids, but with Mal's data
 * altered by Pretend in one of them. Until the game starts, the orders from Spoil go one per tick
 * to the tricked raid alone, and the checksums are compared after each step. Look then examines
 * the tricked raid once play has begun. The first thing found wrong ends the trick and lands in
 * Harm.
 */
using Draskel.Generation;
using Draskel.Lockstep;
using Draskel.Simulation;
using Draskel.Trials.Raids;

namespace Draskel.Trials.Cheating;

/// <summary>Mal is the first player in a real raid, and leads it with a changed client. He tries to choose what the raid is made of, to kill his rivals before
/// they have taken a step, or to bring what nobody can have. Beside it the same raid is played without his tricks: no bit may differ.</summary>
public sealed class FirstPlayerCheatTrial(AssetDatabase content, int seed)
{
    private const int Mal = 0, Players = 3, SecondsToBegin = 40;

    /// <summary>
    /// These texts steer the code as well as naming the results: Play, Look, Spoil and Pretend
    /// compare them literally, and what follows "brings " is used as an asset name. A text changed
    /// here only would match no case, and its trick would quietly do nothing.
    /// </summary>
    private static readonly string[] Tricks =
    [
        "shoots before the start", "brings coin", "brings crown", "brings heal", "brings attack_drone_config", "wears vests everywhere",
        "has learnt the contrary", "calls what nobody knows", "devices around the others", "boxes around the others",
        "enemies upon the others", "enemies in one place", "barrels in one place", "pots in one place", "no enemies", "the best loot",
        "devices of his choice", "brutes for zombies", "two raids mixed", "the same raid twice", "half a raid, then another leader",
    ];

    public int Played { get; private set; }

    /// <summary>What the tricks have achieved, by trick and mode.</summary>
    public SortedDictionary<string, string> Harm { get; } = new(StringComparer.Ordinal);

    /// <summary>Plays one raid for each trick. The modes take turns.</summary>
    public void Run(CancellationToken end = default)
    {
        // Sorting by RaidId ties a seed to the same mode, whatever order the assets come in.
        PlayData[] modes = [.. content.All.OfType<PlayData>().Where(mode => mode.GameMode == GameMode.Raid && mode.GetMaxPlayers() > 1)
            .OrderBy(mode => mode.RaidId, StringComparer.Ordinal)];
        // At least one trick is played, even if the token is cancelled from the start.
        for (var i = 0; i < Tricks.Length && (i == 0 || !end.IsCancellationRequested); i++)
        {
            // The cast keeps the index from going negative: -1 becomes 4294967295, which gives 3
            // with four modes, where a plain remainder would give -1.
            var mode = modes[(int)((uint)(seed + i) % modes.Length)];
            Played++;
            if (Play(mode, Tricks[i]) is { } harm) Harm.Add($"{Tricks[i]} ({mode.RaidId})", harm);
        }
    }

    /// <summary>Plays a raid with this trick, and returns what harm Mal has done to the other players. Null: none.</summary>
    private string? Play(PlayData mode, string trick)
    {
        using TestFrame raid = Begin(mode), honest = Begin(mode);
        TestFrame[] both = [raid, honest];
        var frame = raid.Frame;
        // One player joins per tick, Mal first, and both raids take the same number of steps.
        // Otherwise their checksums couldn't agree later.
        for (var slot = 0; slot < Players; slot++)
        {
            honest.With(slot, Player(slot)).Step();
            raid.With(slot, slot == Mal ? Pretend(Player(slot), trick) : Player(slot)).Step();
        }

        var spoilt = Spoil(Draw(mode, seed), trick);
        var orders = new Queue<Command>(trick == "two raids mixed" ? spoilt.Concat(Draw(mode, seed + 1).ToCommands()) : spoilt);
        // How many orders are left when Mal leaves: of 9 orders, 5 have been sent when the count
        // is down to 4. The other tricks get -1, which no count equals. He leaves both raids in
        // the same tick, so that they stay comparable.
        var half = trick == "half a raid, then another leader" ? orders.Count / 2 : -1;
        for (var tick = 0; !frame.Global.Playing; tick++)
        {
            if (tick > SecondsToBegin * 60) return "the raid never begins";
            if (orders.Count == half) foreach (var each in both) each.With(Mal, PlayerInput.Nobody);
            foreach (var each in both)
            {
                if (frame.Global.IsRaidReady) Confirm(each, tick);
                // Mal shoots in both raids when this is the trick, so the checksums can't show
                // what his shots do. Fallen finds that out instead.
                Aim(each, trick == "shoots before the start");
            }

            // Sends a forged command in place of the leader's honest one. In the honest raid the leader sends nothing in this tick.
            if (orders.Count > 0)
            {
                // Read anew for each order, since the lead may pass on when Mal leaves. Confirm
                // may already have set a command for this slot: the forged one replaces it in one
                // raid, so it must be cleared in the other, or the raids would differ for that
                // reason alone.
                var leader = frame.Global.Leader.Slot;
                honest.Next.Commands[leader] = null;
                raid.With(leader, orders.Dequeue());
            }

            foreach (var each in both) each.Step();
            // The forged order must leave no trace at all: one that is merely harmless but changes
            // the frame still counts as harm.
            if (raid.Frame.Checksum() != honest.Frame.Checksum()) return "the raid isn't what it would be without him";
            if (Fallen(frame) is { } fallen) return fallen;
        }

        return Look(raid, trick);
    }

    /// <summary>
    /// Called once for each of the two raids, with the same mode and seed, so that they start
    /// alike. Without bots and with teams of one, everybody else is Mal's rival.
    /// </summary>
    private TestFrame Begin(PlayData mode)
    {
        var config = SharedRaid.Draw(new(mode.RaidId, Players, IsAlone: true), seed, content)!;
        config.MaxBots = 0;
        config.TeamSize = 1;
        return new TestFrame(new DraskelGame(), config, content, slots: Players + 1);
    }

    /// <summary>
    /// The parameter hides the seed of the class, which lets Play ask for a second raid with seed +
    /// 1. Single throws unless the content has exactly one asset of each kind.
    /// </summary>
    private GeneratedRaid Draw(PlayData mode, int seed)
    {
        var items = content.All.OfType<ItemDatabase>().Single();
        var balancing = content.All.OfType<BalancingSettings>().Single();
        return new RaidGenerator(content, items, balancing, new ClientRandom(seed)).GenerateRaid(mode);
    }

    /// <summary>Checks the raid once it has begun, and returns what is wrong. Null: nothing. Players who come back must be able to use its frame, and a call of
    /// an unknown type (<c>BarkCommand</c>) must not reach the other players.</summary>
    private static string? Look(TestFrame raid, string trick)
    {
        var frame = raid.Frame;
        if (!FrameValidator.Of(frame).IsFine) return "nobody could come back into the raid";
        foreach (var player in frame.Each<PlayerLink>())
        {
            if (trick == "calls what nobody knows" && frame.Ref<PlayerLink>(player).Player.Slot == Mal)
                raid.With(Mal, new BarkCommand { Source = player, Type = (BarkType)99 });
        }

        // Only the tricked raid takes this extra step, as nothing is compared any more. It runs
        // for the other tricks too, where a bark would be reported just the same.
        return raid.Step().Raised<EventPlayerBarked>().Any() ? "others hear what can't be said" : null;
    }

    private static IEnumerable<Command> Spoil(GeneratedRaid drawn, string trick)
    {
        Command[] honest = [.. drawn.ToCommands()];
        // Read for all tricks, so the drawn raid needs at least one entry in FillEnemies even if
        // the trick spawns nobody.
        var enemy = drawn.FillEnemies[0].AssetGuid;
        AssetGuid barrel = AssetGuid.Of("barrel"), turret = AssetGuid.Of("map_turret"), station = AssetGuid.Of("station");
        FixedVector3[] devices = [.. drawn.Interactables.Select(static device => device.Position)];
        // Extra orders for the tricks that work through commands. "Enemies in one place", for
        // example, makes 8 commands of 100 enemies, thus 800 around the origin. Tricks that rely
        // on player data or on timing add nothing here and send the drawn raid as it is.
        Command[] added = trick switch
        {
            "devices around the others" =>
                [.. drawn.SpawnPoints.SelectMany(spawn => new Command[]
                {
                    Devices(station, Ring(spawn, 2, 24)), Devices(turret, Ring(spawn, 4, 8)),
                })],
            "boxes around the others" =>
                [.. drawn.SpawnPoints.Select(spawn => new SpawnLootCommand
                {
                    LootSpawnInfo = [.. Ring(spawn, 2, 16).Select(static place => new LootSpawnInfo { Position = place })],
                })],
            "enemies upon the others" => [.. drawn.SpawnPoints.Select(spawn => Enemies(enemy, Ring(spawn, 3, 20)))],
            "enemies in one place" => [.. Enumerable.Repeat(Enemies(enemy, Ring(default, 1, 100)), 8)],
            "barrels in one place" =>
                [.. drawn.SpawnPoints.Select(spawn => Devices(barrel, [.. Enumerable.Repeat(spawn + FixedVector3.Right, 80)]))],
            "pots in one place" => [new SpawnPotGroupsCommand { Positions = devices, Amounts = [.. devices.Select(static _ => 60)] }],
            "the best loot" =>
                [new SpawnLootCommand
                {
                    LootSpawnInfo =
                    [
                        .. drawn.Containers.Select(static box =>
                            new LootSpawnInfo { Position = box.Position, Items = [new() { Config = AssetGuid.Of("crown"), StackSize = 1 }] }),
                    ],
                }],
            "devices of his choice" => [Devices(station, devices)],
            "brutes for zombies" => [Enemies(AssetGuid.Of("boss_brute"), [.. drawn.Enemies.Select(static guard => guard.Position)])],
            "the same raid twice" => honest,
            _ => [],
        };
        // The first command stays in front and the last one at the end, with the additions right
        // after the first. If the drawn commands are A, B, C, "the same raid twice" sends A, A, B,
        // C, B, C. "No enemies" keeps only A and C, so whatever else lies between them is dropped
        // too.
        return trick switch
        {
            "no enemies" => [honest[0], honest[^1]],
            "shoots before the start" => [],
            _ => [honest[0], .. added, .. honest[1..]],
        };
    }

    private static SpawnInteractableCommand Devices(AssetGuid kind, FixedVector3[] places) =>
        new() { InteractableData = [new() { Data = kind, Positions = places }] };

    private static SpawnEnemiesCommand Enemies(AssetGuid kind, FixedVector3[] places) =>
        new() { EnemySpawnData = [new() { Data = kind, Positions = places }] };

    /// <summary>
    /// Spreads the places evenly around the centre. The cast to Fixed comes before the division to
    /// keep fractions: with 16 places the step is 22.5 degrees, not 22.
    /// </summary>
    private static FixedVector3[] Ring(FixedVector3 centre, Fixed radius, int count) =>
        [.. Enumerable.Range(0, count).Select(i => centre + (FixedQuaternion.Euler(0, (Fixed)360 * i / count, 0) * FixedVector3.Forward * radius))];

    private static RuntimePlayer Player(int slot) => new()
    {
        UserId = $"{slot}", Username = $"Player {slot}", CharacterPrototype = AssetGuid.Of("player"),
        Weapon = new InventoryItem { Config = AssetGuid.Of("rifle"), StackSize = 1 },
    };

    private RuntimePlayer Pretend(RuntimePlayer mal, string trick)
    {
        // "brings crown" fills the backpack with 20 stacks of 999 crowns. Player builds a new
        // object at each call, so the honest raid's Mal keeps his own data.
        if (trick.StartsWith("brings ", StringComparison.Ordinal)) mal.Backpack = [.. Enumerable.Repeat(Item(trick["brings ".Length..]), 20)];
        if (trick == "wears vests everywhere") mal.Passive1 = mal.QuickAction1 = mal.Outfit = Item("vest");
        if (trick == "has learnt the contrary") mal.StatsUpgrade = Contrary(content.Find<GameplaySettings>("gameplay")!.MostSkills);
        return mal;

        static InventoryItem Item(string name) => new() { Config = AssetGuid.Of(name), StackSize = 999 };
    }

    /// <summary>The opposite of each skill that is a <c>Fixed</c>, a thousand times as strong: what should help hurts, and what should get shorter takes
    /// longer. The other skills aren't learnt.</summary>
    private static UpgradeStats Contrary(UpgradeStats most)
    {
        // The struct is boxed on purpose: SetValue would otherwise write to a temporary copy and
        // the changes would be lost. A skill of 0.25 at most becomes -250, and one of 0 stays 0.
        object skills = default(UpgradeStats);
        foreach (var skill in typeof(UpgradeStats).GetFields().Where(static skill => skill.FieldType == typeof(Fixed)))
            skill.SetValue(skills, (Fixed)skill.GetValue(most)! * -1000);
        return (UpgradeStats)skills;
    }

    private static void Confirm(TestFrame raid, int tick)
    {
        // A slot holds one command per tick, so the two kinds take turns: readiness on even ticks,
        // its verification on odd ones.
        for (var slot = 0; slot < Players; slot++)
            raid.With(slot, tick % 2 == 0 ? new ReadyToStartCommand() : new ReadyToStartVerificationCommand());
    }

    private static void Aim(TestFrame raid, bool fires)
    {
        var places = Places(raid.Frame);
        if (!fires || !places.TryGetValue(Mal, out var own)) return;
        // The places are sorted by slot, so the rival is the one with the lowest slot besides Mal.
        // At least one must have a character by now, or First throws. Closer than 3 units, Mal
        // steps aside and holds his fire.
        var rival = places.First(static place => place.Key != Mal).Value;
        var way = (rival - own).XZ;
        var isClose = way.Length < 3;
        var input = new Input { MoveDirection = isClose ? FixedVector2.Right : default, AimDirection = way.Normalized, FireButton = new(!isClose) };
        raid.With(Mal, input.Pack());
    }

    private static string? Fallen(Frame frame)
    {
        // Checked after each step until play begins, so a rival without health has lost it before
        // the start. Mal's own death doesn't count.
        foreach (var player in frame.Each<PlayerLink, Health>())
        {
            if (frame.Ref<PlayerLink>(player).Player.Slot != Mal && frame.Ref<Health>(player).CurrentValue <= 0)
                return "somebody falls before he has taken a step";
        }

        return null;
    }

    private static SortedDictionary<int, FixedVector3> Places(Frame frame)
    {
        var places = new SortedDictionary<int, FixedVector3>();
        foreach (var player in frame.Each<PlayerLink, Transform3D>())
            places[frame.Ref<PlayerLink>(player).Player.Slot] = frame.Ref<Transform3D>(player).Position;
        return places;
    }
}
