using System.Globalization;
using System.Reflection;

namespace Draskel.Accounts;

/// <summary>A call that designers write into their data: "Tutorial.SetIndexStory FirstRaid", or with "@1 " in front to make it a second later.
/// Events in the data are lists of these texts. Each class with such a list checks it with <c>Check</c>.</summary>
public sealed record StoryCall(float Delay, MethodInfo Operation, object[] Arguments)
{
    private static readonly OrderedDictionary<string, Type> Targets = new()
    {
        ["Tutorial"] = typeof(ITutorialCalls), ["Ftue"] = typeof(IFtueCalls), ["Gates"] = typeof(IGateCalls),
    };

    /// <summary>Reports each call that can't be made as a problem of that field.</summary>
    public static void Check(CheckReport report, string field, string[] calls)
    {
        foreach (var call in calls)
        {
            if (!TryRead(call, report.Assets, out _, out var problem)) report.Problem(field, $"has \"{call}\": {problem}");
        }
    }

    /// <summary>Reads a call. Throws if the call can't be made, which <c>Check</c> reports when the designers' data is loaded.</summary>
    public static StoryCall Read(string text, AssetDatabase assets) =>
        TryRead(text, assets, out var call, out var problem) ? call! : throw new FormatException($"\"{text}\": {problem}");

    public static bool TryRead(string text, AssetDatabase assets, out StoryCall? call, out string problem)
    {
        call = null;
        var delay = 0f;
        var rest = text;
        if (text.StartsWith('@') && (!TryCut(text[1..], ' ', out var seconds, out rest) || !TryNumber(seconds, out delay)))
            return Refuse("after @ come seconds and a blank, as in \"@0.5 Tutorial.ForceSave\".", out problem);

        TryCut(rest, ' ', out var name, out var argument);
        if (!TryCut(name, '.', out var target, out var operation) || !Targets.TryGetValue(target, out var type))
            return Refuse($"it has to begin with {string.Join(" or ", Targets.Keys.Select(known => $"\"{known}.\""))}.", out problem);
        if (type.GetMethod(operation) is not { } method)
            return Refuse($"{target} has no {operation}.{NameSuggestions.Suggest(operation, type.GetMethods().Select(known => known.Name))}", out problem);

        if (method.GetParameters() is not [var parameter])
        {
            call = new(delay, method, []);
            problem = argument.Length == 0 ? "" : $"{operation} takes nothing. Leave \"{argument}\" out.";
            return problem == "";
        }

        if (ReadArgument(argument, parameter, assets, out problem) is not { } value) return false;
        call = new(delay, method, [value]);
        return true;
    }

    private static object? ReadArgument(string text, ParameterInfo parameter, AssetDatabase assets, out string problem)
    {
        problem = "";
        if (parameter.IsDefined(typeof(ChapterAttribute)))
        {
            if (Enum.TryParse(text, out Chapter chapter)) return (int)chapter;
            problem = $"there is no chapter \"{text}\".{NameSuggestions.Suggest(text, Enum.GetNames<Chapter>())}";
            return null;
        }

        object? value = parameter.ParameterType switch
        {
            var type when type == typeof(int) => int.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out var number) ? number : null,
            var type when type == typeof(float) => TryNumber(text, out var number) ? number : null,
            var type when type == typeof(bool) => bool.TryParse(text, out var isOn) ? isOn : null,
            var type when type.IsAssignableTo(typeof(Asset)) => assets.Find<Asset>(text) is { } asset && type.IsInstanceOfType(asset) ? asset : null,
            _ => text.Length > 0 ? text : null,
        };
        if (value == null) problem = $"{parameter.Name} has to be {Describe(parameter.ParameterType)}.";
        if (value is not string name || parameter.GetCustomAttribute<KnownNameAttribute>() is not { } names) return value;

        var known = names.All(assets).ToArray();
        if (known.Contains(name)) return name;
        problem = $"there is no {parameter.Name} \"{name}\".{NameSuggestions.Suggest(name, known)}";
        return null;
    }

    private static string Describe(Type type) => type == typeof(int) ? "a whole number from 0 on"
        : type == typeof(float) ? "a number"
        : type == typeof(bool) ? "true or false"
        : type == typeof(string) ? "a text"
        : $"the name of {type.Name}";

    private static bool TryNumber(string text, out float number) =>
        float.TryParse(text, NumberStyles.AllowDecimalPoint, CultureInfo.InvariantCulture, out number);

    private static bool TryCut(string text, char at, out string before, out string after)
    {
        var cut = text.IndexOf(at);
        (before, after) = cut < 0 ? (text, "") : (text[..cut], text[(cut + 1)..]);
        return cut >= 0;
    }

    private static bool Refuse(string reason, out string problem)
    {
        problem = reason;
        return false;
    }
}

/// <summary>Marks a text parameter that has to be one of the names in <c>All</c>.</summary>
[AttributeUsage(AttributeTargets.Parameter)]
public abstract class KnownNameAttribute : Attribute
{
    public abstract IEnumerable<string> All(AssetDatabase assets);
}

/// <summary>Marks a parameter that is the id of a raid. Saves hold the same ids.</summary>
public sealed class RaidIdAttribute : KnownNameAttribute
{
    public override IEnumerable<string> All(AssetDatabase assets) => assets.All.OfType<PlayData>().Select(raid => raid.RaidId);
}

/// <summary>Marks a parameter that names a point on one of the maps.</summary>
public sealed class MapPointAttribute : KnownNameAttribute
{
    public override IEnumerable<string> All(AssetDatabase assets) =>
        assets.All.OfType<MapDefinition>().SelectMany(map => map.Points).Select(point => point.Name);
}

/// <summary>Marks a parameter that names a gate on one of the maps.</summary>
public sealed class GateNameAttribute : KnownNameAttribute
{
    public override IEnumerable<string> All(AssetDatabase assets) =>
        assets.All.OfType<MapDefinition>().SelectMany(map => map.Gates).Select(gate => gate.Name);
}

/// <summary>Marks a parameter that is the id of an upgrade on the player's own track.</summary>
public sealed class SkillIdAttribute : KnownNameAttribute
{
    public override IEnumerable<string> All(AssetDatabase assets) =>
        assets.All.OfType<SkillTreeLinear>().SelectMany(track => track.All).Select(upgrade => upgrade.IdUpgrade);
}
