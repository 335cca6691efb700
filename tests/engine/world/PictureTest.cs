using System.Collections.Concurrent;
using Draskel.Engine.Display;

namespace Draskel.Engine.Tests.World;

/// <summary>Draws frames and looks at them. Colours are compared with each other, never with a stored picture.</summary>
public abstract class PictureTest : FrameTest
{
    protected const int Width = 320, Height = 180;

    private static readonly Lazy<BlockingCollection<Action>> Drawing = new(StartDrawing);

    /// <summary>What the graphics library does must all happen on one thread, and tests run on any.</summary>
    protected static void Draw(Action<OffscreenDisplay> test)
    {
        Assert.SkipUnless(OffscreenDisplay.IsPossible, "There is no screen to draw on: ./test lends one.");
        var done = new TaskCompletionSource();
        Drawing.Value.Add(() =>
        {
            try
            {
                // The next test may begin as soon as this one is done, so the display must be closed before.
                using (var still = new OffscreenDisplay(Width, Height)) test(still);
                done.SetResult();
            }
            catch (Exception e)
            {
                done.SetException(e);
            }
        });
        done.Task.GetAwaiter().GetResult();
    }

    /// <summary>Looks down at the middle of the ground.</summary>
    protected static Node Overhead() =>
        new("Camera") { LocalPosition = new(0, 14, -7.5f), LocalEuler = new(62, 0, 0), Components = { new Camera() } };

    /// <summary>How much red there is in a part of the picture.</summary>
    protected static int Redness(Color[,] picture, float left = 0, float right = 1)
    {
        var sum = 0;
        for (var x = (int)(left * Width); x < right * Width; x++)
            for (var y = 0; y < Height; y++) sum += Math.Max(0, picture[x, y].R - picture[x, y].G - 100);
        return sum;
    }

    private static BlockingCollection<Action> StartDrawing()
    {
        var work = new BlockingCollection<Action>();
        new Thread(() =>
        {
            foreach (var action in work.GetConsumingEnumerable()) action();
        }) { IsBackground = true }.Start();
        return work;
    }
}
