using Draskel.Lockstep.Generator;
using Microsoft.CodeAnalysis.CSharp;

namespace Draskel.Lockstep.Tests;

/// <summary>By this hash, a game and a server notice that they play by different rules.</summary>
public sealed class SourceHashTests
{
    private const string Rule = "static class Coins { const int Seconds = 5; }", Other = "static class Boxes;";

    [Theory]
    [InlineData(Rule, Other, true)]
    [InlineData(Other, Rule, true)]
    [InlineData("// How long they lie.\r\nstatic class Coins\r\n{\r\n    const int Seconds = 5;\r\n}\r\n", Other, true)]
    [InlineData("static class Coins { const int Seconds = 6; }", Other, false)]
    [InlineData(Rule, "", false)]
    public void Only_a_changed_rule_changes_it(string first, string second, bool isSame) =>
        Assert.Equal(isSame, HashOf(first, second) == HashOf(Rule, Other));

    private static string HashOf(params string[] sources)
    {
        var version = CSharpSyntaxTree.ParseText($"// {Guid.NewGuid()}\nclass C{Guid.NewGuid():N};", path: "Game.AssemblyInfo.cs");
        var code = CSharpCompilation.Create("Game", [version, .. sources.Select(static source => CSharpSyntaxTree.ParseText(source, path: "File.cs"))]);
        var run = CSharpGeneratorDriver.Create(new SourceHashGenerator()).RunGenerators(code).GetRunResult();
        return run.GeneratedTrees.Single().ToString();
    }
}
