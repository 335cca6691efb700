using System.Text.Json.Nodes;
using Draskel.Accounts;
using Draskel.Generation;
using Draskel.Lockstep;

namespace Draskel.Trials.Month;

/// <summary>All that a player owns and has achieved, with the rules of the game and a clock of its own.</summary>
public sealed class SimulatedAccount : TimeProvider
{
    private DateTimeOffset _now = new(2031, 5, 4, 18, 0, 0, TimeSpan.Zero);

    public SimulatedAccount(AssetDatabase assets, int seed)
    {
        Rules = new(assets, new ClientRandom(seed), Complaints.Add);
        Progress = new(new Wallet(assets), new Levels(Rules.Only<LevelData>(), Rules.Random), new Story());
        Timers = new(this);
        Belongings = new(Rules, Progress.Wallet.Gold.Add);
        Rewards = new(Rules, Progress.Wallet, Progress.Levels, Belongings.Stash);
        Buildings = new(Rules, Progress);
        Skills = new(Rules, Progress, Timers);
        Shop = new(Rules, Wallet, Belongings, Timers);
        Passes = new(Rules, Rewards, Timers);
        Products = new(Rules, Wallet, Timers, static seen =>
        {
            seen();
            return true;
        });
        Missions = new(Rules, Progress, Timers, Rewards, Passes, Buildings);
        Missions.OnCall += Pay;
        Missions.FromSave(null);
        Begin();
    }

    public List<string> Complaints { get; } = [];
    public RuleContext Rules { get; }
    public Progress Progress { get; }
    public Timers Timers { get; }
    public Belongings Belongings { get; }
    public Rewards Rewards { get; }
    public Buildings Buildings { get; }
    public SkillTrees Skills { get; }
    public Shop Shop { get; }
    public BattlePasses Passes { get; }
    public Products Products { get; }
    public Missions Missions { get; }

    public Wallet Wallet => Progress.Wallet;
    public Stash Stash => Belongings.Stash;

    /// <summary>UTC, so that the results are the same on machines in all time zones.</summary>
    public override TimeZoneInfo LocalTimeZone => TimeZoneInfo.Utc;

    public override DateTimeOffset GetUtcNow() => _now;

    public void Wait(TimeSpan time)
    {
        _now += time;
        Timers.Check();
        Passes.Check();
        Passes.TryBeginNext();
    }

    /// <summary>Saves most parts of the account and reads them again, as a restart of the game does. The other parts, such as the player's level, just stay as
    /// they are.</summary>
    public void Restart()
    {
        (Func<JsonNode?> Write, Action<JsonNode?> Read)[] parts =
        [
            .. Wallet.Resources.Select(Part),
            (Timers.ToSave, saved => Timers.FromSave(saved)), (Stash.ToSave, saved => Stash.FromSave(saved!)),
            (Buildings.ToSave, Buildings.FromSave), (Belongings.LostLoadouts.ToSave, Belongings.LostLoadouts.FromSave),
            (Shop.ToSave, Shop.FromSave), (Passes.ToSave, Passes.FromSave), (Missions.ToSave, Missions.FromSave),
            .. Skills.Templates.Select((tree, i) => Part(tree, i)),
        ];
        string?[] texts = [.. parts.Select(part => part.Write()?.ToJsonString())];
        foreach (var (part, text) in parts.Zip(texts)) part.Read(text == null ? null : JsonNode.Parse(text));
        Begin();

        (Func<JsonNode?>, Action<JsonNode?>) Part(object kept, int place) => kept is Resource resource
            ? (resource.ToSave, saved => resource.FromSave(saved!.AsObject()))
            : (() => Skills.All[place].ToSave(), saved => Skills.Load((UpgradeTree)kept, saved));
    }

    private void Begin()
    {
        Skills.SetTimerUpgrades();
        Shop.Start(Buildings);
        Passes.Start(Buildings);
        Missions.StartTimers();
    }

    /// <summary>Pays the gold for a finished mission. Missions name their rewards as story calls: <c>GiveResourceGold</c> pays gold, and the others are ignored
    /// here.</summary>
    private void Pay(string[] calls)
    {
        foreach (var call in calls.Select(call => StoryCall.Read(call, Rules.Assets)))
            if (call.Operation.Name == nameof(ITutorialCalls.GiveResourceGold)) Wallet.Gold.Add((int)call.Arguments[0]);
    }
}
