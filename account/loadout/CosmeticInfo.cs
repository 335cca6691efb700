using System.Text.Json.Nodes;
using System.Text.Json.Serialization;

namespace Draskel.Accounts;

/// <summary>What the player looks like. Squad members send it to each other as JSON, so the names in quotes must not change.</summary>
public sealed class CosmeticInfo
{
    [JsonPropertyName("gender")] public bool Gender;
    [JsonPropertyName("hideHelmet")] public bool HideHelmet;
    [JsonPropertyName("skinToneIndex")] public int SkinToneIndex;
    [JsonPropertyName("hairColorIndex")] public int HairColorIndex;
    [JsonPropertyName("hairStyleIndex")] public int HairStyleIndex;

    public CosmeticInfo() { }

    public CosmeticInfo(EntityHandle entity, Frame frame)
    {
        var look = frame.Ref<PlayerCharacter>(entity);
        Gender = look.Gender;
        HideHelmet = look.HideHelmet;
        SkinToneIndex = look.SkinToneIndex;
        HairColorIndex = look.HairColorIndex;
        HairStyleIndex = look.HairStyleIndex;
    }

    public JsonObject ToSave() => new()
    {
        ["gender"] = Gender, ["skinToneIndex"] = SkinToneIndex, ["hairColorIndex"] = HairColorIndex,
        ["hairStyleIndex"] = HairStyleIndex, ["hideHelmet"] = HideHelmet,
    };

    public void FromSave(JsonObject saved)
    {
        Gender = (bool?)saved["gender"] ?? false;
        HideHelmet = (bool?)saved["hideHelmet"] ?? false;
        SkinToneIndex = (int?)saved["skinToneIndex"] ?? 0;
        HairColorIndex = (int?)saved["hairColorIndex"] ?? 0;
        HairStyleIndex = (int?)saved["hairStyleIndex"] ?? 0;
    }
}
