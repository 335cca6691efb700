using System.Text.Json.Nodes;
using QZServer.Requests;

namespace QZGameSettings.GameSettings;

/// <summary>The settings that the publisher can change remotely.</summary>
public class GameSettings : ServerObjectDocument
{
    public string abGroup { get; set; } = "default";
    public AudioSettings audioSettings { get; set; } = new();
    public GDPR gdpr { get; set; } = new();
    public RatingsSettings ratingsSettings { get; set; } = new();
    public string? gameID { get; set; }
    public JsonNode? adPlacementProviderWaterfall { get; set; }
    public JsonNode? adSettings { get; set; }
    public JsonNode? analitycsSamplingSettings { get; set; }
    public JsonNode? crossPromotionSettings { get; set; }
    public JsonNode? forceConnectionSettings { get; set; }
    public JsonNode? gameCoreSettings { get; set; }
    public JsonNode? idfaSettings { get; set; }
    public JsonNode? links { get; set; }
    public JsonNode? mutationHistorySettings { get; set; }
    public JsonNode[]? pushNotificationInfos { get; set; }
    public JsonNode? pushNotificationSettings { get; set; }
    public JsonNode? webImageSettings { get; set; }
    public JsonNode? xPromoSettings { get; set; }
    public JsonNode? surveyGameSettings { get; set; }
    public JsonNode? dataStreamSettings { get; set; }
    public JsonNode? attributionSettings { get; set; }
    public JsonNode? secondAttributionSettings { get; set; }
    public JsonNode? secondAdMediationSettings { get; set; }
    public JsonNode? locationDataSettings { get; set; }

    protected override void AddMappings()
    {
        base.AddMappings();
        foreach (var (key, member) in new[]
        {
            ("adPlacementProviderWaterfall", nameof(adPlacementProviderWaterfall)),
            ("adSettings", nameof(adSettings)),
            ("audioSettings", nameof(audioSettings)),
            ("abGroup", nameof(abGroup)),
            ("analyticsSampling", nameof(analitycsSamplingSettings)),
            ("crossPromotionGlobalSettings", nameof(crossPromotionSettings)),
            ("dataStreamSettings", nameof(dataStreamSettings)),
            ("forceConnectionSettings", nameof(forceConnectionSettings)),
            ("gameCoreSettings", nameof(gameCoreSettings)),
            ("gdpr", nameof(gdpr)),
            ("gameID", nameof(gameID)),
            ("idfaSettings", nameof(idfaSettings)),
            ("links", nameof(links)),
            ("mutationHistorySettings", nameof(mutationHistorySettings)),
            ("pushNotificationInfos", nameof(pushNotificationInfos)),
            ("pushNotificationSettings", nameof(pushNotificationSettings)),
            ("ratingsSettings", nameof(ratingsSettings)),
            ("webImageSettings", nameof(webImageSettings)),
            ("attributionSettings", nameof(attributionSettings)),
            ("secondAttributionSettings", nameof(secondAttributionSettings)),
            ("xPromoSettings", nameof(xPromoSettings)),
            ("secondAdMediationSettings", nameof(secondAdMediationSettings)),
            ("locationDataSettings", nameof(locationDataSettings)),
            ("surveyGameSettings", nameof(surveyGameSettings)),
        }) AddMapping(key, member, false);
    }
}

public sealed class AudioSettings
{
    public bool enableMusic { get; set; }
    public bool enableSFX { get; set; }
}

public sealed class GDPR
{
    public bool enabled { get; set; }
    public string? privacyPolicyLink { get; set; }
    public string[] euCountries { get; set; } =
    [
        "GB", "BE", "BG", "HR", "CY", "CZ", "DK", "EE", "FI", "FR", "DE", "GR", "HU", "IE", "IT",
        "LV", "LT", "LU", "MT", "NL", "PL", "PT", "RO", "SK", "SI", "ES", "SE", "CH", "AT",
    ];
}

public sealed class RatingsSettings
{
    public bool enabled { get; set; }
    public bool native { get; set; }
    public int ratingReviewThreshold { get; set; } = 4;
    public int showAfterXGames { get; set; } = 2;
}
