using System.Globalization;
using System.Text.Json;
using Draskel.Online;

namespace Draskel.Client;

// Raids that aren't over outlive the program. They stand in the preferences, which are written at once, and not in the save.
public sealed partial record OpenRaid
{
    const string Preference = "raid_open", HeardPreference = "raid_heard", AsidePreference = "raids_aside";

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
            Keep();
        }
    }

    /// Their player was on his way to another raid before it was known what they leave him. The oldest first.
    public static IReadOnlyList<OpenRaid> Aside { get; private set; } = [];

    /// The relay has yet to say what these leave him, the newest first: its answer is awaited most.
    public static OpenRaid[] Unanswered
    {
        get
        {
            OpenRaid[] current = Current is { IsUnanswered: true } raid ? [raid] : [];
            return Aside.Count == 0 ? current : [.. current, .. Aside.Where(static raid => raid.IsUnanswered).Reverse()];
        }
    }

    /// When its relay was last heard for sure, by `Clock.SinceStart`. Also that outlives the program.
    public static double HeardAt
    {
        get;
        set
        {
            field = value;
            Prefs.Set(HeardPreference, Write(value));
            Prefs.SaveSoon();
        }
    }

    /// Unlike the time of day nobody sets it, and it goes on while the program doesn't run.
    static double SecondsSinceBoot => Environment.TickCount64 / 1000d;

    /// He sets out for another one.
    public static void SetAside()
    {
        if (Current is not { } raid) return;
        Aside = [.. Aside, raid.GiveUp() with { Heard = raid.Heard == "" ? Write(HeardAt) : raid.Heard }];
        Current = null;
    }

    /// It is known now what this one leaves him.
    public static void TakeUp(OpenRaid raid)
    {
        Aside = [.. Aside.Where(other => other != raid)];
        Current = raid;
    }

    /// The relay has answered about the place, whatever its player does by now.
    public static void Answer(ReconnectInformation place, Func<OpenRaid, OpenRaid> answered)
    {
        if (Current?.Place == place) Current = Take(Current);
        else
        {
            Aside = [.. Aside.Select(raid => raid.Place == place ? Take(raid) : raid)];
            Keep();
        }

        OpenRaid Take(OpenRaid raid) => answered(raid) with { Place = null };
    }

    /// What the last run of the game has left. Answers a raid that has ended with it, since nobody else was there to keep it going.
    public static OpenRaid? Load()
    {
        var kept = Read<OpenRaid>(Prefs.Get(Preference, ""));
        if (Read<ReconnectInformation>(Prefs.Get(PlacePreference, "")) is { } older)
        {
            kept = (kept ?? new("")) with { Place = older };
            Prefs.Set(PlacePreference, "");
        }

        Aside = Read<OpenRaid[]>(Prefs.Get(AsidePreference, "")) ?? [];
        Current = kept;
        HeardAt = Clock.SinceStart - SecondsSince(Prefs.Get(HeardPreference, ""));
        if (kept is not { IsLocal: true }) return null;

        // Only what was current is taken off the disk.
        Current = null;
        return kept;
    }

    /// At once: nobody knows when the program will crash.
    static void Keep()
    {
        Prefs.Set(Preference, Current == null ? "" : JsonSerializer.Serialize(Current));
        Prefs.Set(AsidePreference, Aside.Count == 0 ? "" : JsonSerializer.Serialize(Aside));
        Prefs.Save();
    }

    /// A moment of `Clock.SinceStart` for the next runs of the game.
    static string Write(double moment)
    {
        var ago = Clock.SinceStart - moment;
        return string.Create(CultureInfo.InvariantCulture, $"{DateTime.UtcNow.AddSeconds(-ago):O} {SecondsSinceBoot - ago}");
    }

    static double SecondsSince(string moment)
    {
        var heard = moment.Split(' ');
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
