namespace Draskel.Client;

/// <summary>Tells each new session who the player is and what he brings along.</summary>
public sealed class CustomCallbacks : SessionCallbacks
{
    public AssetRefEntityPrototype CharacterPrototype { get; init; } = AssetGuid.Of("player");

    protected override void OnGameStarted(Game game)
    {
        PlayerDataManager.Instance!.Enter(game);
        foreach (var slot in game.LocalSlots) game.SetPlayerData(slot, Describe());
    }

    protected override void OnResynced(Game game) => Log.Info($"Detected Resync. Verified tick: {game.Verified.Number}");

    protected override void OnCalledOff(string why) => RaidEndManager.Instance!.CallOff(why);

    private RuntimePlayer Describe()
    {
        var social = SocialManager.Instance!;
        var player = PlayerDataManager.Instance!;
        var looks = player.CosmeticInfo;
        var described = new RuntimePlayer
        {
            CharacterPrototype = CharacterPrototype, Username = social.Account.DisplayName, UserId = social.Account.Id,
            Gender = looks.Gender, HideHelmet = looks.HideHelmet,
            SkinToneIndex = looks.SkinToneIndex, HairColorIndex = looks.HairColorIndex, HairStyleIndex = looks.HairStyleIndex,
            StatsUpgrade = SkillTreeManager.Instance!.UpgradeStats,
            SeeksKeyCard = GameManager.Instance!.SeeksKeyCard,
            Teammates = [.. social.Squad.Members.Where(member => member.Id != social.Account.Id).Select(member => member.Id)],
        };
        player.LoadoutInfo.WriteTo(described);
        return described;
    }
}
