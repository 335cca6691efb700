namespace Draskel.Engine.Tests;

/// <summary>Which keys each frame gets when several are pressed between two frames.</summary>
public class KeyPressQueueTests
{
    [Theory]
    [InlineData("Down Down Enter", "Down - Down Enter")]
    [InlineData("H E L L O", "H+E+L - L+O")]
    [InlineData("W Space", "W+Space")]
    public void Each_press_is_heard_once_and_in_order(string struck, string heard)
    {
        var presses = new KeyPressQueue();
        var frames = new List<string>();
        var next = struck.Split(' ').Select(Enum.Parse<Key>).ToList();
        for (var frame = 0; frame < 8; frame++)
        {
            HashSet<Key> keys = [];
            presses.Sort(keys, next);
            next = [];
            frames.Add(keys.Count == 0 ? "-" : string.Join('+', keys));
        }
        Assert.Equal(heard, string.Join(' ', frames).TrimEnd(' ', '-'));
    }

    [Fact]
    public void A_key_that_is_held_stays_down_while_others_are_struck()
    {
        var presses = new KeyPressQueue();
        HashSet<Key> keys = [Key.W];
        presses.Sort(keys, [Key.W]);
        presses.Sort(keys, [Key.D1, Key.D1]);
        Assert.Equal([Key.W, Key.D1], keys);
    }

    [Fact]
    public void What_was_typed_into_a_field_is_not_heard_after_it()
    {
        var presses = new KeyPressQueue();
        presses.Sort([], [Key.Shift, Key.W, Key.Shift, Key.W, Key.F, Key.Enter], isTyping: true);
        for (var frame = 0; frame < 6; frame++)
        {
            HashSet<Key> keys = [];
            presses.Sort(keys, []);
            Assert.Empty(keys);
        }
    }

    /// <summary>Alt+Enter switches between window and full screen. Its Enter mustn't reach the game, where it would press "Play".</summary>
    [Fact]
    public void Enter_with_Alt_is_about_the_window_until_it_is_lifted()
    {
        var presses = new KeyPressQueue();
        Assert.Equal((true, "Alt"), Hear("Alt Enter", "Alt Enter"));
        Assert.Equal((false, ""), Hear("Enter", ""));
        Assert.Equal((false, ""), Hear("", ""));
        Assert.Equal((false, "Enter"), Hear("Enter", "Enter"));
        Assert.Equal((true, "F11"), Hear("F11", "F11"));

        (bool IsAsked, string Keys) Hear(string down, string struck)
        {
            HashSet<Key> keys = [.. Read(down)];
            List<Key> strikes = [.. Read(struck)];
            var isAsked = presses.TakeFullScreenKeys(keys, strikes);
            presses.Sort(keys, strikes);
            return (isAsked, string.Join('+', keys));
        }

        static IEnumerable<Key> Read(string keys) => keys.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(Enum.Parse<Key>);
    }
}
