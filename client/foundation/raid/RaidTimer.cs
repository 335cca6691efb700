/*
 * Shows on screen how a raid stands: the time left, the effect when it has run out, and the goals
 * reached. The two timer components ask GlobalAccessor for the seconds in each frame, and only
 * while Q.IsPlaying. The goal element doesn't poll: Init subscribes it to the score event, and
 * Destroy ends that.
 */
namespace Draskel.Client;

/// How long the raid still lasts, as text.
public sealed class RaidTimer : Component
{
    public required Text timerText { get; init; }

    protected override void OnFrame()
    {
        // The seconds can fall below zero, so the text stops at zero. Without a timer, the last
        // text stays.
        if (Q.IsPlaying && GlobalAccessor.TryGetRaidTimer(out var seconds)) timerText.Value = Extender.ToSimpleTimer(Math.Max(0, seconds));
    }
}

/// The time is over: the ground shakes, and the light swells.
public sealed class RaidTimerExpireVisual : Component
{
    const float Expired = -1, Brightest = 20, SwellSeconds = 4;
    const int InterfaceLayer = 5;

    bool hasPlayedVisual;

    public required Impulse _impulseSource { get; init; }

    protected override void OnStarted() => GameManager.OnStateChange.Subscribe(this, Arm);
    protected override void OnDisabled() => GameManager.OnStateChange.Unsubscribe(Arm);

    protected override void OnFrame()
    {
        // Waits until one second past zero: at -.5 nothing happens yet, at -1 it plays.
        if (hasPlayedVisual || !Q.IsPlaying || !GlobalAccessor.TryGetRaidTimer(out var seconds) || seconds > Expired) return;
        Log.Info("Raid timer expired");
        hasPlayedVisual = true;
        _impulseSource.Generate(new(0, -1, 0));
        // Takes the first light that doesn't reach the interface layer. Two loops are one swell
        // and one return, 8 s together. If there is no such light, only the shaking remains.
        Array.Find(Scenes.FindAll<Light>(), static light => !Extender.Includes(light.Mask, InterfaceLayer))
            ?.Intensity(Brightest, SwellSeconds).Loops(2, LoopKind.BackAndForth).Ease(Ease.InOutSine);
    }

    /// <summary>
    /// Any change of state arms it again, whichever state comes.
    /// </summary>
    void Arm(GameManager.State state) => hasPlayedVisual = false;
}

/// A goal of the raid and what it brings. Ticked once a team has the kills.
public sealed class RewardRaidUI_Element : Component
{
    int _amountValue;
    bool _alreadyValidate;

    public required Image _icone { get; init; }
    public required Text _title { get; init; }
    public required Text _amount { get; init; }
    public required Node _dotValidate { get; init; }

    public void Init(Sprite icone, string title, int amount)
    {
        SimulationEvents.Subscribe<EventOnTeamScoreUpdated>(this, CheckActivate);
        (_icone.Sprite, _title.Value, _amount.Value) = (icone, title, $"{amount}");
        (_alreadyValidate, _amountValue, _dotValidate.Active) = (false, amount, false);
    }

    public void CheckActivate(EventOnTeamScoreUpdated updated)
    {
        // The exact amount is enough: for 10, a score of 9 does nothing and 10 ticks it. Later
        // scores are ignored until Init is called again.
        if (_alreadyValidate || updated.score < _amountValue) return;
        _alreadyValidate = true;
        Activate();
    }

    public void Activate()
    {
        _title.Node.Active = _amount.Node.Active = false;
        _dotValidate.Active = true;
        _dotValidate.Scale(1, .15f).Ease(Ease.OutBounce).From(new Vector3(1.5f));
    }

    /// <summary>
    /// Ends the subscription from Init before the node goes, so no score event reaches a destroyed
    /// element.
    /// </summary>
    public void Destroy()
    {
        SimulationEvents.Unsubscribe<EventOnTeamScoreUpdated>(this);
        Node.Destroy();
    }
}
