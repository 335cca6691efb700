/*
 * Holds the values that a JSON document can set for the game, and ties each to its key. A new
 * object starts with the defaults given here; the inherited Read then overwrites only members
 * whose key is present and not null. AddMappings supplies that table once per concrete class, so a
 * new setting needs both a property and an entry there. The small classes at the end have no such
 * table: the JSON serializer fills them by their camel-case property names.
 */
using System.Text.Json.Nodes;
using QZServer.Requests;

namespace QZGameSettings.GameSettings;

/// <summary>The settings that the publisher can change remotely.</summary>
public class GameSettings : ServerObjectDocument
{
    public string AbGroup { get; set; } = "default";
    /// <summary>
    /// If its key is present, Read puts a new object here, so fields that the JSON leaves out get
    /// the class's defaults.
    /// </summary>
    public AudioSettings AudioSettings { get; set; } = new();
    public GDPR Gdpr { get; set; } = new();
    public RatingsSettings RatingsSettings { get; set; } = new();
    public string? GameId { get; set; }
    /// <summary>
    /// The JsonNode members keep their JSON in whatever shape it has, and stay null until a
    /// document sets them.
    /// </summary>
    public JsonNode? AdPlacementProviderWaterfall { get; set; }
    public JsonNode? AdSettings { get; set; }
    public JsonNode? AnalyticsSamplingSettings { get; set; }
    public JsonNode? CrossPromotionSettings { get; set; }
    public JsonNode? ForceConnectionSettings { get; set; }
    public JsonNode? GameCoreSettings { get; set; }
    public JsonNode? IdfaSettings { get; set; }
    public JsonNode? Links { get; set; }
    public JsonNode? MutationHistorySettings { get; set; }
    /// <summary>
    /// Needs a JSON array: any other value except null makes Read throw, and Fetch then drops the
    /// whole document.
    /// </summary>
    public JsonNode[]? PushNotificationInfos { get; set; }
    public JsonNode? PushNotificationSettings { get; set; }
    public JsonNode? WebImageSettings { get; set; }
    public JsonNode? XPromoSettings { get; set; }
    public JsonNode? SurveyGameSettings { get; set; }
    public JsonNode? DataStreamSettings { get; set; }
    public JsonNode? AttributionSettings { get; set; }
    public JsonNode? SecondAttributionSettings { get; set; }
    public JsonNode? SecondAdMediationSettings { get; set; }
    public JsonNode? LocationDataSettings { get; set; }

    /// <summary>
    /// Runs inside the base constructor, and only for the first object of a class, so it must not
    /// depend on the values of this one.
    /// </summary>
    protected override void AddMappings()
    {
        // Without this call, keys such as "object_id" would no longer be read.
        base.AddMappings();
        // Keys must match exactly, including case, and some differ from their member: "gameID"
        // fills GameId, "analyticsSampling" fills AnalyticsSamplingSettings. Read finds members by
        // name through reflection, so each must be a public property with a setter.
        foreach (var (key, member) in new[]
        {
            ("adPlacementProviderWaterfall", nameof(AdPlacementProviderWaterfall)),
            ("adSettings", nameof(AdSettings)),
            ("audioSettings", nameof(AudioSettings)),
            ("abGroup", nameof(AbGroup)),
            ("analyticsSampling", nameof(AnalyticsSamplingSettings)),
            ("crossPromotionGlobalSettings", nameof(CrossPromotionSettings)),
            ("dataStreamSettings", nameof(DataStreamSettings)),
            ("forceConnectionSettings", nameof(ForceConnectionSettings)),
            ("gameCoreSettings", nameof(GameCoreSettings)),
            ("gdpr", nameof(Gdpr)),
            ("gameID", nameof(GameId)),
            ("idfaSettings", nameof(IdfaSettings)),
            ("links", nameof(Links)),
            ("mutationHistorySettings", nameof(MutationHistorySettings)),
            ("pushNotificationInfos", nameof(PushNotificationInfos)),
            ("pushNotificationSettings", nameof(PushNotificationSettings)),
            ("ratingsSettings", nameof(RatingsSettings)),
            ("webImageSettings", nameof(WebImageSettings)),
            ("attributionSettings", nameof(AttributionSettings)),
            ("secondAttributionSettings", nameof(SecondAttributionSettings)),
            ("xPromoSettings", nameof(XPromoSettings)),
            ("secondAdMediationSettings", nameof(SecondAdMediationSettings)),
            ("locationDataSettings", nameof(LocationDataSettings)),
            ("surveyGameSettings", nameof(SurveyGameSettings)),
        }) AddMapping(key, member, false);
    }
}

public sealed class AudioSettings
{
    public bool EnableMusic { get; set; }
    public bool EnableSFX { get; set; }
}

public sealed class GDPR
{
    public bool Enabled { get; set; }
    public string? PrivacyPolicyLink { get; set; }
    /// <summary>
    /// A list in the JSON replaces this one and isn't added to it. The default holds the two-letter
    /// codes of the 27 EU countries, plus GB and CH.
    /// </summary>
    public string[] EuCountries { get; set; } =
    [
        "GB", "BE", "BG", "HR", "CY", "CZ", "DK", "EE", "FI", "FR", "DE", "GR", "HU", "IE", "IT",
        "LV", "LT", "LU", "MT", "NL", "PL", "PT", "RO", "SK", "SI", "ES", "SE", "CH", "AT",
    ];
}

public sealed class RatingsSettings
{
    public bool Enabled { get; set; }
    public bool Native { get; set; }
    /// <summary>
    /// {"enabled": true} alone keeps 4 here and 2 below.
    /// </summary>
    public int RatingReviewThreshold { get; set; } = 4;
    public int ShowAfterXGames { get; set; } = 2;
}
