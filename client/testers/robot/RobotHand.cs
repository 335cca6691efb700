namespace Draskel.Client;

/// <summary>Uses mouse, fingers and keys in menus, as players do. The results of each method are the seconds to wait between its steps.</summary>
internal sealed class RobotHand(WindowInput input, bool byTouch = false)
{
    private const float Rest = .25f, Press = .1f;
    private const int MostTurns = 40;

    /// <summary>Where the middle of a node is on the screen.</summary>
    public static Vector2 At(Node thing) => UiCamera.ToScreen(((UiRect)thing).ToWorld(default));

    /// <summary>The button with this caption. Null: there is none that could be pressed now.</summary>
    public static Node? Shown(string caption) => Array.Find(Scenes.FindAll<JuicyButton>(),
        button => button.Interactable && button.Caption == caption && UiHits.Front(At(button.Node)) == button.Node)?.Node;

    /// <summary>A screen's button whose caption begins with these words. Its list may have to be scrolled first.</summary>
    public static Node? Button(UIScreen screen, string caption) => Array.Find(screen.Node.AllInChildren<JuicyButton>(),
        button => button.Node.ActiveInTree && button.Caption.StartsWith(caption, StringComparison.Ordinal))?.Node;

    /// <summary>Clicks a node, and scrolls its list first if needed. A node that is missing or covered isn't clicked.</summary>
    public IEnumerable<float> Click(Node? thing, int taps = 1)
    {
        if (thing is not { ActiveInTree: true }) yield break;
        for (var turn = 0; turn < MostTurns && !IsInReach(thing) && thing.Parent?.InParents<ScrollArea>() is { } list; turn++)
        {
            var (goal, middle) = (At(thing), At(list.Viewport));
            Point(middle);
            input.Wheel = (list.Horizontal ? goal.X > middle.X : goal.Y < middle.Y) ? -1 : 1;
            yield return 0;
            input.Wheel = 0;
            yield return Press;
        }
        Point(At(thing));
        yield return Rest;
        for (var tap = 0; tap < taps && thing.ActiveInTree && IsInReach(thing); tap++)
        {
            var at = At(thing);
            Hold(at, true);
            yield return Press;
            Hold(at, false);
            yield return taps > 1 ? Press : Rest;
        }
        yield return Rest;
    }

    public IEnumerable<float> Strike(Key key)
    {
        input.Keys.Add(key);
        yield return Press;
        input.Keys.Remove(key);
        yield return Rest;
    }

    public IEnumerable<float> Write(string text)
    {
        foreach (var letter in text)
        {
            input.Typed.Add(letter);
            yield return 0;
            input.Typed.Clear();
            yield return 0;
        }
    }

    public void Point(Vector2 at)
    {
        if (!byTouch) input.Mouse = at;
    }

    public void Hold(Vector2 at, bool isDown)
    {
        Point(at);
        if (!byTouch) input.LeftButton = isDown;
        else
        {
            input.Touches.RemoveAll(static touch => touch.Index == 0);
            if (isDown) input.Touches.Insert(0, new(0, at));
        }
    }

    /// <summary>Turns the item that is being dragged: with Q, or with a second finger.</summary>
    public void Turn(bool isDown)
    {
        if (byTouch && isDown) input.Touches.Add(new(1, new(40, 40)));
        else if (byTouch) input.Touches.RemoveAll(static touch => touch.Index == 1);
        else if (isDown) input.Keys.Add(Key.Q);
        else input.Keys.Remove(Key.Q);
    }

    /// <summary>Whether a press would reach the node. It also counts if the press meets one of the node's own parts, or the larger button to which the node
    /// belongs.</summary>
    private static bool IsInReach(Node thing)
    {
        if (UiHits.Front(At(thing)) is not { } front) return false;
        return front == thing || front.IsBelow(thing) || thing.IsBelow(front);
    }
}
