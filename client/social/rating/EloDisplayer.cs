using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>The player's rank, and how far it is to the next one. A press shows the hardest raid that his rating allows.</summary>
public sealed class EloDisplayer : Component
{
    private readonly Slider _eloSlider = new() { Look = SliderLook.Bar, Color = Theme.Gold, Interactable = false, HitTarget = false };
    private readonly Text _eloText = new() { Style = Theme.Caption, Color = Theme.Muted.Lighter(.2f), Align = Corner.Right, Wraps = false, HitTarget = false };
    private readonly Text _eloNameText = new() { Style = Theme.Label, Align = Corner.Left, Wraps = false, HitTarget = false };
    private readonly Image _eloTierImage = new() { Color = Theme.Gold, HitTarget = false };

    public static UiRect Build(At at)
    {
        var rating = new EloDisplayer();
        return new("Rating", at)
        {
            rating, new Plate(PlateStyle.Glass) { Radius = at.SizeDelta.Y / 2, HitTarget = false },
            new Button { Clicked = { static () => UIManager.Instance!.ShowPopup<PlayScreen>() } },
            new UiRect("Tier", At.Left(42, 0, 36, 36)) { rating._eloTierImage },
            new UiRect("Name", At.Full(76, 10, 28, 36)) { rating._eloNameText, rating._eloText },
            new UiRect("Way", At.Full(76, 50, 28, 16)) { rating._eloSlider },
        };
    }

    public void OnELOChanged(int before, int after)
    {
        var social = SocialManager.Instance!;
        if (social.Rating.CurrentEloTier is not { } tier || social.Rating.NextEloTier is not { } next) return;
        _eloTierImage.Sprite = tier.Icon;
        _eloNameText.Value = tier.Tier;
        _eloSlider.Min = tier.RequiredElo;
        _eloSlider.Max = next.RequiredElo;
        _eloSlider.Value = after;
        _eloText.Value = next == tier ? $"{after:N0} ELO" : $"{after:N0} / {next.RequiredElo:N0} ELO";
    }

    protected override void OnEnabled()
    {
        SocialManager.Notices.OnELOChanged.Subscribe(UntilDisabled, OnELOChanged);
        Run(ShowFirst());
    }

    private IEnumerator<Wait> ShowFirst()
    {
        yield return Wait.Until(static () => SocialManager.Instance is { IsInitialized: true });
        OnELOChanged(0, SocialManager.Instance!.Rating.Elo);
    }
}
