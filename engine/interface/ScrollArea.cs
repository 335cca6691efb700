using System.Numerics;

namespace Draskel.Engine;

/// <summary>Moves its content under a finger or the wheel, and clips what is drawn and hit.</summary>
public class ScrollArea : Component
{
    // `Notch`: how many canvas units a notch of the wheel scrolls. `Glide`: how fast the content glides to a place. `Friction`: the share of its speed that is
    // left after a second.
    private const float Notch = 150, Glide = 18, Friction = .05f;

    // When keys bring a control into view, this much of its neighbours is seen as well, in canvas units.
    private const float Beside = 48;

    // Content that is pulled over its edge follows the finger by this share of the way, and by less the further it goes.
    private const float Pull = .55f;

    private static readonly List<ScrollArea> All = [];

    private Vector2 _finger, _start, _speed, _seen;
    private Vector2? _target;

    /// <summary>The rectangle in which the content is seen: this node, unless another is set.</summary>
    public UiRect Viewport { get => field ?? (UiRect)Node; set; } = null!;

    /// <summary>The rectangle that is scrolled: the viewport's first child, unless another is set. It hangs at the top left.</summary>
    public UiRect Content { get => field ?? (UiRect)Viewport.Children[0]; set; } = null!;

    public bool Horizontal { get; set; }
    public bool Vertical { get; set; } = true;

    /// <summary>Stops at the edges. Otherwise it can be pulled over them, and springs back.</summary>
    public bool Clamped { get; set; }

    /// <summary>How many seconds it takes to spring back most of the way.</summary>
    public float Elasticity { get; set; } = .1f;

    /// <summary>How far it is scrolled, from 0 to 1. 1 is the right end, and the top.</summary>
    public Vector2 Normalized
    {
        get
        {
            var (from, to) = Range();
            return new(Share(from.X, to.X, Place.X, otherwise: 0), Share(from.Y, to.Y, Place.Y, otherwise: 1));

            static float Share(float from, float to, float place, float otherwise) =>
                to - from < .01f ? otherwise : Math.Clamp((to - place) / (to - from), 0, 1);
        }
        set
        {
            var (from, to) = Range();
            JumpTo(Inside(to + (from - to) * Vector2.Clamp(value, Vector2.Zero, Vector2.One)));
        }
    }

    public Notice DragBegun { get; } = new();

    internal bool IsDragged { get; private set; }
    internal bool IsFree => Horizontal || Vertical;
    internal Pager? Pager { get; set; }

    /// <summary>Rises to 1 while the content moves, and falls to 0 afterwards. The scroll bar shows accordingly.</summary>
    internal float Movement { get; private set; }

    /// <summary>From the viewport's lower left corner to the content's.</summary>
    private Vector2 Place
    {
        get
        {
            var local = Content.LocalPosition;
            return new Vector2(local.X, local.Y) - Content.Pivot * Content.Size + Viewport.Pivot * Viewport.Size;
        }
        set => Content.Anchored += value - Place;
    }

    internal static void StepAll()
    {
        for (var i = 0; i < All.Count; i++) All[i].Step();
    }

    /// <summary>Brings clamped contents back inside their edges: a tween may have carried them out, or they have shrunk.</summary>
    internal static void ClampAll()
    {
        foreach (var scroll in All)
        {
            if (!scroll.Clamped || scroll.IsDragged || scroll.Viewport.Children.Count == 0) continue;
            var inside = scroll.Inside(scroll.Place);
            if (inside != scroll.Place) scroll.Place = inside;
        }
    }

    internal override void SwitchedOn() => All.Add(this);

    internal override void SwitchedOff()
    {
        All.Remove(this);
        IsDragged = false;
        StopGliding();
    }

    /// <summary>Fixes the content at the viewport's corner. This happens before the content remembers its pose, so that <c>ResetPose</c> brings it back to this
    /// corner.</summary>
    internal override void RememberPose()
    {
        Viewport.Clips = Viewport.ShowsList = true;
        if (Viewport.Children.Count > 0) HangContent();
    }

    /// <summary>Fixes the content at the viewport's top left, also content that is added later. Otherwise, it would slide away when the window changes its size.</summary>
    internal void HangContent()
    {
        Content.MovesWhole = true;
        var isFree = new Vector2(Horizontal ? 1 : 0, Vertical ? 1 : 0);
        var stretch = Content.AnchorMax - Content.AnchorMin;
        var hangs = new Vector2(stretch.X == 0 ? isFree.X : 0, stretch.Y == 0 ? isFree.Y : 0);
        Content.Pivot = Vector2.Lerp(Content.Pivot, Corner.TopLeft, hangs);
        Content.AnchorMin = Vector2.Lerp(Content.AnchorMin, Corner.TopLeft, hangs);
        Content.AnchorMax = Vector2.Lerp(Content.AnchorMax, Corner.TopLeft, hangs);
        Content.Anchored *= Vector2.One - hangs;
    }

    internal void BeginDrag(Vector2 screen)
    {
        IsDragged = true;
        _finger = screen;
        _start = Place;
        StopGliding();
        DragBegun.Raise();
    }

    internal void Drag(Vector2 screen)
    {
        var way = (screen - _finger) / Canvas.Scale;
        var wanted = _start + new Vector2(Horizontal ? way.X : 0, Vertical ? way.Y : 0);
        var inside = Inside(wanted);
        Place = Clamped ? inside : inside + Pulled(wanted - inside) * HasMore();
    }

    internal void EndDrag()
    {
        Watch();
        IsDragged = false;
        Pager?.Choose(_speed.Y);
    }

    internal void Turn(float notches)
    {
        Watch();
        if (Pager != null)
        {
            Pager.Turn(notches);
            return;
        }
        var way = Horizontal && !Vertical ? new Vector2(notches, 0) : new Vector2(0, -notches);
        GlideTo((_target ?? Place) + way * Notch);
    }

    /// <summary>Glides until the child shows, with something of its neighbours.</summary>
    public void Reveal(UiRect child)
    {
        if (Pager != null)
        {
            Pager.TurnTo(child);
            return;
        }
        var view = Viewport.Size;
        var corner = Viewport.ToLocal(child.ToWorld(new(-child.Size * child.Pivot, 0)));
        var from = new Vector2(corner.X, corner.Y) + view * Viewport.Pivot + (_target ?? Place) - Place;
        var margin = Vector2.Max(Vector2.Zero, Vector2.Min(new(Beside), (view - child.Size) / 2));
        var way = Vector2.Max(Vector2.Zero, margin - from) - Vector2.Max(Vector2.Zero, from + child.Size + margin - view);
        if (way != Vector2.Zero) GlideTo((_target ?? Place) + way);
    }

    /// <summary>The place nearest to <c>anchored</c> at which the content leaves no gap before its beginning or behind its end.</summary>
    public Vector2 Nearest(Vector2 anchored)
    {
        var corner = Place - Content.Anchored;
        return Inside(anchored + corner) - corner;
    }

    internal void GlideTo(Vector2 place) => _target = Inside(place);

    internal void JumpTo(Vector2 place)
    {
        Place = place;
        StopGliding();
    }

    private void StopGliding()
    {
        _speed = default;
        _target = null;
    }

    private void Step()
    {
        if (Clock.Delta == 0 || Viewport.Children.Count == 0) return;
        var before = _seen;
        Watch();
        Pager?.Step();
        if (_target is { } goal) Approach(goal);
        else if (!IsDragged) Coast();
        _seen = Content.Anchored;
        Movement = Math.Clamp(Movement + (_seen != before || IsDragged ? 5 : -5) * Clock.Delta, 0, 1);
    }

    /// <summary>Looks how far the content has come since the last look. Under a finger, that gives its speed. If the content has moved without a finger, a
    /// tween or a jump to one of its children has moved it, and it stops gliding.</summary>
    private void Watch()
    {
        var way = Content.Anchored - _seen;
        _seen = Content.Anchored;
        if (IsDragged) _speed = Vector2.Lerp(_speed, way / MathF.Max(Clock.Delta, .001f), .4f);
        else if (way != default) StopGliding();
    }

    private void Approach(Vector2 goal)
    {
        var next = Vector2.Lerp(Place, goal, 1 - MathF.Exp(-Glide * Clock.Delta));
        if (Vector2.Distance(next, goal) < .5f)
        {
            next = goal;
            _target = null;
        }
        Place = next;
    }

    private void Coast()
    {
        var next = Place + _speed * Clock.Delta;
        _speed = _speed.Length() < 5 ? default : _speed * MathF.Pow(Friction, Clock.Delta);
        var inside = Inside(next);
        if (next != inside)
        {
            _speed = default;
            if (!Clamped && Elasticity > 0) next = Vector2.Lerp(next, inside, 1 - MathF.Exp(-Clock.Delta / Elasticity));
            if (Clamped || Elasticity <= 0 || Vector2.Distance(next, inside) < .5f) next = inside;
        }
        if (next != Place) Place = next;
    }

    /// <summary>The nearest place at which the content stays within its edges. While <c>Horizontal</c> and <c>Vertical</c> are both false, as when the player
    /// holds a tile, the wheel can still move the content up and down.</summary>
    private Vector2 Inside(Vector2 place)
    {
        var (from, to) = Range();
        var inside = Vector2.Max(from, Vector2.Min(to, place));
        return new(Horizontal ? inside.X : Place.X, Vertical || !Horizontal ? inside.Y : Place.Y);
    }

    /// <summary>Where the content's corner may be. What is smaller than the viewport stays at its top left.</summary>
    private (Vector2 From, Vector2 To) Range()
    {
        var room = Viewport.Size - Content.Size;
        return (new(MathF.Min(0, room.X), room.Y), new(0, MathF.Max(0, room.Y)));
    }

    /// <summary>1 for each direction in which there is more to see. 0: the content can't be pulled out of its place.</summary>
    private Vector2 HasMore()
    {
        var (from, to) = Range();
        return new(to.X - from.X < .5f ? 0 : 1, to.Y - from.Y < .5f ? 0 : 1);
    }

    private Vector2 Pulled(Vector2 over)
    {
        return new(Pulled(over.X, Viewport.Size.X), Pulled(over.Y, Viewport.Size.Y));

        static float Pulled(float over, float room) =>
            over == 0 || room <= 0 ? 0 : MathF.CopySign((1 - 1 / (MathF.Abs(over) * Pull / room + 1)) * room, over);
    }
}
