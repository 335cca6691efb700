namespace Draskel.Lockstep;

/// <summary>A piece of designers' data. Frames share the object, so it never changes once it is loaded.</summary>
public abstract class Asset
{
    private string _name = "";

    public AssetGuid Id { get; private set; }

    /// <summary>Other assets and code find this one by its name, so no two assets may have the same.</summary>
    public string Name
    {
        get => _name;
        set
        {
            _name = value;
            Id = AssetGuid.Of(value);
        }
    }

    /// <summary>Called when all assets have been read, or when a session adds this one. Here, the asset can look up other assets, and calculate in advance what
    /// raids read often.</summary>
    public virtual void Loaded(AssetDatabase assets) { }

    public virtual void Disposed() { }

    public override string ToString() => Name;
}
