/*
 * Checks who ends up in which team, and which team a kill is credited to. A test configures an
 * Arena, lets players join by name, steps the simulation, and reads teams or scores from the
 * frame. Tests with bots first tick until the raid asks for its map, since the bots have filled
 * the seats a step later; those that need places on the map then answer with Draw. Tests of scores
 * start the fight with Play. A character that dies in a deathmatch is replaced by a new entity, so
 * it has to be looked up by name again after a death.
 */
namespace Draskel.Simulation.Tests;

public sealed class TeamTests
{
    [Theory]
    [InlineData(2, "ann bob+ann cleo", "0 0 1")]          // the squad's second seat is reserved
    [InlineData(2, "ann cleo bob+ann", "0 0 1")]          // but not for a player who announced nobody
    [InlineData(2, "ann+bob cleo bob+ann", "0 1 0")]
    [InlineData(2, "ann+bob mal+ann bob+ann", "0 1 0")]   // nor for one whom she doesn't know
    [InlineData(1, "ann bob+ann cleo", "0 1 2")]
    public void Squads_stay_together(int size, string players, string teams)
    {
        // A raid for nine players has room for all three who join here, so only the team size and
        // the announced teammates decide the outcome.
        using var raid = new Arena(config => (config.TeamSize, config.PlayerCount) = (size, 9));
        var names = new List<string>();
        foreach (var player in players.Split(' '))
        {
            // The name comes first, then the teammates he announces: "bob+ann" gives bob, who
            // names ann, while "cleo" leaves the list of teammates empty.
            var parts = player.Split('+');
            // The step after each join lets the raid seat this player before the next one comes,
            // as the cases depend on who was there first.
            raid.Join(parts[0], data => data.Teammates.AddRange(parts[1..])).Step();
            names.Add(parts[0]);
        }

        // The teams are listed in the order of joining. With size 2, "ann+bob cleo bob+ann" gives
        // 0 1 0: cleo has to open team 1 because the seat beside ann waits for bob.
        Assert.Equal(teams, string.Join(' ', names.Select(name => raid.Frame.Ref<PlayerLink>(raid.Character(name)).TeamId)));
    }

    /// <summary>Bots have taken the free seats before the late players come.</summary>
    [Theory]
    [InlineData("mal+ben ann+ben", "ben+ann", "0 1 1")]                    // ben names ann, not mal
    [InlineData("mal+ben:1 ann+ben:2", "ben+ann:2", "0 1 1")]
    [InlineData("mal+ben:1 ann:2", "ben+mal:2", "0 1 1")]                  // the server's squads count, not what players say
    [InlineData("ann+ben:1 cleo:2", "mal+ann:3", "0 1 2")]
    [InlineData("ann+ben:1 cleo:2", "dan:3 ben+ann:1", "0 1 1 0")]         // a stranger doesn't take ben's seat
    [InlineData("ann+ben:1 cleo:2", "ben+ann:1 dan:3", "0 1 0 1")]
    [InlineData("ann cleo:2", "dan+eve:3 eve+dan:3 fay:4", "0 0 1 1 2")]   // a squad that is late altogether
    [InlineData("ann cleo dan", "fay:4 eve+gus:3 gus+eve:3", "0 0 1 1 2 2")]
    public void Who_comes_late_gets_a_bots_seat_in_his_own_squad_or_a_strangers_team(string early, string late, string teams)
    {
        // Six players and two bots make eight seats. Bots also fill the seats of players who
        // haven't come, so two early players are joined by six bots, and three by five.
        using var raid = new Arena(config => (config.PlayerCount, config.MaxBots, config.SoloMode) = (6, 2, false), slots: 6);
        foreach (var player in early.Split(' ')) Join(player);
        raid.TicksUntil<EventRequestGenerationCommandRequired>();
        // If a seat were still empty here, a late player could get that one instead of a bot's,
        // and the cases would check something else.
        Assert.Equal(8, raid.Step().All<PlayerLink>().Length);
        foreach (var player in late.Split(' ')) Join(player);
        // Bots have links without a player, so the filter leaves the humans. Sorted by slot, they
        // stand in the order in which they joined: "ann+ben:1 cleo:2" and then "dan:3 ben+ann:1"
        // give ann 0, cleo 1, dan 1 and ben 0.
        Assert.Equal(teams, string.Join(' ', raid.All<PlayerLink>().Select(each => raid.Frame.Ref<PlayerLink>(each))
            .Where(static link => !link.Player.IsNone).OrderBy(static link => link.Player.Slot).Select(static link => link.TeamId)));
        // There are still eight links in four full teams, so each late player has replaced a bot
        // instead of being added as a ninth.
        Assert.Equal([2, 2, 2, 2], raid.All<PlayerLink>().GroupBy(raid.TeamOf).Select(static team => team.Count()));

        // Takes "ann+ben:2" apart into ann, ben and 2. The last part is the squad's number if
        // there is a colon; otherwise the squad is 0. Parts that begin with a digit are kept out
        // of the teammates, so "cleo:2" announces nobody.
        void Join(string player)
        {
            var parts = player.Split('+', ':');
            raid.Join(parts[0], data =>
            {
                data.Squad = player.Contains(':') ? int.Parse(parts[^1]) : 0;
                data.Teammates.AddRange(parts[1..].Where(part => !char.IsDigit(part[0])));
            }).Step();
        }
    }

    /// <summary>When bob joins, ann and the bots already stand at their places on the map. Bob takes over the seat of a bot.</summary>
    [Theory]
    [InlineData(1, 3)]   // teams of one player
    [InlineData(2, 4)]
    public void Who_comes_late_begins_where_the_bot_stood_whose_seat_he_gets(int size, int places)
    {
        // Two players plus the bots give the number of places: 2 + 1 for teams of one, and 2 + 2
        // for teams of two.
        using var raid = new Arena(config =>
        {
            config.TeamSize = size;
            config.PlayerCount = 2;
            config.MaxBots = places - 2;
            config.SoloMode = false;
        });
        // Ann announces a teammate who never comes. In teams of two, this keeps the seat beside
        // her from a stranger such as bob, who must get into team 1.
        raid.BeforeItBegins().Join("ann", data => data.Teammates.Add("nobody")).TicksUntil<EventRequestGenerationCommandRequired>();
        var map = Arena.Map();
        // The spawn points lie at least 20 m apart, so a distance of about 2 m tells for certain
        // at which of them bob begins.
        map.SpawnPoints = [new(0, 0, 0), new(-20, 0, 0), new(20, 0, 0)];
        raid.Step().Draw(map, new ReadyRaidCommand { RaidDuration = 600 });
        // The place has to be read before bob joins, because his coming takes a bot out of this
        // team.
        var place = raid.PositionOf(raid.All<PlayerLink>().First(each => raid.TeamOf(each) == 1));

        var bob = raid.Join("bob").Step().Character("bob");
        // The number of links is the same as before bob came, so he has replaced a bot.
        Assert.Equal((1, places), (raid.TeamOf(bob), raid.All<PlayerLink>().Length));
        Assert.InRange(FixedVector3.Distance(raid.PositionOf(bob), place).RoundToInt(), 0, 2);
    }

    /// <summary>The map has no place for a third team.</summary>
    [Theory]
    [InlineData("ann")]
    [InlineData("Bot_0")]
    [InlineData("Bot_2")]
    public void Who_comes_late_after_somebody_has_fallen_opens_no_team_of_his_own(string fallen)
    {
        // Two players and two bots make four seats. Ann is the only player at first, so the other
        // three go to bots, Bot_0 to Bot_2.
        using var raid = new Arena(config => (config.PlayerCount, config.MaxBots, config.SoloMode) = (2, 2, false));
        raid.Join("ann").TicksUntil<EventRequestGenerationCommandRequired>();
        raid.Step().Draw(Arena.Map(), new ReadyRaidCommand { RaidDuration = 600 });
        raid.Strike(raid.Character(fallen)).Join("bob").Step();
        // Distinct leaves one entry for each team in use. If bob had opened a team of his own, a 2
        // would follow.
        Assert.Equal([0, 1], raid.All<PlayerLink>().Select(raid.TeamOf).Distinct().Order());
    }

    /// <summary>Ann leaves before all players are there. Then dan joins, and ann comes back.</summary>
    [Theory]
    [InlineData(GameMode.Raid, 2, "1 0 0")]         // no seat stays empty, since the map has no room for more teams
    [InlineData(GameMode.Deathmatch, 1, "0 1 2")]   // she comes back to her score
    public void Who_leaves_gives_his_seat_away_unless_he_has_a_score_in_it(GameMode mode, int size, string teams)
    {
        // Four players are expected and only three come, so the raid is still waiting for players
        // throughout.
        using var raid = new Arena(config => (config.GameModeCode, config.TeamSize, config.PlayerCount) = (mode, size, 4));
        // Dan is put into slot 2 though slot 0 is free, and ann comes back in her old slot 0. In
        // the raid, dan gets her seat beside cleo in team 0, and she has to go to team 1. In the
        // deathmatch, dan opens team 2, and she finds team 0 as she left it.
        raid.Join("ann").Join("cleo").Step().Leave(0).Step().Join(2, "dan").Step().Join(0, "ann").Step();
        Assert.Equal(teams, string.Join(' ', new[] { "ann", "cleo", "dan" }.Select(name => raid.TeamOf(raid.Character(name)))));
    }

    /// <summary>A modified client may send a user id of any length. The members of another squad must get into one team all the same.</summary>
    [Fact]
    public void An_endless_id_keeps_no_squad_apart()
    {
        using var raid = new Arena(config => config.PlayerCount = 3);
        // Mal is there first and has one free seat beside him, but ann needs another for bob, so
        // those two belong in team 1.
        raid.Join("mal", player => player.UserId = new('x', 64)).Step().Join("ann", player => player.Teammates.Add("bob")).Step();
        raid.Join("bob", player => player.Teammates.Add("ann")).Step();
        Assert.Equal([0, 1, 1], raid.All<PlayerLink>().Select(raid.TeamOf));
        // It isn't enough that ann and bob share a team: the long id mustn't raise an error on the
        // way either.
        Assert.Empty(raid.Errors);
    }

    /// <summary>Ann leaves before all are there, and a bot takes her seat.</summary>
    [Fact]
    public void No_bot_leads_a_player()
    {
        using var raid = new Arena(config => (config.PlayerCount, config.SoloMode) = (4, false));
        // Ann comes first, so bob sits behind her. Once she has left, he has to be moved up to the
        // first seat, and the bot has to come after him.
        raid.Join("ann").Join("bob").Step().Leave(0).TicksUntil<EventRequestGenerationCommandRequired>();
        var team = raid.Step().Frame.Heap.List(raid.Global.Teams)[0];
        Assert.Equal(("bob", "Bot_0"), (team.Members[0].ToString(), team.Members[1].ToString()));
    }

    [Fact]
    public void A_deathmatch_brings_the_dead_back_into_their_team_and_ends_once()
    {
        using var raid = new Arena(config => (config.GameModeCode, config.PlayerCount, config.TeamSize) = (GameMode.Deathmatch, 2, 1));
        raid.Join("ann").Step().Join("bob").Play(slots: 2);
        // Fifteen kills end the deathmatch. Playing is checked before each of them, so the loop
        // also shows that the fourteenth doesn't end it.
        for (var kill = 1; kill <= 15; kill++)
        {
            Assert.True(raid.Global.Playing);
            var victim = raid.Character("bob");
            // The signal takes the victim first and then the killer. Raising it directly counts a
            // kill without any weapon or damage.
            raid.Frame.Signals.OnKilled(victim, raid.Character("ann"));
            Assert.NotEqual(victim, raid.Character("bob"));
            Assert.Equal(1, raid.Frame.Ref<PlayerLink>(raid.Character("bob")).TeamId);
        }

        raid.Step(3);
        Assert.False(raid.Global.Playing);

        // Kills after the end don't count. Otherwise, a player who comes back would see another winner than the others did.
        for (var kill = 1; kill <= 16; kill++) raid.Frame.Signals.OnKilled(raid.Character("ann"), raid.Character("bob"));
        // The scores are listed by team, ann's first. Bob's 16 later kills would have put him
        // ahead of her 15, so his 0 shows that none of them counted.
        Assert.Equal([15, 0], raid.Frame.Heap.List(raid.Global.ListDeathmatchScores).Span.ToArray().Select(static team => team.Score));
        Assert.Equal([15, 0], new[] { "ann", "bob" }.Select(name => raid.Frame.Ref<PlayerLink>(raid.Character(name)).Kills));
    }

    [Fact]
    public void A_broken_pot_is_no_kill_in_a_deathmatch()
    {
        using var raid = Arena.WithDesignersData(
            config => (config.GameModeCode, config.PlayerCount, config.TeamSize) = (GameMode.Deathmatch, 2, 1));
        raid.Join("ann").Join("bob").Play(slots: 2);
        // Ann strikes both the pot and bob. Only bob may count, so her score has to be 1 and not
        // 2.
        foreach (var victim in new[] { raid.Frame.Create(AssetGuid.Of("pot")), raid.Character("bob") }) raid.Strike(victim, raid.Character("ann"));
        Assert.Equal([1, 0], raid.Frame.Heap.List(raid.Global.ListDeathmatchScores).Span.ToArray().Select(static team => team.Score));
    }

    [Fact]
    public void The_dead_of_a_deathmatch_come_back_far_from_the_others_and_the_end_is_told()
    {
        using var raid = new Arena(config => (config.GameModeCode, config.PlayerCount, config.TeamSize) = (GameMode.Deathmatch, 2, 1));
        raid.Join("ann").Join("bob").Play(slots: 2);
        var ann = raid.Character("ann");

        // Ann is moved before the blow because bob's new place is chosen when he dies. It lies 35
        // m from her, at -20 against her 15.
        raid.Place(ann, 15, 0).Strike(raid.Character("bob"), ann);
        Assert.Equal(new FixedVector3(-20, 0, 0), raid.PositionOf(raid.Character("bob")));
        raid.Strike(raid.Character("bob")); // an accident counts for nobody
        // Thirteen kills here and the one above make 14, as the accident gave nobody a point. The
        // next is the fifteenth, and has to tell the end exactly once.
        for (var kill = 2; kill < 15; kill++) raid.Strike(raid.Character("bob"), ann);
        Assert.Empty(raid.Raised<EventOnDeathmatchFinished>());
        Assert.Single(raid.Strike(raid.Character("bob"), ann).Raised<EventOnDeathmatchFinished>());
        Assert.Equal(600, raid.Global.RaidTimer); // its clock never ran
    }

    [Fact]
    public void The_dead_of_a_deathmatch_come_back_armed_but_leave_their_backpack()
    {
        using var raid = Arena.WithDesignersData(
            config => (config.GameModeCode, config.PlayerCount, config.TeamSize) = (GameMode.Deathmatch, 2, 1));
        raid.Join("ann").Join("bob", player =>
        {
            player.Weapon = Arena.Item("rifle");
            player.HairStyleIndex = 4;
            player.StatsUpgrade.DashAvailable = true;
            player.Backpack.Add(Arena.Item("pistol"));
        }).Play(slots: 2);
        // The timer is running when bob dies. The 0 checked below then shows that he gets the
        // rifle in a fresh state, not as he left it.
        raid.Frame.Ref<WeaponSlot>(raid.Character("bob")).WeaponInventoryItem.Data.Weapon.ReloadTimer = 1;
        raid.Strike(raid.Character("bob"), raid.Character("ann"));

        // This is bob's new character. Rifle, hair and upgrade are those with which he joined,
        // while the pistol from his backpack is gone.
        var (frame, bob) = (raid.Frame, raid.Character("bob"));
        var character = frame.Ref<PlayerCharacter>(bob);
        var rifle = frame.Ref<WeaponSlot>(bob).WeaponInventoryItem;
        Assert.Equal((AssetGuid.Of("rifle"), (Fixed)0), (rifle.Config.Id, rifle.Data.Weapon.ReloadTimer));
        Assert.Equal((4, true), (character.HairStyleIndex, (bool)character.UpgradeStatsData.DashAvailable));
        Assert.Empty(raid.ItemsOf(bob));
    }

    /// <summary>
    /// Ann is in team 0 and bob in team 1. A link from the cause to bob decides first; a mine or
    /// turret without any goes to the player nearby. -1 means that no team scores, as with a barrel
    /// that has no killer.
    /// </summary>
    [Theory]
    [InlineData("bob", 1)]
    [InlineData("a barrel that bob shot", 1)]
    [InlineData("bob's mine", 1)]
    [InlineData("a mine that bob stepped on", 1)]
    [InlineData("a mine near bob", 1)]
    [InlineData("bob's turret", 1)]
    [InlineData("bob's drone", 1)]
    [InlineData("bob's dog", 1)]
    [InlineData("a turret of no known team", 0)]
    [InlineData("a barrel that nobody shot", -1)]
    public void A_kill_counts_for_whoever_is_behind_it(string killer, int team)
    {
        using var raid = Arena.WithDesignersData(
            config => (config.ScoreModeCode, config.PlayerCount, config.TeamSize) = (ScoreMode.Kill, 2, 1));
        raid.Join("ann").Join("bob").Play(slots: 2);
        var (frame, bob) = (raid.Frame, raid.Character("bob"));
        // The things that belong to bob stand near ann on purpose: by distance alone, they would
        // score for her. His mine even has ann as its triggerer, so the emitter has to come before
        // the triggerer.
        var cause = killer switch
        {
            "bob" => bob,
            "a barrel that bob shot" => NearAnn(new ExplosiveBarrel { Killer = bob }),
            "a barrel that nobody shot" => NearAnn(default(ExplosiveBarrel)),
            "bob's mine" => NearAnn(new Mine { Emitter = bob, Triggerer = raid.Character("ann") }),
            "a mine that bob stepped on" => NearAnn(new Mine { Triggerer = bob }),
            "bob's drone" => NearAnn(new Drone { TeamId = 1 }),
            "bob's dog" => NearAnn(new Dog { TeamId = 1 }),
            "a mine near bob" => frame.SpawnAt(AssetGuid.Of("mine"), new(5, 0, 0), 0),
            _ => NearAnn(new AutomaticTurret { TeamId = killer == "bob's turret" ? 1 : -1 }),
        };

        raid.Strike(frame.Create(AssetGuid.Of("enemy_zombie")), cause).Strike(raid.Character("ann"), cause); // players are worth nothing
        Assert.Equal(team < 0 ? [] : [(team, 1)], raid.Raised<EventOnTeamScoreUpdated>().Select(raised => (raised.TeamId, raised.Score)));

        // Makes an entity out of nothing but a place and the given component, so that nothing else
        // about it can hint at a team.
        EntityHandle NearAnn<T>(T component) where T : unmanaged, IComponent<T>
        {
            var thing = frame.Create();
            frame.Set(thing, new Transform3D { Position = new(-5, 0, 0) });
            frame.Set(thing, component);
            return thing;
        }
    }
}
