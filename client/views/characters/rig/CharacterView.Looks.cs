using Draskel.Engine.Figures;

namespace Draskel.Client;

// The figure's looks. A figure is one mesh that includes its colours, so each look has its own mesh, which all characters with this look share.
public sealed partial class CharacterView
{
    private const string DefaultOutfit = "scout";

    private bool _gender, _hideHelmet;
    private int _skinToneIndex, _hairColorIndex, _hairStyleIndex;

    /// <summary>The figure has a new mesh.</summary>
    public Notice OnOutfitViewChangedEvent { get; } = new();

    /// <summary>True: a woman.</summary>
    public bool Gender { get => _gender; set => Change(ref _gender, value); }
    public bool HideHelmet { get => _hideHelmet; set => Change(ref _hideHelmet, value); }
    public int SkinToneIndex { get => _skinToneIndex; set => Change(ref _skinToneIndex, value); }
    public int HairColorIndex { get => _hairColorIndex; set => Change(ref _hairColorIndex, value); }
    public int HairStyleIndex { get => _hairStyleIndex; set => Change(ref _hairStyleIndex, value); }
    public OutfitView? OutfitView { get; set => Change(ref field, value); }

    /// <summary>The character is in another team than the local player.</summary>
    public bool IsRival { get; set => Change(ref field, value); }

    /// <summary>The look, as the engine takes it. The numbers come from other players' games, so a number that is out of range is replaced by the nearest valid
    /// one.</summary>
    private CharacterAppearance Look => new()
    {
        Gender = _gender ? Engine.Figures.Gender.Woman : Engine.Figures.Gender.Man,
        SkinTone = Math.Clamp(_skinToneIndex, 0, CharacterAppearance.SkinTones.Length - 1),
        HairColor = Math.Clamp(_hairColorIndex, 0, CharacterAppearance.HairColors.Length - 1),
        Head = Math.Clamp(_hairStyleIndex, 0, CharacterAppearance.Heads - 1),
        Outfit = OutfitView?.Outfit ?? DefaultOutfit,
        ShowHeadgear = !_hideHelmet || OutfitView is { ForceHelmet: true },
        IsRival = IsRival,
    };

    /// <summary>Sets all five values at once, so that only one mesh is built.</summary>
    public void SetLooks(bool gender, int skinTone, int hairColor, int hairStyle, bool hideHelmet)
    {
        var wanted = (gender, skinTone, hairColor, hairStyle, hideHelmet);
        if (wanted == (_gender, _skinToneIndex, _hairColorIndex, _hairStyleIndex, _hideHelmet)) return;
        (_gender, _skinToneIndex, _hairColorIndex, _hairStyleIndex, _hideHelmet) = wanted;
        Dress();
    }

    private void Change<T>(ref T known, T value)
    {
        if (EqualityComparer<T>.Default.Equals(known, value)) return;
        known = value;
        Dress();
    }

    private void Dress()
    {
        if (_figure != null) return;
        var look = Look;
        _skeleton.Fit(SkinnedMeshRenderer.Mesh = Mesh.OfCharacter(look));
        HeadController.SetSkinTone(CharacterAppearance.SkinTones[look.SkinTone]);
        OnOutfitViewChangedEvent.Raise();
    }
}
