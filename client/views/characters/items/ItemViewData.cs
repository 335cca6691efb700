namespace Draskel.Client;

/// <summary>What designers say about the view of one item: a row of itemViews.json, under the id of the item's config.</summary>
public sealed record ItemViewData
{
    /// <summary>The name of the view's class.</summary>
    public required string View { get; init; }
    public required string Name { get; init; }
    public required string Description { get; init; }

    /// <summary>Null: the model has the item's id.</summary>
    public string? Model { get; init; }
    public bool HideOnStash { get; init; }
    public bool IsDroppable { get; init; } = true;

    /// <summary>Which clothes an outfit shows: the id in the <c>[Outfit]</c> mark of the method that builds them.</summary>
    public string Outfit { get; init; } = "";

    /// <summary>The outfit's headgear is shown even if the player hides helmets.</summary>
    public bool ForceHelmet { get; init; }
    public WeaponViewData Weapon { get; init; } = new();
    public GadgetSounds Sounds { get; init; } = new();
}

public enum WeaponGrip { TwoHanded, Pistol, Melee, PartOfOwner }

public sealed record WeaponViewData
{
    /// <summary>How the weapon is held. <c>PartOfOwner</c>: the owner's figure includes the weapon, so the view shows only its effects.</summary>
    public WeaponGrip Grip { get; init; }

    /// <summary>How far a shot of the local player pushes the camera.</summary>
    public float Kick { get; init; }
    public WeaponView.BulletsEmissionEffectMode BulletsEmissionEffectMode { get; init; } = WeaponView.BulletsEmissionEffectMode.OnFire;
    public WeaponView.FireSoundEffectMode FireSoundEffectMode { get; init; }
    public HitScanWeaponView.TrailFadeOutBehaviour TrailFadeOutBehaviour { get; init; }

    public Clip[] AnticipationAudioClips { get; init; } = [];
    public Clip[] ActionStartAudioClips { get; init; } = [];
    public Clip[] ActionAudioClips { get; init; } = [];

    /// <summary>Heard while the weapon fires, unless <c>FireSoundEffectMode</c> is <c>Discrete</c>.</summary>
    public Clip[] ActionLoopAudioClips { get; init; } = [];
    public Clip[] ActionStopAudioClips { get; init; } = [];
    public Clip[] ReloadingStartAudioClips { get; init; } = [];
    public Clip[] ReloadingEndAudioClips { get; init; } = [];
    public Clip[] OverheatingStartAudioClips { get; init; } = [];
    public Clip[] OverheatingEndAudioClips { get; init; } = [];
    public Clip[] CoolingStartAudioClips { get; init; } = [];
    public Clip[] CoolingAudioClips { get; init; } = [];
    public Clip[] CoolingEndAudioClips { get; init; } = [];
}

/// <summary>The sounds of a quick-action item while it is used, and of a passive item when it takes effect.</summary>
public sealed record GadgetSounds
{
    public Clip[] OnStartedAimingAudioClips { get; init; } = [];
    public Clip[] OnStoppedAimingAudioClips { get; init; } = [];
    public Clip[] OnAnticipationAudioClips { get; init; } = [];
    public Clip[] OnUsedAudioClips { get; init; } = [];
    public Clip[] OnActivatedAudioClips { get; init; } = [];
    public Clip[] OnActivatedContinuousAudioClips { get; init; } = [];
    public Clip[] OnDeactivateAudioClips { get; init; } = [];
    public Clip[] OnCancelledAudioClips { get; init; } = [];
    public Clip[] OnRecoveryAudioClips { get; init; } = [];
    public Clip[] OnTriggeredAudioClips { get; init; } = [];
}
