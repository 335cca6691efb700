using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;
using Draskel.Engine.Widgets.Raid;

namespace Draskel.Client;

/// The face of the dash button: how long until the next charge, and how many there are. Who is down has none.
public sealed class DashCooldownDisplayer : EntityDisplayer
{
    readonly UiRect _icon = new("Face", At.Full());

    /// What is left of the running cooldown, from 1 down to 0.
    public float Fill { get; private set; }
    public int Charges { get; private set; }
    public bool IsUnavailable { get; private set; }
    public AudioSource _audioSource { get; } = new() { Clip = new("ui.hover") };

    /// Fills the rectangle that it is put into.
    public static UiRect Build()
    {
        var dash = new DashCooldownDisplayer { _isLocal = true };
        dash._icon.Add(HudParts.Drawing(dash.Paint));
        return new("Dash cooldown", At.Full()) { dash, dash._audioSource, dash._icon };
    }

    public void Show(int charges, float fill) => (Charges, IsUnavailable, Fill) = (charges, charges == 0, fill);

    protected override void OnCreated()
    {
        Hear<EventDashCooldownUpdate>(static e => e.Source, OnProgress);
        Hear<EventDashStarted>(static e => e.Source, Count);
        Hear<EventDashChargeRecovered>(static e => e.Source, OnRecovered);
        Hear<EventInventoryItemAddedToSlot>(static e => e.Owner, Count);
        Hear<EventInventoryItemRemovedFromSlot>(static e => e.Owner, Count);
        Hear<EventInventoryItemDroppedFromSlot>(static e => e.Owner, Count);
        Hear<EventLastStandStarted>(static e => e.Source, _ => Node.Active = false);
        Hear<EventRecoveredFromLastStand>(static e => e.Source, _ => Node.Active = true);
        Hear<EventKilled>(static e => e.character, _ => Node.Active = false);
        Hear<EventRevived>(static e => e.character, _ => Node.Active = true);
        MultiplayerManager.OnDisconnectedEvent.Subscribe(this, () => (Node.Active, _icon.LocalScale) = (true, Vector3.One));
        this.LogLife("Dash Cooldown Displayer");
        base.OnCreated();
    }

    protected override void OnBound() => Read(fill: 0);

    void Count(object happened) => Read(Fill);

    void Read(float fill)
    {
        if (Q.FP.TryGet(_entityRef, out Dash dash)) Show(dash.CurrentCharges, fill);
    }

    void OnProgress(EventDashCooldownUpdate update)
    {
        Fill = Math.Clamp(update.Progress.ToFloat(), 0, 1);
        if (Fill > 0) return;
        Punch();
        _audioSource.Play();
    }

    void OnRecovered(EventDashChargeRecovered recovered)
    {
        Read(fill: 0);
        Punch();
    }

    void Punch() => _icon.Punch(.2f, .2f, 10, 1);

    void Paint(Painter paint, Rect area)
    {
        var radius = area.Width / 2;
        var key = Fingers.IsTouch ? null : Keys.NameOf(Key.Space);
        CooldownButton.Draw(paint, area.Centre, radius, Icon.Dash, key, 1 - Fill, isUsable: !IsUnavailable);
        Tag.Draw(paint, new Vector2(area.Right + 6, area.Y + Tag.Height - 4), $"×{Charges}");
    }
}
