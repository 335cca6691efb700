namespace Draskel.Accounts;

/// <summary>A mission as designers write it.</summary>
[AssetFolder("missions"), ByName]
public sealed class MissionScriptable : Asset
{
    public required Mission Mission { get; init; }

    public override void Loaded(AssetDatabase assets) => Mission.IdMission = Name;
}

[AssetReference(typeof(MissionScriptable))]
public record struct AssetRefMissionScriptable
{
    public AssetGuid Id;
}

/// <summary>A list of missions that run side by side.</summary>
[AssetFolder("mission-lists")]
public sealed class MissionData : Asset, IChecked
{
    public required Mission.TypeMission TypeMissions { get; init; }

    /// <summary>The missions restart after <c>TimerRefresh</c> seconds or, with <c>DailyRefresh</c>, at midnight.</summary>
    public bool RefreshTimer { get; init; }
    public bool DailyRefresh { get; init; }
    [Allowed(0, 100000000)] public int TimerRefresh { get; init; }

    /// <summary>True: if the list is empty when the game starts or the tutorial ends, its missions start. One that is added to the list later starts with the
    /// game, too.</summary>
    public bool AllTimeVisible { get; init; }
    public required AssetRefMissionScriptable[] Missions { get; init; }

    /// <summary>Gives all missions of the list their type, and also those that follow them. The loop ends at a mission that has it already, since the last one
    /// may name itself as the next.</summary>
    public override void Loaded(AssetDatabase assets)
    {
        foreach (var first in Missions)
        {
            for (var mission = Find(first); mission != null && mission.Type != TypeMissions; mission = Find(mission.NextMission))
                mission.Type = TypeMissions;
        }

        Mission? Find(AssetRefMissionScriptable mission) => assets.Find<MissionScriptable>(mission.Id)?.Mission;
    }

    public void Check(CheckReport report)
    {
        if (TypeMissions == Mission.TypeMission.Story) report.Problem(nameof(TypeMissions), "can't be Story: a story has no list.");
        if (RefreshTimer && !DailyRefresh && TimerRefresh <= 0) report.Problem(nameof(TimerRefresh), "is missing: the list would begin anew in every frame.");
        var others = report.Assets.All.OfType<MissionData>().Where(other => other != this).ToArray();
        if (others.Any(other => other.TypeMissions == TypeMissions)) report.Problem(nameof(TypeMissions), "has another list already.");
        var earlier = report.Assets.All.OfType<MissionData>().TakeWhile(other => other != this).ToArray();
        for (var i = 0; i < Missions.Length; i++)
        {
            if (earlier.Any(other => other.Missions.Contains(Missions[i])) || Missions.IndexOf(Missions[i]) < i)
            {
                report.Problem($"{nameof(Missions)}[{i}]", "stands in a list already. Take it out of one.");
                continue;
            }

            if (report.Assets.Find<MissionScriptable>(Missions[i].Id)?.Mission is not { } mission) continue;
            if (TypeMissions != Mission.TypeMission.Normal && !mission.DeleteManually)
                report.Problem($"{nameof(Missions)}[{i}]", "needs DeleteManually: missions of the battle pass stay in their list until it begins anew.");
            if (!mission.IsDescribed || TypeMissions == Mission.TypeMission.Normal && mission.Description == "")
                report.Problem($"{nameof(Missions)}[{i}]", "has no description, and players would see an empty row. Write one.");
            if (TypeMissions == Mission.TypeMission.Normal && mission.Rewards.Length > 0)
                report.Problem($"{nameof(Missions)}[{i}]", "would lose its rewards with the next start. Pay by OnEventMissionCompleted.");
            else if (TypeMissions == Mission.TypeMission.Normal && mission.OnEventMissionCompleted.Length == 0)
                report.Problem($"{nameof(Missions)}[{i}]", "pays nothing. Write \"OnEventMissionCompleted\": [\"Tutorial.GiveResourceGold 40\"] in it, for instance.");
            else if (TypeMissions != Mission.TypeMission.Normal && mission.Rewards.Length == 0)
                report.Problem($"{nameof(Missions)}[{i}]", "pays nothing. Write its rewards, as others of the battle pass have them.");
        }
    }
}
