namespace Draskel.Client;

/// <summary>The missions that the player follows, one below the other: at home, and in his first raids.</summary>
public sealed class MissionTrackerUI : Component
{
    /// <summary>At most this many missions are shown at once. More would reach the buttons below them at home.</summary>
    private const int MaxShown = 2;

    private readonly List<MissionDisplayer> _displayersMission = [];
    private readonly bool _isAtHome;
    private int _shown;

    /// <summary>Inactive while there is no mission to show.</summary>
    public UiRect ParentDisplayer { get; } = new UiRect("Rows", At.Full()).Inactive();

    /// <summary>How high all shown rows are together.</summary>
    public float Height => ParentDisplayer.ActiveInTree ? (_shown - 1) * MissionDisplayer.Step + MissionDisplayer.Height : 0;

    private MissionTrackerUI(bool isAtHome) => _isAtHome = isAtHome;

    /// <summary><c>at</c>: the place of the first row.</summary>
    public static UiRect Build(At at, bool isAtHome)
    {
        var tracker = new MissionTrackerUI(isAtHome);
        return new("Missions", at) { tracker, tracker.ParentDisplayer };
    }

    protected override void OnCreated()
    {
        this.LogLife("Mission Tracker Manager");
        MissionManager.OnAddCurrentMission.Subscribe(this, OnMissionAdded);
        MissionManager.OnAddCurrentStoryMission.Subscribe(this, OnMissionAdded);
        MissionManager.OnRemoveCurrentMission.Subscribe(this, OnMissionRemoved);
        MissionManager.OnRemoveCurrentStoryMission.Subscribe(this, OnMissionRemoved);
        GameManager.Instance!.OnStoryIndexSet.Subscribe(this, _ => Arrange());
        MultiplayerManager.OnLobbyStarted.Subscribe(this, ComeHome);
        if (!_isAtHome) SimulationEvents.SubscribeTrue<EventPlayerReadyToStartRaid>(this, _ => HideMissionInRaid());
    }

    private void OnMissionAdded(Mission mission)
    {
        if (!mission.TrackUI && !IsOfTheBoard(mission)) return;
        var row = new MissionDisplayer();
        _displayersMission.Add(row);
        ParentDisplayer.Active = true;
        ParentDisplayer.Add(row.Dress(At.Size(MissionDisplayer.Width, MissionDisplayer.Height)));
        row.Set(mission);
        Arrange();
    }

    private void OnMissionRemoved(Mission mission)
    {
        if (_displayersMission.Find(row => row.MissionLink == mission) is not { } gone) return;
        _displayersMission.Remove(gone);
        gone.Node.Destroy();
        Arrange();
    }

    /// <summary>Arranges the rows again. The end of a raid has reset the whole HUD, so all rows lie in the same place, with their titles over their
    /// icons.</summary>
    private void ComeHome()
    {
        Node.Active = true;
        foreach (var row in _displayersMission) row.PlaceTitle();
        Arrange();
    }

    /// <summary>Hides the missions during raids once the player has a raid behind him, won or lost: he knows what to do.</summary>
    private void HideMissionInRaid()
    {
        if (GameManager.Instance is not { CurrentState: GameManager.State.Game, PlayData.GameMode: not GameMode.FTUE }) return;
        if (PlayerStatisticsManager.Instance!.LocalPlayersGameStatistics.RaidPlayed > 0) Node.Active = false;
    }

    /// <summary>Whether this mission is only shown at home, once all lessons are over.</summary>
    private bool IsOfTheBoard(Mission mission) => _isAtHome && mission.Type == Mission.TypeMission.Normal;

    private void Arrange()
    {
        _shown = 0;
        var isStoryOver = GameManager.Instance!.Story.HasReached(Chapter.Over);
        foreach (var row in _displayersMission)
        {
            var isShown = _shown < MaxShown && (isStoryOver || !IsOfTheBoard(row.MissionLink!));
            row.Node.Active = isShown;
            if (!isShown) continue;
            var rect = (UiRect)row.Node;
            rect.Anchored = rect.Anchored with { Y = -MissionDisplayer.Step * _shown++ };
        }
        ParentDisplayer.Active = _shown > 0;
    }
}
