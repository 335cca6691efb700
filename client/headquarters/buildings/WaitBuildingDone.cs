namespace Draskel.Client;

/// <summary>A menu entry that is locked until its building opens. Then the entry is presented to the player once.</summary>
public sealed class WaitBuildingDone : Component
{
    const float Shown = 2.5f, Grows = .5f, Large = 2, Stays = 2, Returns = 1;

    bool _playAnimationOnEnable;

    public required string idToBuild { get; init; }

    /// <summary>The whole entry. <c>_activateObj</c>: its usable look. <c>_lockObj</c>: its locked one.</summary>
    public required UiRect _parentObj { get; init; }
    public required Node _activateObj { get; init; }
    public required Node _lockObj { get; init; }
    public required Text _textLevel { get; init; }

    /// <summary>Whether the entry is already visible, though locked, while its building is the next one to open.</summary>
    public bool _showIfNext { get; init; }

    static BuildingsManager? Manager => BuildingsManager.Instance;

    public void EnableIcone(bool enable)
    {
        var isNext = Manager?.Buildings?.IsNextBuilding(idToBuild) == true;
        _parentObj.Active = enable || isNext && _showIfNext;
        _activateObj.Active = enable;
        _lockObj.Active = !enable;
        if (isNext) SayWhen();
    }

    /// <summary>Writes on the locked entry what its building needs (<c>Building.Need</c>). This is the step of the story, which players usually reach last. If
    /// the entry named each condition in turn, it would ask for something new each time that the player has met one, and he would stop believing it.</summary>
    void SayWhen()
    {
        if (Manager?.Buildings?.Here.FirstOrDefault(building => building.Id == idToBuild) is { } next) _textLevel.Value = next.Need;
    }

    public void CheckIfCanDisplay() => EnableIcone(Manager?.Buildings?.IsOpen(idToBuild) == true);

    protected override void OnStarted()
    {
        CheckIfCanDisplay();
        if (_activateObj.Active) return;
        BuildingsManager.OnStaticStateChange.Subscribe(this, OnBuildingChanged);
        BuildingsManager.OnBuildingUnlocked.Subscribe(this, OnBuildingDone);
    }

    protected override void OnEnabled()
    {
        SayWhen();
        if (_playAnimationOnEnable) Announce();
    }

    void OnBuildingChanged(Building building, Building.State before, Building.State now)
    {
        if (building.Id != idToBuild) return;
        if (now == Building.State.Open && before != Building.State.NextBuilding)
        {
            EnableIcone(true);
            StopListening();
        }
        else if (now == Building.State.NextBuilding) EnableIcone(false);
    }

    void OnBuildingDone(Building building)
    {
        if (building.Id != idToBuild) return;
        StopListening();
        if (Node.ActiveInTree) Announce();
        else _playAnimationOnEnable = true;
    }

    void StopListening()
    {
        BuildingsManager.OnStaticStateChange.Unsubscribe(OnBuildingChanged);
        BuildingsManager.OnBuildingUnlocked.Unsubscribe(OnBuildingDone);
    }

    void Announce()
    {
        _playAnimationOnEnable = false;
        Run(PlayAnimationDiscovery());
    }

    IEnumerator<Wait> PlayAnimationDiscovery()
    {
        yield return Wait.Until(static () => UIManager.Instance is { AnimationIcone_ONGOING: false, IsClear: true }
            && DialogueManager.Instance is not { Current: not null } && GameManager.IsAtHome);
        var screens = UIManager.Instance!;
        var popup = HUDManager.Instance!.UnlockFeatureUI;
        screens.AnimationIcone_ONGOING = true;
        screens.BlockRaycast(true);

        // The entry grows below the announcement, and then goes to its usual place. That place is kept as a distance from the window's edge, since the window
        // may change its size in the meantime.
        var place = _parentObj.Anchored;
        var home = _parentObj.Parent!;

        // The announcement names the entry, not the building, because it stands right over the entry.
        popup.ShowUnlockFeature(_parentObj.Name, Shown);
        EnableIcone(true);
        _parentObj.SetParent(popup.Node, keepWorld: false);
        _parentObj.LocalPosition = new(0, -260, 0);
        Tweens.Sequence()
            .Append(_parentObj.Scale(Large, Grows).Ease(Ease.OutBack))
            .Interval(Stays)
            .Callback(() => _parentObj.SetParent(home))
            .Append(_parentObj.Anchored(place, Returns))
            .Insert(Grows + Stays, _parentObj.Scale(1, Returns))
            .OnKill(() =>
            {
                // Puts the entry back to its place. This also runs if a raid begins while the entry is still on its way.
                if (_parentObj.Parent != home) _parentObj.SetParent(home, keepWorld: false);
                _parentObj.Anchored = place;
                _parentObj.LocalScale = Vector3.One;
                screens.AnimationIcone_ONGOING = false;
                screens.BlockRaycast(false);
            });
    }
}
