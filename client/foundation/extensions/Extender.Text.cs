using System.Globalization;

namespace Draskel.Client;

// Numbers, times and versions as players read them.
public static partial class Extender
{
    private static readonly string[] Thousands = ["K", "M", "B", "T", "Q", "S", "O", "N", "D", "U"];
    private static readonly string[] Letters = [.. Enumerable.Range('A', 26).Select(letter => $"{(char)letter}")];
    private static readonly string[] Scores = ["", "k", "M", "B", "T", .. Doubles('a'), .. Doubles('b')];

    /// <summary>Writes a time with the largest unit that isn't zero and all smaller ones, such as "01h00m00s".</summary>
    public static string ToDHMS(float seconds)
    {
        var time = Split(seconds);
        return time.Days > 0 ? ToDHMS(time) : ToHMS(seconds);
    }

    public static string ToDHMS(TimeSpan time) => $"{time.Days:D2}d{ToHMS(time)}";

    /// <summary>Like <c>ToDHMS</c>, but leaves out days.</summary>
    public static string ToHMS(float seconds)
    {
        var time = Split(seconds);
        return time.Hours > 0 ? ToHMS(time) : time.Minutes > 0 ? $"{time.Minutes:D2}m{time.Seconds:D2}s" : $"{time.Seconds:D2}s";
    }

    public static string ToHMS(TimeSpan time) => $"{time.Hours:D2}h{time.Minutes:D2}m{time.Seconds:D2}s";

    /// <summary>Writes a time as on a clock: "04:37", or "01:04:37" from an hour on.</summary>
    public static string ToSimpleTimer(float seconds)
    {
        var time = Split(seconds);
        return time.Hours > 0 ? $"{time.Hours:D2}:{time.Minutes:D2}:{time.Seconds:D2}" : $"{time.Minutes:D2}:{time.Seconds:D2}";
    }

    /// <summary>"1234567" with three digits: "1.23M".</summary>
    public static string? ShortNumber(string? text, int maxDigitToShow) => ShortNumber(text, Thousands, 3, maxDigitToShow);
    public static string? ShortNumberHC(string? text, int maxDigitToShow) => ShortNumber(text, 3, maxDigitToShow);

    public static string? ShortNumber(string? text, int placeValue, int maxDigitToShow) =>
        ShortNumber(text, Letters, placeValue, maxDigitToShow);

    public static string? ShortNumber(string? text, IReadOnlyList<string>? suffixes, int placeValue, int maxDigitToShow)
    {
        if (string.IsNullOrEmpty(text)) return text;
        if (text[0] == '-') return "-" + ShortNumber(text[1..], suffixes, placeValue, maxDigitToShow);
        if (suffixes is not { Count: > 0 }) suffixes = Thousands;

        placeValue = Math.Max(placeValue, 1);
        var groups = (text.Length - 1) / placeValue;
        if (maxDigitToShow >= text.Length || groups < 1) return text;
        var value = double.Parse(text, CultureInfo.InvariantCulture) / Math.Pow(1000, groups);
        var decimals = Math.Max(0, maxDigitToShow - 1) % placeValue;
        var written = value.ToString($"F{decimals}", CultureInfo.InvariantCulture);
        if (written.Contains('.')) written = written.TrimEnd('0').TrimEnd('.');
        return written + SuffixBuilder(suffixes, groups - 1);
    }

    /// <summary>Names the suffix with this index. After the last suffix, two are combined, as in the columns of a table: after Z comes AA.</summary>
    public static string SuffixBuilder(IReadOnlyList<string> suffixes, int index)
    {
        if (index < 0) throw new ArgumentException("Index must be non-negative.", nameof(index));
        var name = "";
        for (; index >= 0; index = index / suffixes.Count - 1) name = suffixes[index % suffixes.Count] + name;
        return name;
    }

    /// <summary>1234 is "1.2k". Numbers from 999 on are shortened.</summary>
    public static string ConvertFloat(float score)
    {
        var place = 0;
        for (; place < Scores.Length - 1 && score >= 999; place++) score = MathF.Floor(score / 100) / 10;
        return (score % 1 == 0 ? $"{score:F0}" : $"{score:F1}") + Scores[place];
    }

    /// <summary>Separates groups of three digits: "1 234 567".</summary>
    public static string SpaceNumber(long number) => number.ToString("#,0", CultureInfo.InvariantCulture).Replace(',', ' ');
    public static string SpaceNumber(string number) => SpaceNumber(long.Parse(number, CultureInfo.InvariantCulture));

    public static char GetRandomLetter() => (char)('A' + Draskel.Engine.ClientRandom.Next(0, 26));
    public static bool IsDigit(this char c) => char.IsAsciiDigit(c);

    public static string Bold(this string str) => $"<b>{str}</b>";
    public static string Italic(this string str) => $"<i>{str}</i>";
    public static string Color(this string str, string clr) => $"<color={clr}>{str}</color>";
    public static string Size(this string str, int size) => $"<size={size}>{str}</size>";
    public static void LogSuccess(string message, Node? about = null) => Log.Info(message.Color("green"), about);
    public static string ToHexadecimal(this Color color) => $"#{color.R:X2}{color.G:X2}{color.B:X2}";

    /// <summary>Whether this game is newer than <c>version</c>. False for the same version. 1.2.0 counts as newer than 1.2.</summary>
    public static bool IsApplicationVersionMoreRecentThan(string version)
    {
        var (own, other) = (Numbers(Device.Version), Numbers(version));
        for (var i = 0; i < own.Length; i++)
            if (i >= other.Length || own[i] != other[i]) return i >= other.Length || own[i] > other[i];
        return false;
    }

    /// <summary>Whether the first version is lower than the second one, or equal to it. 1.2 equals 1.2.0.</summary>
    public static bool IsVersionLower(string inputVersion, string compareVersion)
    {
        var (input, other) = (Numbers(inputVersion), Numbers(compareVersion));
        for (var i = 0; i < Math.Max(input.Length, other.Length); i++)
        {
            var (a, b) = (input.ElementAtOrDefault(i), other.ElementAtOrDefault(i));
            if (a != b) return a < b;
        }
        return true;
    }

    public static string SetWordNormal(string text) =>
        text.ToLowerInvariant().Replace("the", "").Replace("-", "").Replace("&", "").Replace("\"", " ").Replace(" ", "");

    /// <summary>How alike two names are, in percent. Names that have little in common may get less than 0.</summary>
    public static float PercentageWordSame(string? txt1, string? txt2)
    {
        if (string.IsNullOrEmpty(txt1) || string.IsNullOrEmpty(txt2)) return 0;
        var (one, other) = (SetWordNormal(txt1), SetWordNormal(txt2));
        return other.Length == 0 ? 0 : 100 - 100 * Distance(one, other) / other.Length;
    }

    /// <summary>How alike <c>txt2</c> and <c>wordToCut</c> are, in percent. If that is less than <c>percentAccepted</c>, <c>txt2</c> is compared with each
    /// word of <c>wordToCut</c>, until one is alike enough. If none is, the last word's result counts.</summary>
    public static float CheckWordPerWords(string? txt2, string? wordToCut, float percentAccepted)
    {
        if (string.IsNullOrEmpty(txt2) || string.IsNullOrEmpty(wordToCut)) return 0;
        var alike = PercentageWordSame(txt2, wordToCut);
        foreach (var word in wordToCut.Split(' ', ','))
        {
            if (alike >= percentAccepted) break;
            alike = PercentageWordSame(txt2, word);
        }
        return alike;
    }

    private static TimeSpan Split(float seconds) => TimeSpan.FromMilliseconds((long)Math.Round(seconds * 1000d, MidpointRounding.AwayFromZero));
    private static int[] Numbers(string version) => [.. version.Split('.').Select(part => int.Parse(part, CultureInfo.InvariantCulture))];
    private static IEnumerable<string> Doubles(char first) => Enumerable.Range('a', 26).Select(second => $"{first}{(char)second}");

    /// <summary>How many letters have to be added, removed or changed to make one text the other.</summary>
    private static int Distance(string one, string other)
    {
        var row = Enumerable.Range(0, other.Length + 1).ToArray();
        foreach (var letter in one)
        {
            var corner = row[0]++;
            for (var i = 1; i <= other.Length; i++)
            {
                var changed = corner + (letter == other[i - 1] ? 0 : 1);
                corner = row[i];
                row[i] = Math.Min(Math.Min(row[i], row[i - 1]) + 1, changed);
            }
        }
        return row[^1];
    }
}
