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
    private readonly Action<Asset, string, string, string> _problemIn;

    internal CheckReport(Asset asset, AssetDatabase assets, Action<string, string> problem, Action<Asset, string, string, string> problemIn)
    {
        Asset = asset;
        Assets = assets;
        _problem = problem;
        _problemIn = problemIn;
    }

    /// The asset that the part belongs to.
    public Asset Asset { get; }

    public AssetDatabase Assets { get; }

    /// Says what the designer has to do: `report.Problem(nameof(Interval), "is 0: a wave would come in every tick. Write 1 or more.")`.
    public void Problem(string field, string text) => _problem(field, text);

    /// What is wrong in another asset, where these words of its file say the line. However often it is found, it is told once.
    public void ProblemIn(Asset other, string atFault, string field, string text) => _problemIn(other, atFault, field, text);
}
