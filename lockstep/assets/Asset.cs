namespace Draskel.Lockstep;

/// A piece of designers' data. Shared by all frames of a process and never changed once it is loaded.
public abstract class Asset
{
    private string _name = "";

    public AssetGuid Id { get; private set; }

    /// The asset's name is its path: one word for the whole game.
    public string Name
    {
        get => _name;
        set
        {
            _name = value;
            Id = AssetGuid.Of(value);
        }
    }

    /// All assets are there: look up others, and prepare what play needs fast.
    public virtual void Loaded(AssetDatabase assets) { }

    public virtual void Disposed() { }

    public override string ToString() => Name;
}
