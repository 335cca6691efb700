using System.Numerics;
using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Engine;

/// <summary>A text that rises, fades and ends by itself. The one in the scene is a template: <c>Spawn</c> takes a free copy of it, or makes one.
/// A template on layer 5 spawns in the interface, where the copy may be moved below a screen.</summary>
public sealed class FloatingText : Graphic
{
    private const int InterfaceLayer = 5;

    // How many seconds longer a text is shown for each letter after its fourth.
    private const float SecondsPerLetter = .05f;

    // How far above its place it is seen: its rise, and half the height of a number.
    private const float Reach = DamageNumber.Rise + 20;

    private static readonly float SecondLine = Theme.Title.Size;

    // Texts wider than this only give way upward: farther aside they would stand over another character.
    private const float Wide = 160, Gap = 8;

    // How far this text may reach over words that must stay readable, in canvas units. A little is allowed, because the camera moves both, but not quite alike.
    private const float Slack = 12;

    // The part of a line's height that letters need.
    private const float LetterHeight = .8f;

    /// <summary>Where a text may stand while others are still read at its place, in its own widths and heights.</summary>
    private static readonly Vector2[] Places =
    [
        new(0, 0), new(1, 0), new(-1, 0),
        new(0, -1), new(1, -1), new(-1, -1),
        new(0, -2), new(1, -2), new(-1, -2),
    ];

    private static readonly List<FloatingText> InWorld = [];
    private static UiRect? _screen;

    private readonly List<FloatingText> _copies = [];
    private FloatingText? _template;
    private Node? _followed;
    private Vector3 _distance;
    private float _age;

    /// <summary>How far the text gives way, in canvas units, to words that must stay readable and to other floating texts. Null: it hasn't been seen in the
    /// world yet.</summary>
    private Vector2? _aside;

    /// <summary>The area that the text takes up on the screen, not counting how far it has risen. Newer texts keep clear of it if they can.</summary>
    private Rect _room;

    public FloatingText() => (HitTarget, Color) = (false, Theme.Text);

    public string Top { get; set; } = "";
    public string Bottom { get; set; } = "";
    public TextGradient? Gradient { get; set; }
    public float Scale { get; set; } = 1;

    /// <summary>A text that is put before the value with which <c>Spawn</c> is called.</summary>
    public string Prefix { get; set; } = "";

    /// <summary>From its place to where it is drawn, in canvas units, y down.</summary>
    public Vector2 Offset { get; set; }

    /// <summary>Whether the text is larger, as for critical hits.</summary>
    public bool Large { get; set; }
    public AudioSource? Source { get; set; }
    public Clip[] Clips { get; set; } = [];

    /// <summary><c>value</c>: a number or words for the upper line. <c>follow</c>: the text moves along with this node.</summary>
    public FloatingText Spawn(Vector3 at, object? value = null, Node? follow = null)
    {
        var text = FreeCopy();
        text.Top = value == null ? Top : FormattableString.Invariant($"{Prefix}{value}");
        text.Bottom = Bottom;
        text.Gradient = Gradient;
        text.Scale = Scale;
        text.Large = Large;
        text.Color = Color;
        text.Source = Source;
        text.Clips = Clips;
        text.Offset = Offset;
        text._age = 0;
        text._aside = null;
        text.Node.LocalScale = Vector3.One;
        text.Node.Position = at;
        text._followed = follow;
        text._distance = follow == null ? default : at - follow.Position;
        text.Node.Active = true;
        return text;
    }

    /// <summary>Draws the floating texts that are in the world, below all canvases.</summary>
    internal static void DrawAll(Painter paint)
    {
        if (CameraRig.Game.OrNone() is not { } camera) return;
        foreach (var text in InWorld)
        {
            if (!UiCamera.IsSeen(camera, text.Node.Position, out var at)) continue;
            paint.Unplace();
            var pixel = new Vector2(at.X, Device.Window.Y - at.Y);
            var start = pixel / Canvas.Scale;
            text._aside ??= text.FindRoom(start - new Vector2(0, text.LiftFrom(pixel) / Canvas.Scale)) - start;
            start += text._aside.Value;
            text._room = text.Covers(start);

            // A text isn't drawn over words that must stay readable. Such words may have moved to its place after it was found.
            if (text.LiftFrom(start * Canvas.Scale) < Slack * Canvas.Scale) text.Draw(paint, start);
        }
    }

    /// <summary>Finds a place for the text where no other text is read. Otherwise, the numbers of three quick hits of 8 would read "888". Called once for each
    /// text, since a text that jumps can't be read.</summary>
    private Vector2 FindRoom(Vector2 start)
    {
        var size = Covers(start);
        var best = start;
        var oldest = 0f;
        foreach (var place in Places)
        {
            var at = start + place * new Vector2(size.Width, size.Height);
            var isTooFarAside = place.X != 0 && size.Width > Wide;
            if (place != default && (isTooFarAside || LiftFrom(at * Canvas.Scale) > 0)) continue;
            var newest = NewestIn(Covers(at));
            if (newest == float.MaxValue) return at;
            if (newest <= oldest) continue;
            best = at;
            oldest = newest;
        }
        return best;
    }

    /// <summary>The age of the newest text that is still read in this area. <c>float.MaxValue</c>: there is none.</summary>
    private float NewestIn(Rect area)
    {
        var newest = float.MaxValue;
        foreach (var other in InWorld)
            if (other is { _aside: not null, IsFading: false } && other._room.Common(area) is { Width: > 0, Height: > 0 })
                newest = MathF.Min(newest, other._age);
        return newest;
    }

    private bool IsFading => _age > Length - DamageNumber.FadeLength;

    private Rect Covers(Vector2 start)
    {
        var line = (Large ? Theme.Display : Theme.Title).Size * LetterHeight * Scale;
        var width = TextMeasure.Size(Large ? Theme.Display : Theme.Title, Top).X;
        if (Bottom.Length > 0) width = Math.Max(width, TextMeasure.Size(Theme.Title, Bottom).X);
        width = width * Scale + Gap;
        var centre = start + Offset;
        return new(centre.X - width / 2, centre.Y - line / 2, width, line + (Bottom.Length > 0 ? SecondLine * Scale : 0));
    }

    private float LiftFrom(Vector2 pixel)
    {
        // A second line reaches further down, so it is the first to cover words below this text.
        var lines = Bottom.Length > 0 ? SecondLine * Scale : 0;
        pixel += (Offset + new Vector2(0, lines)) * Canvas.Scale;
        return WorldText.RoomAt(pixel, rise: (Reach + lines) * Canvas.Scale) is { } room ? pixel.Y - room.Y : 0;
    }

    internal override void SwitchedOn()
    {
        if (_template != null && Node is not UiRect) InWorld.Add(this);
    }

    internal override void SwitchedOff() => InWorld.Remove(this);

    /// <summary>Ends the text when the screen below which it was moved closes. When the screen opens again, the text would be out of date.</summary>
    protected internal override void OnDisabled()
    {
        if (_template != null) Node.Active = false;
    }

    protected internal override void OnLateFrame()
    {
        if (_template == null) return;
        _age += Node is UiRect ? Clock.Delta : RaidPause.Delta;
        if (_followed.Alive()) Node.Position = _followed.Position + _distance;
        if (_age >= Length) Node.Active = false;
    }

    protected internal override void Paint(Painter paint, Rect area)
    {
        if (_template != null) Draw(paint, area.Centre);
    }

    private float Length => DamageNumber.Length + SecondsPerLetter * Math.Max(0, Top.Length + Bottom.Length - 4);

    private void Draw(Painter paint, Vector2 at)
    {
        at += Offset;
        using var scaled = paint.Scaled(at, Scale);
        var color = Gradient is { } gradient ? new Ramp(gradient.Top, gradient.Bottom) : Tint;
        DamageNumber.Draw(paint, at, Top, color, _age, Large, Length);
        if (Bottom.Length > 0) DamageNumber.Draw(paint, at + new Vector2(0, SecondLine), Bottom, color, _age, length: Length);
    }

    private FloatingText FreeCopy()
    {
        var isOnScreen = Node?.Layer == InterfaceLayer;
        for (var i = _copies.Count - 1; i >= 0; i--)
        {
            if (!_copies[i].Alive()) _copies.RemoveAt(i);
            else if (!_copies[i].Node.Active)
            {
                if (isOnScreen) _copies[i].Node.SetParent(Screen());
                return _copies[i];
            }
        }
        var copy = new FloatingText { _template = this };
        _copies.Add(copy);
        if (isOnScreen) Screen().Add(new UiRect("Floating text") { copy });
        else Scenes.Add(new Node("Floating text") { copy });
        return copy;
    }

    /// <summary>The canvas for texts in the interface. It lies in front of screens and behind dialogs.</summary>
    private static UiRect Screen()
    {
        if (_screen.Alive()) return _screen;
        _screen = new("Floating texts") { new Canvas { SortingOrder = 1500, TakesHits = false } };
        Scenes.Add(_screen);
        return _screen;
    }
}
