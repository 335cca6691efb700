namespace Draskel.Lockstep;

/// <summary>A piece of designers' data. Shared by all frames of a process and never changed once it is loaded.</summary>
public abstract class Asset
{
    private string _name = "";

    public AssetGuid Id { get; private set; }

    /// <summary>One word, unique in the whole game, by which other assets and code find this one.</summary>
    public string Name
    {
        get => _name;
        set
        {
            _name = value;
            Id = AssetGuid.Of(value);
        }
    }

    /// <summary>Called when all assets have been read. The asset can look up others here, and prepare what raids need fast.</summary>
    public virtual void Loaded(AssetDatabase assets) { }

    public virtual void Disposed() { }

    public override string ToString() => Name;
}
