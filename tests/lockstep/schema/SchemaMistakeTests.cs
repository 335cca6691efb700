using Draskel.Lockstep.Generator;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;

namespace Draskel.Lockstep.Tests;

public sealed class SchemaMistakeTests
{
    private static readonly MetadataReference[] References =
        [.. ((string)AppContext.GetData("TRUSTED_PLATFORM_ASSEMBLIES")!).Split(Path.PathSeparator)
            .Select(path => MetadataReference.CreateFromFile(path))];

    /// <summary>The arrow (<c>&lt;-</c>) marks the line at which the mistake must be reported.</summary>
    [Theory]
    [InlineData("[Component] public partial struct A {\n public ushort Size; // <-\n public int Count; }",
        "Add \"private readonly short _gap;\" after Size.")]
    [InlineData("[Record] public partial struct A {\n public Fixed Size;\n public ushort Count; // <-\n }",
        "Add \"private readonly short _gap; private readonly int _gap2;\" after Count.")]
    [InlineData("[Component] public partial struct A {\n public bool IsOpen; // <-\n public byte A1; public short A2; }", "Use Bool32")]
    [InlineData("[Component] public partial struct A {\n public float Size; // <-\n }", "Use Fixed")]
    [InlineData("[Component] public partial struct A {\n public string Name; // <-\n }", "Use QString64 or QString128")]
    [InlineData("[Component] public partial struct A {\n public HeapList<string[]> Names; // <-\n }", "Use HeapList")]
    [InlineData("[Component] public partial struct A {\n public HeapDictionary<int, Fixed> Prices; // <-\n }", "have a gap")]
    [InlineData("[Component] public partial struct A {\n public int Size { get; set; } // <-\n }", "Make Size a field")]
    [InlineData("[Component] public partial struct A {\n public B Inside; // <-\n }\npublic struct B { public int Size; }",
        "Make it a [Record]")]
    [InlineData("public enum B : byte;\n[Component] public partial struct A {\n public B Kind; // <-\n public byte C; public short D; }",
        "32 bits wide")]
    [InlineData("[Component]\npublic struct A { public int Size; } // <-", "partial")]
    [InlineData("[Event(4)] public partial class EventA;\n[Event(4)]\npublic partial class EventB; // <-", "share event number 4")]
    [InlineData("[Command(4, Sender.Alone)] public partial class A;\n[Command(4, Sender.Alone)]\npublic partial class B; // <-", "share command number 4")]
    [InlineData("[Command(4, Sender.Alone)] public partial class A {\n public Exception? Why; // <-\n }", "Exception")]
    [InlineData("[Command(4)]\npublic partial class A; // <-", "Say whose A counts")]
    [InlineData("[Event(4)]\npublic partial class Fallen; // <-", "Rename Fallen to EventFallen")]
    [InlineData("[Signal]\npublic interface ISignalOnA { int OnA(Frame frame); } // <-", "needs exactly one method")]
    [InlineData("[Globals] public partial struct A { public int Size; }\n[Globals]\npublic partial struct B { public int Size; } // <-",
        "one block of globals")]
    public void Mistakes_are_told_at_the_line_that_made_them(string source, string advice)
    {
        var line = source[..source.IndexOf("// <-", StringComparison.Ordinal)].Count(letter => letter == '\n');
        var errors = Compile(source);
        Assert.Contains(errors, error => error.GetMessage().Contains(advice)
            && error.Location.GetMappedLineSpan().StartLinePosition.Line == line);
    }

    [Fact]
    public void A_sound_schema_compiles() => Assert.Empty(Compile("""
        [Component] public partial struct A { public ushort Size; private readonly short _gap; public int Count; public AssetRefB B; public Fixed Sum; }
        public sealed class B : Asset;
        [AssetReference(typeof(B))] public partial struct AssetRefB;
        [Event(0)] public partial class EventA { public A A; public B? B; public int Event; }
        """));

    private static Diagnostic[] Compile(string source)
    {
        var compilation = CSharpCompilation.Create(
            "Game", [CSharpSyntaxTree.ParseText(source), CSharpSyntaxTree.ParseText("global using System; global using Draskel.Lockstep;")],
            References,
            new CSharpCompilationOptions(OutputKind.DynamicallyLinkedLibrary, nullableContextOptions: NullableContextOptions.Enable));
        CSharpGeneratorDriver.Create(new SchemaGenerator()).RunGeneratorsAndUpdateCompilation(compilation, out var whole, out var told);
        return [.. told.Concat(whole.GetDiagnostics()).Where(diagnostic => diagnostic.Severity == DiagnosticSeverity.Error)];
    }
}
