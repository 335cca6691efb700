using System.Globalization;
using System.Text.Json;
using Spectre.Console;
using Spectre.Console.Cli;

namespace Draskel.Headless.Commands;

/// <summary>The bounds of an option's number. They are checked before the command begins, and so before it opens any file.</summary>
[AttributeUsage(AttributeTargets.Property)]
internal sealed class BetweenAttribute(double least, double most = double.PositiveInfinity) : ParameterValidationAttribute("")
{
    public override ValidationResult Validate(CommandParameterContext context)
    {
        // Null: the option was left out, and the command chooses the number.
        if (context.Value == null) return ValidationResult.Success();
        var value = Convert.ToDouble(context.Value, CultureInfo.InvariantCulture);
        if (value >= least && value <= most) return ValidationResult.Success();

        var option = JsonNamingPolicy.KebabCaseLower.ConvertName(context.Parameter.PropertyName);
        return ValidationResult.Error($"--{option} has to be {least}{(double.IsInfinity(most) ? " or more" : $" to {most}")}.");
    }
}
