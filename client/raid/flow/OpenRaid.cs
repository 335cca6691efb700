using System.Globalization;
using System.Text.Json;
using Draskel.Online;

namespace Draskel.Client;

/// A raid that isn't over for this player, and the one record of that which outlives the program.
/// `Name`: empty until it has begun for him. `HasCompany`: others were there when he saw it last or later, and could take what he leaves behind.
/// None: he hasn't seen who is there, and only the relay can say it.
/// `IsLocal`: it ends with the program, and that is no end of his. `Place`: lets him back in, none when he has lost it.
/// `HasCharacter`: he has said what he brings, so it may be there, seen by him or not. Before that he can't lose anything.
/// `IsOverruled`: another machine's word alone may say what becomes of him there.
/// `IsGivenUp`: he doesn't come back, and the relay hasn't answered yet whether he was gone before others could take anything.
public sealed record OpenRaid(
    string Mode, string Name = "", bool? HasCompany = null, bool IsLocal = false, ReconnectInformation? Place = null, Crew? Crew = null,
    bool HasCharacter = true, bool IsOverruled = false, bool IsGivenUp = false)
{
    const string Preference = "raid_open", HeardPreference = "raid_heard";

    /// Older games have kept the place by itself.
    const string PlacePreference = "raid_place";

    /// None: nothing waits for him anywhere.
    public static OpenRaid? Current
    {
        get;
        set
        {
            if (value == field) return;
            field = value;

            // At once: nobody knows when the program will crash.
            Prefs.Set(Preference, value == null ? "" : JsonSerializer.Serialize(value));
            Prefs.Save();
        }
    }

    /// When its relay was last heard for sure, by `Clock.SinceStart`. Also that outlives the program.
    public static double HeardAt
    {
        get;
        set
        {
            field = value;
            var ago = Clock.SinceStart - value;
            Prefs.Set(HeardPreference, string.Create(CultureInfo.InvariantCulture, $"{DateTime.UtcNow.AddSeconds(-ago):O} {SecondsSinceBoot - ago}"));
            Prefs.SaveSoon();
        }
    }

    public bool HasBegun => Name != "";

    public bool CanReturn => !IsGivenUp && IsRemembered;

    /// Only the relay knows what is left for him there.
    public bool IsUnanswered => IsGivenUp && IsRemembered;

    /// By the relay.
    bool IsRemembered => Place is { IsValid: true } && Clock.SinceStart < HeardAt + ReconnectInformation.Lifetime.TotalSeconds;

    /// Unlike the time of day nobody sets it, and it goes on while the program doesn't run.
    static double SecondsSinceBoot => Environment.TickCount64 / 1000d;

    /// He goes for good. Before it has begun nobody can take anything, whoever is there. If it begins while his character still stands there, the
    /// relay says so.
    public OpenRaid GiveUp() => this with { IsGivenUp = true, HasCompany = HasBegun ? HasCompany : false };

    /// What the last run of the game has left. Answers a raid that has ended with it, since nobody else was there to keep it going.
    public static OpenRaid? Load()
    {
        var kept = Read<OpenRaid>(Prefs.Get(Preference, ""));
        if (Read<ReconnectInformation>(Prefs.Get(PlacePreference, "")) is { } older)
        {
            kept = (kept ?? new("")) with { Place = older };
            Prefs.Set(PlacePreference, "");
        }

        Current = kept;
        HeardAt = Clock.SinceStart - ReadSecondsSinceHeard();
        if (kept is not { IsLocal: true }) return null;

        // Only what was current is taken off the disk.
        Current = null;
        return kept;
    }

    static double ReadSecondsSinceHeard()
    {
        var heard = Prefs.Get(HeardPreference, "").Split(' ');
        if (double.TryParse(heard[^1], CultureInfo.InvariantCulture, out var sinceBoot) && sinceBoot <= SecondsSinceBoot) return SecondsSinceBoot - sinceBoot;

        // The computer has started anew.
        return DateTime.TryParse(heard[0], CultureInfo.InvariantCulture, DateTimeStyles.RoundtripKind, out var time) ? (DateTime.UtcNow - time).TotalSeconds : 0;
    }

    static T? Read<T>(string kept) where T : class
    {
        try
        {
            return kept == "" ? null : JsonSerializer.Deserialize<T>(kept);
        }
        catch (JsonException)
        {
            return null;
        }
    }
}
