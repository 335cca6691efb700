using System.Numerics;
using System.Text.Json.Nodes;
using Draskel.Publisher;

namespace Draskel.Client.Tests;

/// <summary>All screens and their managers, without a session. Clicks go through the window, so a covered button isn't hit.</summary>
public abstract class MenuTest : ClientTest
{
    protected static readonly PlayData[] Raids =
        [.. new[] { "desert", "apo", "rome" }.Select(id => GameAssets.Find<PlayData>($"mode_{id}"))];

    protected MenuTest()
    {
        Scenes.Add(new Node
        {
            new Node { new TrackingManager() }, Services.Build(),
            MainScene.Build(new() { PlayDataInfo = new() { AvailablePlayData = Raids } }),
        });
        Frame(3);
        Ui.HideLoading();
        SocialManager.Instance!.Choice.SelectRaid("desert");
    }

    protected static UIManager Ui => UIManager.Instance!;

    /// <summary>Opens a screen, and returns once it has stopped moving.</summary>
    protected T Open<T>() where T : UIScreen
    {
        Ui.ShowPopup<T>();
        Frame(20);
        return Ui.GetScreen<T>()!;
    }

    protected void ScrollWithoutGarbage(UIScreen screen)
    {
        var list = screen.Node.InChildren<ScrollArea>()!;
        Frame(70);
        for (var i = 0; i < 20; i++)
        {
            list.Normalized = new(i / 20f, 0);
            Assert.Equal(0, Garbage.Of(() => Frame()));
        }
    }

    protected void Click(string caption) => Click(Assert.Single(Scenes.FindAll<Button>(), button => button.Caption == caption).Node);
    protected void Click(Node node) => Click(UiCamera.ToScreen(node.Position));
    protected void Click(Vector2 pixel) => Press(pixel, framesAfter: 20);
    protected void Strike(Key key) => Press(key, framesAfter: 20);

    protected void Type(TextInput field, string text)
    {
        Click(field.Node);
        field.Value = text;
        Strike(Key.Enter);
    }
}
