namespace Draskel.Lockstep;

/// Data with traps that its types can't rule out. Any class or struct inside an asset may have them.
public interface IChecked
{
    /// Called when all assets are there, unless the asset's file can't be read as it stands.
    void Check(CheckReport report);
}

/// Takes what is wrong with one part of an asset.
public sealed class CheckReport
{
    private readonly Action<string, string> _problem;

    internal CheckReport(Asset asset, AssetDatabase assets, Action<string, string> problem)
    {
        Asset = asset;
        Assets = assets;
        _problem = problem;
    }

    /// The asset that the part belongs to.
    public Asset Asset { get; }

    public AssetDatabase Assets { get; }

    /// Says what the designer has to do: `report.Problem(nameof(Interval), "is 0: a wave would come in every tick. Write 1 or more.")`.
    public void Problem(string field, string text) => _problem(field, text);
}
