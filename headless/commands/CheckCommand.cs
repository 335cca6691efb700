/*
 * Reads the rule content and lets ContentProblemReport print its problems and choose the exit
 * code; the text passed along reminds the reader that content/client was left out.
 */
using System.ComponentModel;
using Draskel.Accounts;
using Spectre.Console.Cli;

namespace Draskel.Headless.Commands;

[Description("Reads all designers' data but content/client, and tells every mistake with its place and its cure.")]
internal sealed class CheckCommand : Command<EmptyCommandSettings>
{
    public override int Execute(CommandContext context, EmptyCommandSettings settings, CancellationToken cancellation) =>
        ContentProblemReport.Print(RuleContext.ReadContent(), [], "; content/client wasn't read: ./play check does that too");
}
