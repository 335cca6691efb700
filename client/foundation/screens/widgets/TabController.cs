/*
 * Switches between tabs, each of which is paired with its button. Once started, it listens to the
 * buttons, and both a click and SelectTab end in OnTabButtonClick, which activates the chosen tab,
 * restyles the buttons and stores the index. OnTabChange is raised last, so its listeners already
 * see the new tab as the current one. While input is blocked, calls from code are ignored as well
 * as clicks.
 */
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>Shows one tab at a time.</summary>
public sealed class TabController : Component
{
    public sealed record TabButtonPair(TabControllerButton Button, Tab Tab);

    private int _currentTab = -1;
    private bool _blockTabInput;

    public Notice<Tab> OnTabChange { get; } = new();
    public TabButtonPair[] TabButtonPairs { get; init; } = [];

    /// <summary>Null until a tab has been chosen.</summary>
    public Tab? CurrentTabObject => _currentTab < 0 ? null : TabButtonPairs[_currentTab].Tab;

    public void SetBlockTabInput(bool block) => _blockTabInput = block;

    public void SelectTab(int index)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(index);
        ArgumentOutOfRangeException.ThrowIfGreaterThanOrEqual(index, TabButtonPairs.Length);
        // An index that is current already is skipped here, whereas a click on the same tab goes
        // through and scrolls it to the top again.
        if (index != _currentTab) OnTabButtonClick(TabButtonPairs[index].Button);
    }

    /// <summary>Chooses a tab, even if it is shown already.</summary>
    public void OnTabButtonClick(TabControllerButton button)
    {
        if (_blockTabInput) return;
        for (var i = 0; i < TabButtonPairs.Length; i++)
        {
            var pair = TabButtonPairs[i];
            var isChosen = pair.Button == button;
            pair.Tab.Node.Active = isChosen;
            pair.Button.Style = isChosen ? ButtonStyle.Next : ButtonStyle.Tool;
            pair.Button.Lift(isChosen);
            if (isChosen) _currentTab = i;
        }

        // The button must belong to one of the pairs: the loop has then set _currentTab, so this
        // isn't null.
        var tab = CurrentTabObject!;
        tab.SetScrollTop();
        tab.OnChosen();
        // Ends a punch that is still running and restores the scale, so that quick clicks don't
        // start from a stretched button.
        Tweens.Kill(button.Rectangle, complete: true);
        button.Rectangle.LocalScale = Vector3.One;
        button.Rectangle.PunchScale(new(.3f, 0, 0), .2f, vibrato: 1);
        OnTabChange.Raise(tab);
    }

    public void UnSelectAllTab()
    {
        foreach (var pair in TabButtonPairs) pair.Tab.Node.Active = false;
    }

    protected override void OnStarted()
    {
        foreach (var pair in TabButtonPairs) pair.Button.OnClick.Subscribe(this, OnTabButtonClick);
    }
}
