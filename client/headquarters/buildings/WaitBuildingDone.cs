namespace Draskel.Client;

/// <summary>A menu entry that is locked until its building opens. Then the entry is presented to the player once.</summary>
public sealed class WaitBuildingDone : Component
{
    private const float Shown = 2.5f, Grows = .5f, Large = 2, Stays = 2, Returns = 1;

    private bool _playAnimationOnEnable;

    public required string IdToBuild { get; init; }

    /// <summary>The whole entry. <c>ActivateObj</c>: its usable look. <c>LockObj</c>: its locked one.</summary>
    public required UiRect ParentObj { get; init; }
    public required Node ActivateObj { get; init; }
    public required Node LockObj { get; init; }
    public required Text TextLevel { get; init; }

    /// <summary>Whether the entry is already visible, though locked, while its building is the next one to open.</summary>
    public bool ShowIfNext { get; init; }

    private static BuildingsManager? Manager => BuildingsManager.Instance;

    public void EnableIcon(bool enable)
    {
        var isNext = Manager?.Buildings?.IsNextBuilding(IdToBuild) == true;
        ParentObj.Active = enable || isNext && ShowIfNext;
        ActivateObj.Active = enable;
        LockObj.Active = !enable;
        if (isNext) SayWhen();
    }

    /// <summary>Writes on the locked entry what its building needs (<c>Building.Need</c>). This is the step of the story, which players usually reach last. If
    /// the entry named each condition in turn, it would ask for something new each time that the player has met one, and he would stop believing it.</summary>
    private void SayWhen()
    {
        if (Manager?.Buildings?.Here.FirstOrDefault(building => building.Id == IdToBuild) is { } next) TextLevel.Value = next.Need;
    }

    public void CheckIfCanDisplay() => EnableIcon(Manager?.Buildings?.IsOpen(IdToBuild) == true);

    protected override void OnStarted()
    {
        CheckIfCanDisplay();
        if (ActivateObj.Active) return;
        BuildingsManager.OnStaticStateChange.Subscribe(this, OnBuildingChanged);
        BuildingsManager.OnBuildingUnlocked.Subscribe(this, OnBuildingDone);
    }

    protected override void OnEnabled()
    {
        SayWhen();
        if (_playAnimationOnEnable) Announce();
    }

    private void OnBuildingChanged(Building building, Building.BuildingState before, Building.BuildingState now)
    {
        if (building.Id != IdToBuild) return;
        if (now == Building.BuildingState.Open && before != Building.BuildingState.NextBuilding)
        {
            EnableIcon(true);
            StopListening();
        }
        else if (now == Building.BuildingState.NextBuilding) EnableIcon(false);
    }

    private void OnBuildingDone(Building building)
    {
        if (building.Id != IdToBuild) return;
        StopListening();
        if (Node.ActiveInTree) Announce();
        else _playAnimationOnEnable = true;
    }

    private void StopListening()
    {
        BuildingsManager.OnStaticStateChange.Unsubscribe(OnBuildingChanged);
        BuildingsManager.OnBuildingUnlocked.Unsubscribe(OnBuildingDone);
    }

    private void Announce()
    {
        _playAnimationOnEnable = false;
        Run(PlayAnimationDiscovery());
    }

    private IEnumerator<Wait> PlayAnimationDiscovery()
    {
        yield return Wait.Until(static () => UIManager.Instance is { AnimationIconOngoing: false, IsClear: true }
            && DialogueManager.Instance is not { Current: not null } && GameManager.IsAtHome);
        var screens = UIManager.Instance!;
        var popup = HUDManager.Instance!.UnlockFeatureUI;
        screens.AnimationIconOngoing = true;
        screens.BlockRaycast(true);

        // The entry grows below the announcement, and then goes to its usual place. That place is kept as a distance from the window's edge, since the window
        // may change its size in the meantime.
        var place = ParentObj.Anchored;
        var home = ParentObj.Parent!;

        // The announcement names the entry, not the building, because it stands right over the entry.
        popup.ShowUnlockFeature(ParentObj.Name, Shown);
        EnableIcon(true);
        ParentObj.SetParent(popup.Node, keepWorld: false);
        ParentObj.LocalPosition = new(0, -260, 0);
        Tweens.Sequence()
            .Append(ParentObj.Scale(Large, Grows).Ease(Ease.OutBack))
            .Interval(Stays)
            .Callback(() => ParentObj.SetParent(home))
            .Append(ParentObj.Anchored(place, Returns))
            .Insert(Grows + Stays, ParentObj.Scale(1, Returns))
            .OnKill(() =>
            {
                // Puts the entry back to its place. This also runs if a raid begins while the entry is still on its way.
                if (ParentObj.Parent != home) ParentObj.SetParent(home, keepWorld: false);
                ParentObj.Anchored = place;
                ParentObj.LocalScale = Vector3.One;
                screens.AnimationIconOngoing = false;
                screens.BlockRaycast(false);
            });
    }
}
