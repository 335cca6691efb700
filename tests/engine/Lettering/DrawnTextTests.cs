using Draskel.Engine.Lettering;
using Draskel.Engine.Tests.World;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Engine.Tests.Lettering;

public class DrawnTextTests : PictureTest
{
    /// The dot stands under the roof of the P, so that the blank after it is seen.
    [Fact]
    public void Letters_stand_as_close_as_they_were_measured() => Draw(still =>
    {
        var style = Theme.Body with { Size = 600 };
        Scenes.Add(new UiRect("Screen")
        {
            new Canvas(), new UiRect("Words", At.Full()) { new Text { Value = "P.", Style = style, Color = Color.White, Align = Corner.Left } },
        });
        still.Frame();
        var picture = still.Read();
        var last = Enumerable.Range(0, Width).Last(x => Enumerable.Range(0, Height).Any(y => picture[x, y].G > 200));
        Assert.InRange(last, 10, Measure.Width(style, "P.") * Width / 1920);
    });
}
