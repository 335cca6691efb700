namespace Draskel.Lockstep;

/// <summary>Helps with misspelt names.</summary>
public static class NameSuggestions
{
    /// <summary>The end of an error message, such as <c> Did you mean "rifle"?</c>. If no known name is similar, it lists all of them. Empty: there are more
    /// than <c>most</c>, or none.</summary>
    public static string Suggest(string wrong, IEnumerable<string> known, int most = 20)
    {
        var all = known.Distinct().ToArray();
        var closest = all.MinBy(name => Distance(wrong, name));
        if (closest != null && Distance(wrong, closest) <= Math.Max(1, wrong.Length / 3)) return $" Did you mean \"{closest}\"?";
        return all.Length > 0 && all.Length <= most ? $" It can be {string.Join(", ", all)}." : "";
    }

    /// <summary>How many letters have to be changed, added or removed. Capitals count like small letters.</summary>
    private static int Distance(string a, string b)
    {
        var row = Enumerable.Range(0, b.Length + 1).ToArray();
        for (var i = 1; i <= a.Length; i++)
        {
            var corner = row[0];
            row[0] = i;
            for (var j = 1; j <= b.Length; j++)
            {
                var same = char.ToLowerInvariant(a[i - 1]) == char.ToLowerInvariant(b[j - 1]);
                var changed = corner + (same ? 0 : 1);
                corner = row[j];
                row[j] = Math.Min(Math.Min(row[j], row[j - 1]) + 1, changed);
            }
        }

        return row[b.Length];
    }
}
