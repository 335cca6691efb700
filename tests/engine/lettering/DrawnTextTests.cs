using Draskel.Engine.Lettering;
using Draskel.Engine.Tests.World;
using Draskel.Engine.Themes;

namespace Draskel.Engine.Tests.Lettering;

public class DrawnTextTests : PictureTest
{
    /// <summary>In "P." the dot stands under the bow of the P. If the letters stood too far apart, the dot would lie beyond the measured width.</summary>
    [Fact]
    public void Letters_stand_as_close_as_they_were_measured() => Draw(still =>
    {
        var style = Theme.Body with { Size = 600 };
        Scenes.Add(new UiRect("Screen")
        {
            new Canvas(),
            new UiRect("Words", At.Full()) { new Text { Value = "P.", Style = style, Color = Color.White, Align = Corner.Left } },
        });
        still.Frame();
        var picture = still.Read();
        var last = Enumerable.Range(0, Width).Last(x => Enumerable.Range(0, Height).Any(y => picture[x, y].G > 200));
        Assert.InRange(last, 10, TextMeasure.Width(style, "P.") * Width / 1920);
    });

    /// <summary>Letters as large as these are drawn from a smaller picture, which is enlarged. In the second size, a picture of the full size wouldn't fit into
    /// memory.</summary>
    [Theory]
    [InlineData("6000")]
    [InlineData("1e9")]
    public void A_letter_of_any_size_is_drawn(string size) => Draw(still =>
    {
        var letter = new Text { Value = $"<size={size}>I", Style = Theme.Body, Color = Color.White, Align = Corner.Middle };
        Scenes.Add(new UiRect("Screen") { new Canvas(), new UiRect("Words", At.Full()) { letter } });
        still.Frame();
        Assert.True(size != "6000" || still.Read()[Width / 2, Height / 2].G > 200, "The letter doesn't fill the middle.");
    });
}
