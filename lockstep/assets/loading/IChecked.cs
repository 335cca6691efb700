namespace Draskel.Lockstep;

/// <summary>Designers' data that checks itself for mistakes that its types don't rule out. Any class or struct inside an asset may implement it.</summary>
public interface IChecked
{
    /// <summary>Called when all assets have been read. If there were problems in reading this asset, it isn't called.</summary>
    void Check(CheckReport report);
}

/// <summary>Collects the problems that an <c>IChecked</c> finds in its part of an asset.</summary>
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

    /// <summary>The asset that is being checked, or that contains the checked object.</summary>
    public Asset Asset { get; }

    public AssetDatabase Assets { get; }

    /// <summary>Says what the designer has to do: <c>report.Problem(nameof(Interval), "is 0: a wave would come in every tick. Write 1 or more.")</c>.</summary>
    public void Problem(string field, string text) => _problem(field, text);

    /// <summary>Reports a problem in another asset, at the line in which the text <c>atFault</c> stands. If several assets report the same problem, it is shown
    /// once.</summary>
    public void ProblemIn(Asset other, string atFault, string field, string text) => _problemIn(other, atFault, field, text);
}
