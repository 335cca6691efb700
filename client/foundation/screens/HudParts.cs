using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>The small pieces and movements that HUD and screens share.</summary>
public static class HudParts
{
    /// <summary>A drawing that takes no taps: they reach what lies behind it.</summary>
    public static CustomGraphic Drawing(Action<Painter, Rect> draw) => new(draw) { HitTarget = false };

    /// <summary>One line of text that takes no taps: they reach what lies behind it.</summary>
    public static Text Label(TextStyle style) => new() { Style = style, Wraps = false, HitTarget = false };

    /// <summary>Shows a button's key on its upper right corner, if the player uses keys. For buttons without a caption.</summary>
    public static CustomGraphic KeyCapOf(Key key) => Drawing((paint, area) =>
    {
        if (!Fingers.IsTouch) KeyCap.DrawBright(paint, new(area.Right - 2, area.Y + 6), Keys.NameOf(key));
    });

    /// <summary>A plate of glass as wide as its text. It grows away from its pivot.</summary>
    public static UiRect Pill(string name, At at, Text text, Vector2 pivot, float padding = 12)
    {
        var pill = new UiRect(name, at)
        {
            new Plate(PlateStyle.Glass) { Radius = 8, HitTarget = false }, text,
            new Fitter { Padding = new(padding, (at.SizeDelta.Y - text.FontSize) / 2) },
        };
        pill.Pivot = pivot;
        return pill;
    }

    /// <summary>A canvas in the world, <c>height</c> above the node that holds it. It is always turned to the player, and looks as large as if it lay on the
    /// screen.</summary>
    public static UiRect Above(string name, float height, Vector2 size)
    {
        var canvas = new UiRect(name, At.Size(size.X, size.Y)) { new Canvas { World = true, Upright = true, TakesHits = false } };
        canvas.LocalPosition = new(0, height, 0);
        return canvas;
    }

    /// <summary>Makes the node jump in size for a moment. The last jump is completed first: otherwise, the node would grow with each.</summary>
    public static void Punch(this Node node, float by, float seconds, int vibrato, float elasticity)
    {
        Tweens.Kill(node, complete: true);
        if (by > 0) node.PunchScale(new(by), seconds, vibrato, elasticity);
    }

    public static void PopIn(this Node node, float seconds = MotionTimes.Panel)
    {
        Tweens.Kill(node);
        node.Active = true;
        node.Scale(1, seconds).Ease(Ease.OutBack).From(Vector3.Zero);
    }

    /// <summary>Logs the component's creation now, and its end when its node is destroyed.</summary>
    public static void LogLife(this Component part, string title) => part.Node.Add(new LifecycleLog(title));

    public static T Inactive<T>(this T node) where T : Node
    {
        node.Active = false;
        return node;
    }

    private sealed class LifecycleLog(string title) : Component
    {
        protected override void OnCreated() => LogTolvanhex.Game.Log($"[{title}] - Register");
        protected override void OnDestroyed() => LogTolvanhex.Game.Log($"[{title}] - UnRegister");
    }
}
