using Draskel.Engine.Drawing;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>One quick item on the screen. Its button is tapped for some items; others are aimed with a stick that lies on the button.</summary>
public sealed class QuickActionSlot : Component
{
    private const float Reach = 180, NamedSeconds = 2;

    private readonly CustomGraphic _stickBackground = new(PaintReach) { HitTarget = false, Enabled = false };
    private readonly UiRect _face;
    private ItemView? _view;
    private float _namedUntil;

    private QuickActionSlot(Key key)
    {
        Button = new() { HitTarget = false, OverrideSounds = true, Key = key };
        _face = new UiRect("Face", At.Size(QuickSlot.Size, QuickSlot.Size)) { new CustomGraphic(Paint) };
        Stick = new FixedJoystick { Background = new UiRect("Reach", At.Size(Reach, Reach)) { _stickBackground, _face }, Handle = _face };
    }

    /// <summary>The item's button. It makes no sound, because using the item does.</summary>
    public JuicyButton Button { get; }
    public Joystick Stick { get; }

    /// <summary>Null: the slot is empty.</summary>
    public QuickActionItemConfig? Item { get; private set; }
    public int Charges { get; private set; }

    /// <summary>How much of the cooldown is left, from 1 down to 0. Also 0 while the item is in use.</summary>
    public float Cooldown { get; private set; }
    public bool IsInUse { get; private set; }

    public static UiRect Build(At at, Key key, out QuickActionSlot slot)
    {
        slot = new(key);
        var stick = new UiRect("Stick", At.Full()) { slot.Stick, slot.Stick.Background };
        stick.Active = false;
        return new UiRect($"Quick item {Keys.NameOf(key)}", at) { slot, slot.Button, stick };
    }

    public void Fill(QuickActionItemConfig item)
    {
        if (item != Item) _namedUntil = Clock.Time + NamedSeconds;
        Item = item;
        _view = ItemManager.GetItem(item.ItemId);
        Stick.Node.Active = true;
        Stick.Enabled = item.Behaviour == QuickActionItemBehaviour.DragAndRelease;
        Button.Enabled = !Stick.Enabled;
    }

    public void Clear()
    {
        LetGo();
        Item = null;
        _view = null;
        Charges = 0;
        Cooldown = 0;
        IsInUse = false;
        Stick.Node.Active = false;
    }

    /// <summary>Shows the item's charges and its cooldown. While the item is in use, the cooldown is hidden.</summary>
    public void Show(int charges, bool isInUse, float cooldown)
    {
        var wasWaiting = Cooldown > 0;
        Charges = charges;
        IsInUse = isInUse;
        Cooldown = cooldown > 0 && !isInUse ? Math.Min(cooldown, 1) : 0;
        if (!wasWaiting || Cooldown > 0 || IsInUse) return;
        Tweens.Kill(Node, complete: true);
        Node.PunchScale(new(.1f), .2f);
    }

    public void LetGo()
    {
        if (Stick.Direction != Vector2.Zero) Stick.OnPointerUp();
    }

    protected override void OnCreated()
    {
        Stick.OnPointerDownEvent.Subscribe(this, () => _stickBackground.Enabled = true);
        Stick.OnDragEvent.Subscribe(this, () =>
        {
            _stickBackground.Enabled = Stick.Direction.Length() > LocalInput.QuickActionThreshold;
            Button.Enabled = false;
        });
        Stick.OnPointerUpEvent.Subscribe(this, () =>
        {
            _stickBackground.Enabled = false;
            Button.Enabled = true;
        });
    }

    private void Paint(Painter paint, Rect area)
    {
        if (_view == null) return;
        QuickSlot.Draw(paint, area.Centre, _view.Model, Charges, Fingers.IsTouch ? null : Keys.NameOf(Button.Key), Cooldown, IsInUse);
        if (Clock.Time < _namedUntil || IsUnderMouse) PaintName(paint, area, _view.Name);
    }

    private bool IsUnderMouse => !Fingers.IsTouch && _face.ScreenToLocal(Fingers.Cursor, out var at)
        && Math.Max(Math.Abs(at.X), Math.Abs(at.Y)) < QuickSlot.Size / 2;

    /// <summary>Draws the item's name, which is wider than its slot: above the first slot, and below the second one. Both end at the slot's right
    /// edge.</summary>
    private void PaintName(Painter paint, Rect area, string name) =>
        CornerBadge.Draw(paint, new Vector2(area.Right, Button.Key == Key.D1 ? area.Y - 8 : area.Bottom + 8 + CornerBadge.Height), name);

    private static void PaintReach(Painter paint, Rect area) => ThumbStick.DrawBackground(paint, area, isUnderThumb: true);
}
