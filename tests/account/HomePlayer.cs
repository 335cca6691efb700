/*
 * Joins the parts of an account over one wallet, one set of rules and one clock, so that tests can
 * play through days at home without waiting. The object is itself the clock that Timers reads, and
 * time stands still until Wait or Restart moves Now. Restart builds Skills, Shop, Passes and
 * Missions anew from their saves, while Progress, Buildings and Belongings stay the same objects.
 * Take the replaced parts from their properties again afterwards, since older references still
 * point to the previous ones.
 */
using System.Text.Json.Nodes;

namespace Draskel.Accounts.Tests;

/// <summary>A player between raids, with a clock that a test sets.</summary>
internal sealed class HomePlayer : TimeProvider
{
    private readonly Rewards _rewards;

    /// <summary>
    /// Timers can take this object as its clock here because Now's initialiser runs before the
    /// constructor's body. The order matters further down: _rewards needs the stash, NewPasses
    /// needs _rewards, and NewMissions needs both _rewards and Passes.
    /// </summary>
    public HomePlayer(int gold = 0, int level = 1, int chapter = 0)
    {
        Rules = GameData.Rules(Complaints);
        Progress = new(new Wallet(Rules.Assets), new Levels(Rules.Only<LevelData>(), new(1)), new Story());
        Timers = new(this);
        Gold.Set(gold);
        Reach(level);
        Progress.Story.Set(chapter);
        Skills = new(Rules, Progress, Timers);
        Buildings = new(Rules, Progress);
        Belongings = new(Rules, Gold.Add);
        Shop = new(Rules, Progress.Wallet, Belongings, Timers);
        _rewards = new(Rules, Progress.Wallet, Progress.Levels, Belongings.Stash);
        Passes = NewPasses();
        Missions = NewMissions();
        Shop.Start(Buildings);
        Passes.Start(Buildings);
    }

    public List<string> Complaints { get; } = [];
    public RuleContext Rules { get; }
    public Progress Progress { get; }
    public Timers Timers { get; }
    public SkillTrees Skills { get; private set; }
    public Buildings Buildings { get; }
    public Belongings Belongings { get; }
    public Shop Shop { get; private set; }
    public BattlePasses Passes { get; private set; }
    public Missions Missions { get; private set; }
    public Resource Gold => Progress.Wallet.Gold;
    public SkillTreeLinear Track => Skills.GetCurrentSkillTreeLinear(UpgradeTree.TypeSkillTree.Player)!;

    private DateTimeOffset Now { get; set; } = new(2031, 5, 4, 12, 0, 0, TimeSpan.Zero);

    /// <summary>
    /// One timestamp unit is one tick, as in GetTimestamp, so elapsed time agrees with the date:
    /// Wait(1.5) moves both by 15,000,000 ticks.
    /// </summary>
    public override long TimestampFrequency => TimeSpan.TicksPerSecond;

    /// <summary>Tests use the same time zone on every machine.</summary>
    public override TimeZoneInfo LocalTimeZone => TimeZoneInfo.Utc;
    public override DateTimeOffset GetUtcNow() => Now;
    public override long GetTimestamp() => Now.UtcTicks;

    /// <summary>
    /// The level is the number players see, one above the zero-based CurrentLevel, so level - 2 is
    /// the zero-based level just below the wanted one. Adding the difference to CurrentXP gives the
    /// same total whatever the player had before.
    /// </summary>
    public void Reach(int level) => Progress.Levels.AddXPDirect(Progress.Levels.LevelData.GetMaxXP(level - 2) - Progress.Levels.CurrentXP);

    /// <summary>Opens a building as the headquarters do. They repeat it whenever the player comes home.</summary>
    public void Open(string building) => Buildings.SetStateBuilding(building, Building.BuildingState.Open);

    public void Wait(double seconds)
    {
        // The clock must move first, because Check compares the timers with it. The time passes in
        // one leap, with no checks in between.
        Now += TimeSpan.FromSeconds(seconds);
        Timers.Check();
    }

    /// <summary>Starts a mission as the current one of the story.</summary>
    public Mission Begin(Mission mission, string name = "mission")
    {
        var template = new MissionScriptable { Name = name, Mission = mission };
        template.Loaded(Rules.Assets);
        Mission? begun = null;
        // The event is the way to get hold of the started mission, so it must be raised before
        // StartTemplateMission returns; otherwise the result is null in spite of its type.
        Missions.OnAddCurrentStoryMission += Note;
        Missions.StartTemplateMission(template);
        Missions.OnAddCurrentStoryMission -= Note;
        return begun!;

        void Note(Mission added) => begun = added;
    }

    /// <summary>Closes the game and opens it again, with whatever a save holds.</summary>
    public void Restart(double secondsAway = 0)
    {
        var shop = Shop.ToSave().ToJsonString();
        var pass = Passes.ToSave().ToJsonString();
        var missions = Missions.ToSave().ToJsonString();
        var story = Missions.SaveStory()?.ToJsonString();
        var timers = Timers.ToSave().ToJsonString();
        var trees = Skills.All.Select(tree => tree.ToSave().ToJsonString()).ToArray();
        // The saves are taken before the clock moves, so the time away falls between closing and
        // opening. Unlike Wait, this method does not call Timers.Check itself.
        Now += TimeSpan.FromSeconds(secondsAway);
        Timers.FromSave(JsonNode.Parse(timers));
        Skills = new(Rules, Progress, Timers);
        // Saves and templates are paired by position, so Skills.All and Skills.Templates must keep
        // the same order. Zip would silently drop what is left over in the longer one.
        foreach (var (template, saved) in Skills.Templates.Zip(trees)) Skills.Load(template, JsonNode.Parse(saved));
        Skills.SetTimerUpgrades();
        Shop = new(Rules, Progress.Wallet, Belongings, Timers);
        Shop.FromSave(JsonNode.Parse(shop));
        Shop.Start(Buildings);
        Passes = NewPasses();
        Passes.FromSave(JsonNode.Parse(pass));
        Missions = NewMissions();
        Missions.FromSave(JsonNode.Parse(missions));
        Missions.RestoreStory(story == null ? null : JsonNode.Parse(story));
        Missions.StartTimers();
        Passes.Start(Buildings);
    }

    /// <summary>Buys the upgrade's next step, with enough gold for it. Then waits until the step is built, and looks at it: only then does it count.</summary>
    public void Learn(TimedUpgrade upgrade)
    {
        // This replaces the player's gold, so a test that checks the balance must set it again
        // afterwards. The long wait below moves the other timers too.
        Gold.Set(9_999_999);
        Assert.True(upgrade.CanUpgrade(out var reason), $"{upgrade.UpgradeLink.Name}: {reason}");
        upgrade.StartNextStepUpgrade();
        Wait(1_000_000);
        Look(upgrade);
    }

    public void Look(TimedUpgrade upgrade)
    {
        // First throws if no current tree holds the upgrade, so fetch it again from Skills after a
        // Restart.
        var tree = Skills.All.First(tree => tree.All.Contains(upgrade));
        tree.Open();
        tree.Close();
    }

    private BattlePasses NewPasses() => new(Rules, _rewards, Timers);
    private Missions NewMissions() => new(Rules, Progress, Timers, _rewards, Passes, Buildings);
}
