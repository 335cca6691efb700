using Draskel.Engine.Themes;
using Draskel.Publisher;
using QZAttribution.Attribution;

namespace Draskel.Client;

/// <summary>The first scene: the splash screen, and the publisher's services (ads, consent, links), which are there before the game itself loads.</summary>
internal static class StartScene
{
    [Scene(GameScenes.Start)]
    private static Node Build()
    {
        var group = new FadeGroup();
        var slider = new Slider { Look = SliderLook.Bar, Color = Theme.Accent, Interactable = false };
        var splash = LoadingCover.Build("Splash", group, slider);
        var start = new Node
        {
            new Node("Tracking") { new TrackingManager() },
            new Node("Initialization")
            {
                new InitializationManager { LoadingSlider = slider, SplashCanvas = splash, SplashCanvasGroup = group },
            },
            Services.Build(),
            splash,
        };

        // The attribution service stays when the game restarts, so it is only built once. A new one would follow the invitation link again.
        if (AttributionEventsListener.Instance == null) start.Add(Services.BuildAttribution(new DeepLinkAttribution()));
        return start;
    }
}
