namespace Draskel.Client;

/// <summary>Lets a model flash when it is hit. Flashes are measured in drawn frames, so that a slow computer shows them, too. A hit allocates
/// nothing.</summary>
public sealed class Flickerer : Component
{
    private static readonly Material Flash = new() { Blend = Blend.Unlit }, Ours = new() { Blend = Blend.UnlitOurs };

    private readonly Dictionary<Renderer, Material[]> _materialDictionary = [];
    private readonly Material[] _flashing = [Flash];
    private bool _initialized;
    private int _framesShown, _framesInAll;

    public required MaterialController MaterialController { get; init; }
    public bool InitializeOnAwake { get; init; } = true;
    public int FlickerTimes { get; init; } = 2;

    /// <summary>How many frames one flash takes, and also the pause after it.</summary>
    public int FlickerFrameCount { get; init; } = 3;
    public Material FlickerMaterial { get => _flashing[0]; private set => _flashing[0] = value; }

    public void Initialize()
    {
        if (_initialized) return;
        _initialized = true;
        SetNewMatFlicker();
    }

    /// <summary>Remembers the renderers' present materials, to which they return after a flash.</summary>
    public void SetNewMatFlicker()
    {
        foreach (var (renderer, own) in _materialDictionary)
            if (renderer.SharedMaterials is [var worn] && worn == FlickerMaterial) renderer.SharedMaterials = own;
        _materialDictionary.Clear();
        foreach (var renderer in MaterialController.GetRenderers()) _materialDictionary[renderer] = renderer.SharedMaterials;
    }

    /// <summary>Starts to flash. If the model still flashes, it starts again.</summary>
    public void Flicker(bool isOurs = false)
    {
        Reset();
        FlickerMaterial = isOurs ? Ours : Flash;
        _framesShown = 0;
        _framesInAll = 2 * FlickerTimes * FlickerFrameCount;
        if (_framesInAll > 0) SetFlicker();
    }

    public void SetFlicker()
    {
        foreach (var renderer in MaterialController.GetRenderers()) MaterialController.SetSharedMaterials(renderer, _flashing);
    }

    public void Reset()
    {
        foreach (var (renderer, own) in _materialDictionary) renderer.SharedMaterials = own;
    }

    /// <summary>Ends the present flash and all that would follow it.</summary>
    public void HardReset()
    {
        _framesInAll = 0;
        Reset();
    }

    protected override void OnCreated()
    {
        if (InitializeOnAwake) Initialize();
    }

    protected override void OnDisabled() => HardReset();

    protected override void OnLateFrame()
    {
        if (_framesShown >= _framesInAll) return;
        var (phase, within) = Math.DivRem(_framesShown++, FlickerFrameCount);
        if (within > 0) return;
        if (phase % 2 == 0) SetFlicker();
        else Reset();
    }
}

/// <summary>Lets a model flash ever faster, because it is about to explode.</summary>
public sealed class FlickererAccelerator : Component
{
    public float StartingDelay { get; init; } = .5f;
    public float DelayReductionFactor { get; init; } = .75f;
    public required Flickerer Flickerer { get; init; }

    protected override void OnStarted() => Run(RecursiveFlickering(StartingDelay));

    private IEnumerator<Wait> RecursiveFlickering(float delay)
    {
        for (; ; delay *= DelayReductionFactor)
        {
            Flickerer.Flicker();
            yield return Wait.Seconds(delay);
        }
    }
}
