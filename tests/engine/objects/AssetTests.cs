namespace Draskel.Engine.Tests;

public class AssetTests : FrameTest
{
    private readonly string _usual = Content.Folder, _folder = Directory.CreateTempSubdirectory("draskel").FullName;

    public AssetTests() => Content.Folder = _folder;

    public override void Dispose()
    {
        base.Dispose();
        Content.Folder = _usual;
        Directory.Delete(_folder, true);
    }

    [Fact]
    public void Values_are_read_from_wherever_they_lie_and_only_once()
    {
        Write("Prices", """{ "save": 7000000000000000001, "kind": "Gold", /* a tenth */ "share": 0.1 }""");
        var prices = Content.Asset<Prices>("Prices");
        Assert.Equal((7000000000000000001, Coin.Gold, .1f), (prices.Save, prices.Kind, prices.Share));
        Assert.Same(prices, Content.Asset<Prices>("Prices"));
    }

    [Theory]
    [InlineData("misspelt", """{ "save": 1, "knid": "Gold" }""", "knid")]
    [InlineData("missing", """{ "kind": "Gold" }""", "save")]
    [InlineData("doubled", """{ "save": 1, "save": 2 }""", "save")]
    [InlineData("unknown", """{ "save": 1, "kind": "Tin" }""", "kind")]
    public void A_fault_names_its_file_and_its_field(string name, string text, string field)
    {
        Write(name, text);
        var error = Assert.Throws<InvalidDataException>(() => Content.Asset<Prices>(name));
        Assert.Contains($"shop/{name}.json", error.Message);
        Assert.Contains(field, error.Message);
    }

    private void Write(string name, string text) =>
        File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(_folder, "shop")).FullName, name + ".json"), text);

    public enum Coin { None, Gold }

    public sealed class Prices
    {
        public required long Save;
        public Coin Kind;
        public float Share;
    }
}
