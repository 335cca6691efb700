using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;
using QZAds.Ads;
using QZCore;

namespace Draskel.Publisher;

/// <summary>Shows a card in place of a video. For some seconds the player sees the character Jess, who says "I'm asking around.", and then gets his reward. A
/// player who closes the card early gets none.</summary>
public sealed class HouseAds : AdsManager
{
    private const int Seconds = 5;

    private Node? _card;
    private Action<VideoResult>? _finished;
    private string _location = "";
    private float _left;

    protected override void OnCreated() => Umbrella.Ads.Manager = this;

    public override void ShowRewardAd(string location, Action<VideoResult> finished)
    {
        if (_card.Alive())
        {
            AdEvents.AdFailedShow.Raise();
            finished(VideoResult.Failed);
            return;
        }
        _location = location;
        _finished = finished;
        _left = Seconds;

        // The card isn't added to the active scene. That is removed when a raid begins: the ad would never end, and the game's sound would stay silent.
        Node.Add(_card = BuildCard());
        AdEvents.AdStartedShow.Raise();
    }

    protected override void OnFrame()
    {
        if (!_card.Alive()) return;
        _left -= Clock.Delta;
        if (_left <= 0) End(VideoResult.Finished);
    }

    private void End(VideoResult result)
    {
        _card!.Destroy();
        _card = null;
        AdEvents.AdShown.Raise(_location);
        if (result == VideoResult.Finished) AdEvents.RewardedRevenuePaid.Raise(new("house", 0, _location, "Draskel", "card"));
        _finished!(result);
    }

    private UiRect BuildCard()
    {
        var close = new Button { Icon = Icon.Cross, Style = ButtonStyle.Tool, Clicked = { () => End(VideoResult.Skipped) } };
        var face = new CustomGraphic(static (paint, area) => Portrait.Draw(paint, area, "face/jess")) { HitTarget = false };
        var name = new Text { Value = "Jess", Style = Theme.Title, Color = Theme.Own.Lighter(.2f) };
        var words = new Text { Value = "I'm asking around.", Style = Theme.Label };
        var countdown = new CustomGraphic((paint, area) =>
            paint.Text(Theme.Label, $"Reward in {MathF.Ceiling(_left):0}", new(area.Right, area.Centre.Y), Theme.Text, Align.Right));
        return new UiRect("Ad", At.Full())
        {
            new Canvas { SortingLayer = "Warning", SortingOrder = 100 }, new Plate(PlateStyle.Dim),
            new UiRect("Card", At.Middle(0, 0, 900, 560))
            {
                new Plate(),
                new UiRect("Face", At.Middle(0, 44, 256, 232)) { face },
                new UiRect("Name", At.Bottom(0, 150, 760, 60)) { name },
                new UiRect("Words", At.Bottom(0, 92, 760, 60)) { words },

                // Beside the cross, where a player who closes the card early sees what he would miss.
                new UiRect("Left", At.TopRight(-236, -48, 260, 64)) { countdown },
                new UiRect("Close", At.TopRight(-52, -48, 72, 64)) { close },
            },
        };
    }
}
