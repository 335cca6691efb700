using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// <summary>What the player looks like.</summary>
public sealed class CosmeticInfo
{
    public bool gender, hideHelmet;
    public int skinToneIndex, hairColorIndex, hairStyleIndex;

    public CosmeticInfo() { }

    public CosmeticInfo(EntityHandle entity, Frame frame)
    {
        var look = frame.Ref<PlayerCharacter>(entity);
        gender = look.Gender;
        hideHelmet = look.HideHelmet;
        skinToneIndex = look.SkinToneIndex;
        hairColorIndex = look.HairColorIndex;
        hairStyleIndex = look.HairStyleIndex;
    }

    public JsonObject ToSave() => new()
    {
        ["gender"] = gender, ["skinToneIndex"] = skinToneIndex, ["hairColorIndex"] = hairColorIndex,
        ["hairStyleIndex"] = hairStyleIndex, ["hideHelmet"] = hideHelmet,
    };

    public void FromSave(JsonObject saved)
    {
        gender = (bool?)saved["gender"] ?? false;
        hideHelmet = (bool?)saved["hideHelmet"] ?? false;
        skinToneIndex = (int?)saved["skinToneIndex"] ?? 0;
        hairColorIndex = (int?)saved["hairColorIndex"] ?? 0;
        hairStyleIndex = (int?)saved["hairStyleIndex"] ?? 0;
    }
}
