namespace Draskel.Lockstep;

/// A piece of designers' data. Shared by all frames of a process and never changed once it is loaded.
public abstract class Asset
{
    private string _name = "";

    public AssetGuid Id { get; private set; }

    /// One word, unique in the whole game, by which other assets and code find this one.
    public string Name
    {
        get => _name;
        set
        {
            _name = value;
            Id = AssetGuid.Of(value);
        }
    }

    /// Called once all assets are there: to look up others, and to prepare what raids need fast.
    public virtual void Loaded(AssetDatabase assets) { }

    public virtual void Disposed() { }

    public override string ToString() => Name;
}
