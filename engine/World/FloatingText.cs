using System.Numerics;
using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Engine;

/// Rises, fades and ends by itself. This is the template; spawning takes a free copy, or makes one.
/// A template on layer 5 spawns in the interface, where the copy may be moved below a screen.
public sealed class FloatingText : Graphic
{
    const int InterfaceLayer = 5;

    // Words stay longer than numbers.
    const float SecondsPerLetter = .05f;

    // And half the height of a number.
    const float Reach = DamageNumber.Rise + 20;

    static readonly float SecondLine = Theme.Title.Size;

    // Steps of this share never come close to the places just before.
    const float GoldenStep = .618f;

    static readonly List<FloatingText> inWorld = [];
    static UiRect? screen;

    readonly List<FloatingText> copies = [];
    FloatingText? template;
    Node? followed;
    Vector3 distance;
    float age, side;

    /// Pixels up from its place, above words that must stay readable. None: it hasn't been seen yet.
    float? lift;

    public FloatingText() => (HitTarget, Color) = (false, Theme.Text);

    public string Top { get; set; } = "";
    public string Bottom { get; set; } = "";
    public TextGradient? Gradient { get; set; }
    public float Scale { get; set; } = 1;

    /// Before the value that it is spawned with.
    public string Prefix { get; set; } = "";

    /// From its place to where it is drawn, in canvas units, y down.
    public Vector2 Offset { get; set; }

    /// Copies stand up to so far to the left and right, each away from the last: quick hits stay readable.
    public float Scatter { get; set; }

    /// For critical hits.
    public bool Large { get; set; }
    public AudioSource? Source { get; set; }
    public Clip[] Clips { get; set; } = [];

    /// Value: a number or words for the upper line. Follow: moves along with this node.
    public FloatingText Spawn(Vector3 at, object? value = null, Node? follow = null)
    {
        var text = FreeCopy();
        (text.Top, text.Bottom) = (value == null ? Top : FormattableString.Invariant($"{Prefix}{value}"), Bottom);
        (text.Gradient, text.Scale, text.Large, text.Color) = (Gradient, Scale, Large, Color);
        (text.Source, text.Clips, text.age, text.lift) = (Source, Clips, 0, null);
        side = (side + GoldenStep) % 1;
        text.Offset = Offset + new Vector2(Scatter * (2 * side - 1), 0);
        text.Node.LocalScale = Vector3.One;
        text.Node.Position = at;
        (text.followed, text.distance) = (follow, follow == null ? default : at - follow.Position);
        text.Node.Active = true;
        return text;
    }

    /// Below all canvases.
    internal static void DrawAll(Painter paint)
    {
        if (CameraRig.Game.OrNone() is not { } camera) return;
        foreach (var text in inWorld)
        {
            if (!UiCamera.IsSeen(camera, text.Node.Position, out var at)) continue;
            paint.Unplace();
            var pixel = new Vector2(at.X, Device.Window.Y - at.Y);
            text.lift ??= text.LiftFrom(pixel);
            text.Draw(paint, (pixel - new Vector2(0, text.lift.Value)) / Canvas.Scale);
        }
    }

    /// Once, since nobody reads what jumps.
    float LiftFrom(Vector2 pixel)
    {
        // The last line comes first upon what stands below.
        var lines = Bottom.Length > 0 ? SecondLine * Scale : 0;
        pixel += (Offset + new Vector2(0, lines)) * Canvas.Scale;
        return WorldText.RoomAt(pixel, rise: (Reach + lines) * Canvas.Scale) is { } room ? pixel.Y - room.Y : 0;
    }

    internal override void SwitchedOn()
    {
        if (template != null && Node is not UiRect) inWorld.Add(this);
    }

    internal override void SwitchedOff() => inWorld.Remove(this);

    protected internal override void OnLateFrame()
    {
        if (template == null) return;
        age += Node is UiRect ? Clock.Delta : Standstill.Delta;
        if (followed.Alive()) Node.Position = followed.Position + distance;
        if (age >= Length) Node.Active = false;
    }

    protected internal override void Paint(Painter paint, Rect area)
    {
        if (template != null) Draw(paint, area.Centre);
    }

    float Length => DamageNumber.Length + SecondsPerLetter * Math.Max(0, Top.Length + Bottom.Length - 4);

    void Draw(Painter paint, Vector2 at)
    {
        at += Offset;
        using var scaled = paint.Scaled(at, Scale);
        var color = Gradient is { } gradient ? new Ramp(gradient.Top, gradient.Bottom) : Tint;
        DamageNumber.Draw(paint, at, Top, color, age, Large, Length);
        if (Bottom.Length > 0) DamageNumber.Draw(paint, at + new Vector2(0, SecondLine), Bottom, color, age, length: Length);
    }

    FloatingText FreeCopy()
    {
        var isOnScreen = Node?.Layer == InterfaceLayer;
        for (var i = copies.Count - 1; i >= 0; i--)
        {
            if (!copies[i].Alive()) copies.RemoveAt(i);
            else if (!copies[i].Node.Active)
            {
                if (isOnScreen) copies[i].Node.SetParent(Screen());
                return copies[i];
            }
        }
        var copy = new FloatingText { template = this };
        copies.Add(copy);
        if (isOnScreen) Screen().Add(new UiRect("Floating text") { copy });
        else Scenes.Add(new Node("Floating text") { copy });
        return copy;
    }

    /// In front of screens, behind dialogs.
    static UiRect Screen()
    {
        if (screen.Alive()) return screen;
        screen = new("Floating texts") { new Canvas { SortingOrder = 1500, TakesHits = false } };
        Scenes.Add(screen);
        return screen;
    }
}
