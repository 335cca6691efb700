using Draskel.Engine.Figures;

namespace Draskel.Client;

/// <summary>Holds the looks that the player has chosen. The character at home takes them on. From there, they are saved and taken into the next raid.</summary>
public sealed class PlayerCosmeticManager : Manager<PlayerCosmeticManager>
{
    public static Notice OnPlayerCustomized { get; } = new();

    /// <summary>True: a woman.</summary>
    public bool CurrentlySelectedGender { get; private set; }
    public int CurrentlySelectedSkinToneIndex { get; private set; }
    public int CurrentlySelectedHairColorIndex { get; private set; }
    public int CurrentlySelectedHairStyleIndex { get; private set; }

    /// <summary>True: the helmet is hidden.</summary>
    public bool CurrentlySelectedHelmetVisibility { get; private set; }

    public void SetGender(bool value)
    {
        CurrentlySelectedGender = value;
        SendUpdateCommand();
    }

    public void SetSkinTone(int index)
    {
        CurrentlySelectedSkinToneIndex = index;
        SendUpdateCommand();
    }

    public void SetHairColor(int index)
    {
        CurrentlySelectedHairColorIndex = index;
        SendUpdateCommand();
    }

    public void SetHairStyle(int index)
    {
        CurrentlySelectedHairStyleIndex = index;
        SendUpdateCommand();
    }

    public void SetHelmetVisibility()
    {
        CurrentlySelectedHelmetVisibility = !CurrentlySelectedHelmetVisibility;
        SendUpdateCommand();
    }

    public void IncrementSkinToneIndex() => SetSkinTone(Next(CurrentlySelectedSkinToneIndex, CharacterAppearance.SkinTones.Length));
    public void DecrementSkinToneIndex() => SetSkinTone(Previous(CurrentlySelectedSkinToneIndex, CharacterAppearance.SkinTones.Length));
    public void IncrementHairColorIndex() => SetHairColor(Next(CurrentlySelectedHairColorIndex, CharacterAppearance.HairColors.Length));
    public void DecrementHairColorIndex() => SetHairColor(Previous(CurrentlySelectedHairColorIndex, CharacterAppearance.HairColors.Length));
    public void IncrementHairStyleIndex() => SetHairStyle(Next(CurrentlySelectedHairStyleIndex, CharacterAppearance.Heads));
    public void DecrementHairStyleIndex() => SetHairStyle(Previous(CurrentlySelectedHairStyleIndex, CharacterAppearance.Heads));

    public void SendUpdateCommand()
    {
        OnPlayerCustomized.Raise();
        MultiplayerManager.Send(new UpdatePlayerCosmeticsCommand
        {
            Gender = CurrentlySelectedGender,
            HideHelmet = CurrentlySelectedHelmetVisibility,
            SkinToneIndex = CurrentlySelectedSkinToneIndex,
            HairColorIndex = CurrentlySelectedHairColorIndex,
            HairStyleIndex = CurrentlySelectedHairStyleIndex,
        });
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        SaveManager.OnLoad.Subscribe(this, _ => Take());
    }

    /// <summary>Reads the saved looks now, since the save may have been loaded before this manager could subscribe.</summary>
    protected override void OnStarted() => Take();

    private void Take()
    {
        if (PlayerDataManager.Instance is not { CosmeticInfo: var saved }) return;
        CurrentlySelectedGender = saved.Gender;
        CurrentlySelectedHelmetVisibility = saved.HideHelmet;
        CurrentlySelectedSkinToneIndex = saved.SkinToneIndex;
        CurrentlySelectedHairColorIndex = saved.HairColorIndex;
        CurrentlySelectedHairStyleIndex = saved.HairStyleIndex;
    }

    private static int Next(int index, int count) => index + 1 >= count ? 0 : index + 1;
    private static int Previous(int index, int count) => index - 1 < 0 ? count - 1 : index - 1;
}
