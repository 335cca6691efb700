namespace Draskel.Client;

/// <summary>Lets a model flash when it is hit. Flashes are measured in drawn frames, so that a slow computer shows them, too. A hit allocates
/// nothing.</summary>
public sealed class Flickerer : Component
{
    static readonly Material flash = new() { Blend = Blend.Unlit }, ours = new() { Blend = Blend.UnlitOurs };

    readonly Dictionary<Renderer, Material[]> _materialDico = [];
    readonly Material[] flashing = [flash];
    bool _initialized;
    int framesShown, framesInAll;

    public required MaterialController _materialController { get; init; }
    public bool _initializeOnAwake { get; init; } = true;
    public int _flickerTimes { get; init; } = 2;

    /// <summary>How many frames one flash takes, and also the pause after it.</summary>
    public int _flickerFrameCount { get; init; } = 3;
    public Material _flickerMaterial { get => flashing[0]; private set => flashing[0] = value; }

    public void Initialize()
    {
        if (_initialized) return;
        _initialized = true;
        SetNewMatFlicker();
    }

    /// <summary>Remembers the renderers' present materials, to which they return after a flash.</summary>
    public void SetNewMatFlicker()
    {
        foreach (var (renderer, own) in _materialDico)
            if (renderer.SharedMaterials is [var worn] && worn == _flickerMaterial) renderer.SharedMaterials = own;
        _materialDico.Clear();
        foreach (var renderer in _materialController.GetRenderers()) _materialDico[renderer] = renderer.SharedMaterials;
    }

    /// <summary>Starts to flash. If the model still flashes, it starts again.</summary>
    public void Flicker(bool isOurs = false)
    {
        Reset();
        _flickerMaterial = isOurs ? ours : flash;
        framesShown = 0;
        framesInAll = 2 * _flickerTimes * _flickerFrameCount;
        if (framesInAll > 0) SetFlicker();
    }

    public void SetFlicker()
    {
        foreach (var renderer in _materialController.GetRenderers()) _materialController.SetSharedMaterials(renderer, flashing);
    }

    public void Reset()
    {
        foreach (var (renderer, own) in _materialDico) renderer.SharedMaterials = own;
    }

    /// <summary>Ends the present flash and all that would follow it.</summary>
    public void HardReset()
    {
        framesInAll = 0;
        Reset();
    }

    protected override void OnCreated()
    {
        if (_initializeOnAwake) Initialize();
    }

    protected override void OnDisabled() => HardReset();

    protected override void OnLateFrame()
    {
        if (framesShown >= framesInAll) return;
        var (phase, within) = Math.DivRem(framesShown++, _flickerFrameCount);
        if (within > 0) return;
        if (phase % 2 == 0) SetFlicker();
        else Reset();
    }
}

/// <summary>Lets a model flash ever faster, because it is about to explode.</summary>
public sealed class FlickererAccelerator : Component
{
    public float _startingDelay { get; init; } = .5f;
    public float _delayReductionFactor { get; init; } = .75f;
    public required Flickerer _flickerer { get; init; }

    protected override void OnStarted() => Run(RecursiveFlickering(_startingDelay));

    IEnumerator<Wait> RecursiveFlickering(float delay)
    {
        for (; ; delay *= _delayReductionFactor)
        {
            _flickerer.Flicker();
            yield return Wait.Seconds(delay);
        }
    }
}
