namespace Draskel.Engine.Tests;

/// <summary>Which touches each frame gets when fingers have done several things between two frames.</summary>
public class FingerQueueTests
{
    // "7+2": finger 7 lands at place 2. "7>5": it moves on to 5. "7-": it is lifted. In the frames, the first number is the game's own for the finger.
    [Theory]
    [InlineData("7+2 7-", "0:2 -")]
    [InlineData("7+2 7- 8+2 8-", "0:2 - 0:2 -")]
    [InlineData("7+2 7>5 7>9", "0:2 0:9")]
    [InlineData("7+2 8+6 7>3 8>4 7- 9+1", "0:2,1:6 1:4 0:1,1:4")]
    public void No_tap_is_lost_and_each_finger_presses_where_it_has_landed(string heard, string frames)
    {
        var queue = new FingerQueue();
        foreach (var step in heard.Split(' '))
            queue.Hear(step[0] - '0', step[1] == '+' ? true : step[1] == '-' ? false : null, new(step.Length > 2 ? step[2] - '0' : 0, 0));

        List<Touch> touches = [];
        Assert.All(frames.Split(' '), expected =>
        {
            queue.Read(touches);
            Assert.Equal(expected, touches.Count == 0 ? "-" : string.Join(',', touches.Select(static touch => $"{touch.Index}:{touch.Position.X}")));
        });
    }
}
