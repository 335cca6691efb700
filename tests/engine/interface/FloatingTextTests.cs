using System.Numerics;

namespace Draskel.Engine.Tests.Interface;

public class FloatingTextTests : ScreenTest
{
    [Fact]
    public void A_number_ends_by_itself_and_is_taken_again_as_new()
    {
        var enemy = InScene(new Node("enemy"));
        var template = new FloatingText { Gradient = new(Color.White, Color.Black) };
        var first = template.Spawn(new(0, 2, 0), 24, follow: enemy);
        Assert.Equal("24", first.Top);
        Assert.NotSame(first, template.Spawn(new(5, 2, 0), 25));
        first.Gradient = null;
        first.Scale = .75f;
        enemy.Position = new(1, 0, 3);
        Frame();
        Assert.Equal(new(1, 2, 3), first.Node.Position);

        Frame(60);
        Assert.False(first.Node.Active);
        first.Node.Position = default;
        var again = new[] { template.Spawn(Vector3.One, "MARKED"), template.Spawn(Vector3.One) };
        Assert.Contains(first, again);
        Assert.Equal((template.Gradient, 1f, Vector3.One), (first.Gradient, first.Scale, first.Node.Position));
    }

    /// <summary>A text such as "Not enough money" is shown over the shop's button, and moves with it when the shop slides away.</summary>
    [Fact]
    public void A_text_of_the_interface_can_be_moved_below_a_screen_and_comes_back_from_there()
    {
        var button = new UiRect("buy", At.Size(100, 50));
        var shop = OnScreen(button);
        var template = InScene(new Node("toast") { Layer = 5, Components = { new FloatingText() } }).Get<FloatingText>()!;
        var at = button.Position + new Vector3(0, .5f, 0);
        var toast = template.Spawn(at, "Not enough gold");
        toast.Node.SetParent(button);
        Frame();
        Assert.Equal(at.Y, toast.Node.Position.Y, .001f);
        Assert.Equal(1, toast.Node.LocalScale.X, .001f);
        Assert.Empty(HitsAt(new(960, 590)));

        Frame(120);
        Assert.Same(toast, template.Spawn(at));
        Assert.NotEqual(button, toast.Node.Parent);
        toast.Node.SetParent(button);
        shop.Active = false;
        shop.Active = true;
        Assert.False(toast.Node.Active);

        Assert.Same(toast, template.Spawn(at));
        toast.Node.SetParent(button);
        shop.Destroy();
        Frame();
        Assert.NotSame(toast, template.Spawn(at));
    }
}
