/*
 * Shows a short message over the rest of the interface and removes it by itself. Spawn builds the
 * nodes and starts two tweens that run side by side, so a caller has nothing to clean up.
 */
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// A line that comes, stands to be read, rises and goes.
public sealed class NotificationTextUI : Component
{
    const float ComesIn = .15f, Stays = 3, RisesTo = 250, RisesFor = .3f, GoesIn = .2f;

    readonly Text notificationText = new() { Style = Theme.Label };
    readonly Group group = new() { Alpha = 0 };

    public static NotificationTextUI Spawn(string text, Node parent)
    {
        var toast = new NotificationTextUI();
        // Wide enough for 20 units a letter, but at least 360: 18 letters or fewer get 360, and 30
        // get 600.
        var container = new UiRect("Container", At.Middle(0, 160, Math.Max(360, 20 * text.Length), 72)) { toast.group, new Plate(Ground.Glass), toast.notificationText };
        toast.notificationText.Value = text;
        var node = new UiRect("Toast", At.Full()) { new Canvas { OverrideSorting = true, SortingLayer = "Warning", TakesHits = false }, toast, container };
        node.SetParent(parent, keepWorld: false);

        container.Anchored(new(0, RisesTo), RisesFor).Ease(Ease.InOutSine).Delay(Stays);
        // The fade out begins at 3.15 and ends at 3.35, while the rise runs from 3 to 3.3, so the
        // node is destroyed only after both.
        Tweens.Sequence().Append(toast.group.Fade(1, ComesIn)).Interval(Stays).Append(toast.group.Fade(0, GoesIn)).OnComplete(node.Destroy);
        return toast;
    }

    public void SetText(string text) => notificationText.Value = text;
    public void ShowSelf() => Node.Active = true;
}
