/*
 * Keeps the face of the dash button in step with the local player's Dash component. OnLateFrame
 * sets the icon's visibility, works out the share of the cooldown that is left and passes it to
 * Show with the charges; Paint draws from the stored properties. A rise in Charges from one frame
 * to the next sets off a punch and a sound, so the old count has to be read before Show replaces
 * it.
 */
using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>The face of the dash button: how long until the next charge, and how many charges there are. Hidden while the player is down or dead.</summary>
public sealed class DashCooldownDisplayer : EntityDisplayer
{
    private readonly UiRect _icon = new("Face", At.Full());

    /// <summary>What is left of the running cooldown, from 1 down to 0.</summary>
    public float Fill { get; private set; }
    public int Charges { get; private set; }
    public bool IsUnavailable { get; private set; }
    public AudioSource AudioSource { get; } = new() { Clip = new("ui.hover") };

    /// <summary>Fills the rectangle that it is put into.</summary>
    public static UiRect Build()
    {
        var dash = new DashCooldownDisplayer { IsLocal = true };
        dash._icon.Add(HudParts.Drawing(dash.Paint));
        return new("Dash cooldown", At.Full()) { dash, dash.AudioSource, dash._icon };
    }

    public void Show(int charges, float fill)
    {
        Charges = charges;
        IsUnavailable = charges == 0;
        Fill = fill;
    }

    protected override void OnCreated()
    {
        // OnLateFrame returns early once no session runs, so an icon left hidden or in mid-punch
        // has to be restored here.
        MultiplayerManager.OnDisconnectedEvent.Subscribe(this, () =>
        {
            _icon.Active = true;
            _icon.LocalScale = Vector3.One;
        });
        this.LogLife("Dash Cooldown Displayer");
        base.OnCreated();
    }

    /// <summary>
    /// No count can exceed this one, so the first frame after binding never passes for a gained
    /// charge and stays silent.
    /// </summary>
    protected override void OnBound() => Charges = int.MaxValue;

    protected override void OnLateFrame()
    {
        if (!Q.IsRunning || !Q.FP.TryGet(EntityRef, out Dash dash)) return;
        _icon.Active = !IsOut(Q.FV);
        var before = Charges;
        var whole = dash.GetCurrentCooldownDash(Q.FP, EntityRef);
        // With 3 of 4 left, Fill is .75, and Paint passes on .25 as the ready part. A cooldown
        // length of zero gives 0 instead of a division by zero.
        Show(dash.CurrentCharges, whole == 0 ? 0 : Math.Clamp((dash.TimeCooldownDash / whole).ToFloat(), 0, 1));
        if (Charges <= before) return;
        Punch();
        AudioSource.Play();
    }

    /// <summary>
    /// A player in last stand counts as out only until he starts getting up.
    /// </summary>
    private bool IsOut(Frame verified) => verified.IsDead(EntityRef)
        || verified.TryGet(EntityRef, out LastStand stand) && stand.IsActive && !stand.IsGettingUp;

    private void Punch() => _icon.Punch(.2f, .2f, 10, 1);

    private void Paint(Painter paint, Rect area)
    {
        var radius = area.Width / 2;
        var key = Fingers.IsTouch ? null : Keys.NameOf(Key.Space);
        CooldownButton.Draw(paint, area.Centre, radius, Icon.Dash, key, 1 - Fill, isUsable: !IsUnavailable);
        CornerBadge.Draw(paint, new Vector2(area.Right + 6, area.Y + CornerBadge.Height - 4), $"×{Charges}");
    }
}
