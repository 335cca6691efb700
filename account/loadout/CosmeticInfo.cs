using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// What the player looks like.
public sealed class CosmeticInfo
{
    public bool gender, hideHelmet;
    public int skinToneIndex, hairColorIndex, hairStyleIndex;

    public CosmeticInfo() { }

    public CosmeticInfo(EntityHandle entity, Frame frame)
    {
        var look = frame.Ref<PlayerCharacter>(entity);
        (gender, hideHelmet) = (look.Gender, look.HideHelmet);
        (skinToneIndex, hairColorIndex, hairStyleIndex) = (look.SkinToneIndex, look.HairColorIndex, look.HairStyleIndex);
    }

    public JsonObject ToSave() => new()
    {
        ["gender"] = gender, ["skinToneIndex"] = skinToneIndex, ["hairColorIndex"] = hairColorIndex,
        ["hairStyleIndex"] = hairStyleIndex, ["hideHelmet"] = hideHelmet,
    };

    public void FromSave(JsonObject saved)
    {
        (gender, hideHelmet) = ((bool?)saved["gender"] ?? false, (bool?)saved["hideHelmet"] ?? false);
        (skinToneIndex, hairColorIndex) = ((int?)saved["skinToneIndex"] ?? 0, (int?)saved["hairColorIndex"] ?? 0);
        hairStyleIndex = (int?)saved["hairStyleIndex"] ?? 0;
    }
}
