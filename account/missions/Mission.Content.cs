using System.Text.RegularExpressions;

namespace Draskel.Accounts;

// The part of a mission that designers write.
public abstract partial class Mission
{
    public string Description { get; init; } = "";
    public int TargetProgress { get; init; } = 1;

    /// <summary>In the story, the start of the next mission completes this one.</summary>
    public bool CanAutoComplete { get; init; } = true;

    /// <summary>The mission ends with the raid, and doesn't survive a restart of the game.</summary>
    public bool IsOnlyRaid { get; init; }

    /// <summary>The mission makes no progress at home.</summary>
    public bool ProgressOnlyRaid { get; init; }

    /// <summary>The mission stays in its list after its end, and starts again when the list restarts.</summary>
    public bool DeleteManually { get; init; }

    /// <summary>The tracker lists the mission. Most other missions appear in a popup when they are half done, and again when they are done.</summary>
    public bool TrackUI { get; init; } = true;
    public Reward[] Rewards { get; init; } = [];

    /// <summary>The mission that starts after a success.</summary>
    public AssetRefMissionScriptable NextMission { get; init; }
    public DialogueInteraction[] DialogueEntry { get; init; } = [];

    /// <summary>Calls to the game when the mission starts, is completed and is collected, such as "Tutorial.SetIndexStory FirstRaid".</summary>
    public string[] OnEventMissionStarted { get; init; } = [];
    public string[] OnEventMissionCompleted { get; init; } = [];
    public string[] OnEventMissionCollected { get; init; } = [];

    internal IEnumerable<string> Calls => OnEventMissionStarted.Concat(OnEventMissionCompleted).Concat(OnEventMissionCollected);

    /// <summary>How much gold the mission pays as soon as it is completed, without being collected.</summary>
    public int GoldAtOnce => OnEventMissionCompleted.Select(call => StoryCall.Read(call, Player.Rules.Assets))
        .Where(static call => call.Operation.Name == nameof(ITutorialCalls.GiveResourceGold)).Sum(static call => (int)call.Arguments[0]);

    /// <summary>Whether players can read what to do, in the designers' description or the usual one of its kind.</summary>
    internal bool IsDescribed
    {
        get
        {
            if (Description != "") return true;
            try
            {
                return UsualDescription != "" && !UsualDescription.Equals("No Description", StringComparison.OrdinalIgnoreCase);
            }
            catch (InvalidOperationException)
            {
                // The mission has a usual description. It can't be read here, since it names something that only a player's own copy of the mission knows.
                return true;
            }
        }
    }

    public virtual void Check(CheckReport report)
    {
        if (Description == "" && TrackUI) report.Problem(nameof(Description), "is missing. Say what to do, such as \"Open 10 crates\": the tracker shows it.");
        CheckNumber(report);
        foreach (var map in StoryScript.MapsOf((MissionScriptable)report.Asset, report.Assets))
        {
            if (MostOn(map, report.Assets) is { } most && most < TargetProgress)
                report.Problem(nameof(TargetProgress),
                    $"is {TargetProgress}, and {map.Name} has only {most}: nobody would get any further. Write {most}, or add some to that map.");
        }

        if (TargetProgress < 1) report.Problem(nameof(TargetProgress), "has to be 1 or more.");
        StoryCall.Check(report, nameof(OnEventMissionStarted), OnEventMissionStarted);
        StoryCall.Check(report, nameof(OnEventMissionCompleted), OnEventMissionCompleted);
        StoryCall.Check(report, nameof(OnEventMissionCollected), OnEventMissionCollected);
    }

    /// <summary>The most progress that a player can make on this map, such as the number of its practice targets. Null: there is no limit.</summary>
    protected virtual int? MostOn(MapDefinition map, AssetDatabase assets) => null;

    /// <summary>Reports a mission whose description names another number than its goal, such as "Defeat 25 enemies" if it takes 52.</summary>
    private void CheckNumber(CheckReport report)
    {
        var numbers = WrittenNumbers().Matches(Description).Select(static number => number.Value.Replace(",", "")).ToArray();
        if (TargetProgress > 1 && numbers.Length > 0 && !numbers.Contains($"{TargetProgress}"))
            report.Problem(nameof(TargetProgress), $"is {TargetProgress}, and players read \"{Description}\". Write the same number in both.");
    }

    [GeneratedRegex("[0-9][0-9,]*")]
    private static partial Regex WrittenNumbers();
}

/// <summary>What is said when a mission starts, is completed or is collected.</summary>
public sealed class DialogueInteraction
{
    public enum TypeEntry { Start = 0, Complete = 1, Collect = 2 }

    public TypeEntry Type { get; init; }
    public Dialogue Dialogue { get; init; }
}
