using System.Text.Json.Nodes;

namespace Draskel.Accounts;

// Saving and loading missions, and lists that restart by the clock.
public sealed partial class Missions
{
    private const string TypeMission = "TypeMission", CurrentMission = "CurrentMission", Known = "Known";

    /// <summary>Saved lists that this version can't read, such as those of types that it doesn't know.</summary>
    private readonly UnreadableRecords _unread = new();

    public int UnreadCount => _unread.Count + ListCurrentMission.Sum(static list => list.Unread.Count);

    public JsonArray ToSave() => _unread.WriteAll(ListCurrentMission.Select(list => new JsonObject
    {
        [TypeMission] = $"{list.TypeMission}",
        [CurrentMission] = list.Unread.WriteAll(list.CurrentMission.Select(static mission => mission.ToSave())),
        [Known] = new JsonArray([.. Offered(list).Select(static mission => (JsonNode)mission.Name)]),
    }));

    /// <summary>Loads the saved missions. Those that designers have added to a list since then start now, and so do all missions of a list that is
    /// empty.</summary>
    public void FromSave(JsonNode? saved)
    {
        Forget();
        var added = new List<MissionScriptable>();
        foreach (var (list, records, known) in _unread.ReadAll(saved, FindList))
        {
            foreach (var mission in list.Unread.ReadAll(records, Read))
            {
                // Designers may have moved the mission to another list, or taken it out of this one.
                if (mission?.Type != list.TypeMission) continue;
                var isRestored = mission.DeleteManually || mission is { State: Mission.MissionState.Started, IsOnlyRaid: false };
                if (!isRestored) continue;
                AddCurrentMission(mission);
                mission.Resume();
            }

            // Without `known`, the save comes from an older game. The player may have completed what is missing in such a list.
            if (known != null && list.CurrentMission.Count > 0) added.AddRange(Offered(list).Where(mission => !known.Contains(mission.Name)));
        }

        added.ForEach(StartTemplateMission);
        FillLists();
    }

    public JsonObject? SaveStory() => CurrentStoryMission?.ToSave();

    public void RestoreStory(JsonNode? saved)
    {
        CurrentStoryMission?.CancelMission();
        if (saved == null || Read(saved) is not { State: Mission.MissionState.Started, IsOnlyRaid: false } mission) return;
        AddCurrentMission(mission);
        mission.Resume();
    }

    /// <summary>Call it once timers and missions are loaded. Lists whose time ran out while the game was closed restart now.</summary>
    public void StartTimers()
    {
        foreach (var list in ListCurrentMission.Where(static list => list.CurrentMission.Count > 0))
        {
            if (DataOf(list) is not { RefreshTimer: true } data) continue;
            var name = $"Mission_{list.TypeMission}";
            var timer = Timers.Find(name);
            if (timer == null) Arm();
            else if (timer.Expired) Refresh();
            timer = Timers.Find(name)!;
            timer.OnTimerEnd += Refresh;

            void Refresh()
            {
                Renew(list.TypeMission);
                Arm();
            }

            void Arm() => Timers.Create(TimeUntilRefresh(data), name).StartTimer();
        }
    }

    private void FillLists()
    {
        foreach (var list in ListCurrentMission.Where(static list => list.CurrentMission.Count == 0))
            foreach (var mission in Offered(list)) StartTemplateMission(mission);
    }

    /// <summary>The missions that start by themselves in this list.</summary>
    private IEnumerable<MissionScriptable> Offered(CurrentMissions list) =>
        DataOf(list) is { AllTimeVisible: true } data ? data.Missions.Select(mission => Find(mission)!) : [];

    /// <summary>The time until the list restarts, rounded up to whole seconds. Otherwise, a timer that ends just before midnight would run again for less than
    /// a second.</summary>
    private TimeSpan TimeUntilRefresh(MissionData data) =>
        TimeSpan.FromSeconds(data.DailyRefresh ? Math.Ceiling(Timers.UntilMidnight.TotalSeconds) : data.TimerRefresh);

    /// <summary><c>Known</c>: the names of all missions that the list offered when it was saved.</summary>
    private (CurrentMissions List, JsonNode? Records, string[]? Known) FindList(JsonNode saved)
    {
        var type = Enum.Parse<Mission.TypeMission>((string)saved[TypeMission]!);
        var known = saved[Known]?.AsArray().Select(static name => (string)name!).ToArray();
        return (ListCurrentMission.First(list => list.TypeMission == type), saved[CurrentMission], known);
    }

    /// <summary>Null for a mission that designers have taken out.</summary>
    private Mission? Read(JsonNode saved)
    {
        var name = (string)saved["ID"]!;
        if (Rules.Assets.Find<MissionScriptable>(name) is not { } template)
        {
            Rules.Complain($"Mission not found in data ({name})");
            return null;
        }

        var mission = template.Mission.For(this);
        mission.FromSave(saved);
        return mission;
    }

    private void Forget()
    {
        _unread.Clear();
        foreach (var list in ListCurrentMission)
        {
            foreach (var mission in list.CurrentMission.ToArray())
            {
                mission.CancelMission();
                RemoveCurrentMission(mission);
            }

            list.Unread.Clear();
        }
    }
}
