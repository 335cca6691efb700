using Draskel.Engine;
using Draskel.Online;

namespace Draskel.Client.Gallery.Samples;

/// <summary>Shows the real headquarters, in most scenes while a friend visits the player. It takes five seconds to get there.</summary>
internal static class Squads
{
    [Scene("look/squad")]
    private static Node InTheYard() => Meet(static _ => { });

    [Scene("look/squad-members")]
    private static Node Members() => Meet(static _ => UIManager.Instance!.ShowPopup<SquadScreen>());

    [Scene("look/squad-friends")]
    private static Node Friends() => Meet(static _ => UIManager.Instance!.ShowPopup<SocialScreen>());

    /// <summary>Shows a character in each of the yard's three places for squad members. The scene fills the third place itself, since a squad has only two
    /// members.</summary>
    [Scene("look/squad-places")]
    private static Node Places() => Meet(static _ =>
    {
        var free = Scenes.Find<SquadLobbyPreview>(inactive: true)!.SquadMemberPreviews[2];
        free.SetPreview("", "Mara", 7, SquadMemberPreview.Status.PlayerFound, "outfit_5", "shotgun", new() { Gender = true, HairStyleIndex = 2 });
    });

    [Scene("look/squad-invitation")]
    private static Node Invited() => Meet(static friend => SocialManager.Notices.OnPlayInviteReceived.Raise("", "Lin", "rome"));

    [Scene("look/squad-question")]
    private static Node Asked() => Meet(static friend => friend.Call(Procedure.RpcInvitePlayerToPlay,
        $$"""{"playerId":"{{SocialManager.Instance!.Account.Id}}","partyId":"other","playID":"rome","version":"{{Device.Version}}"}"""));

    [Scene("look/match-search")]
    private static Node Search() => Meet(static _ => SocialManager.Instance!.Matchmaking.SetReadyStatus(true));

    /// <summary>The player sets out for a raid without a friend, and wants no other players in his squad.</summary>
    [Scene("look/match-alone")]
    private static Node SetOutAlone() => ClientScreens.ComeHome(1_221, static () =>
    {
        GameManager.Instance!.PlayDataInfo.SoloPlay = true;
        SocialManager.Instance!.Matchmaking.SetReadyStatus(true);
    });

    private static Node Meet(Action<FakeClient> then)
    {
        var backend = new FakeBackend(MainThread.Post) { IsCrowded = true };
        SocialManager.Connect = backend.Connect;
        return ClientScreens.ComeHome(1_221, () =>
        {
            var friend = backend.Enter("Lin");
            var squad = SocialManager.Instance!.Squad.Current!.Id;
            SocialManager.Instance.TrySetUsername("Nova");
            friend.SetStatus("1");
            friend.JoinParty(squad);
            friend.SendPartyData(squad, PartyMessage.OpcodeLoadoutChanged, PartyBody.Write(new SquadMemberLoadout
            {
                UserId = friend.Session!.UserId, OutfitId = "outfit_3", WeaponId = "smg",
                CosmeticInfo = new() { Gender = true, HairStyleIndex = 2, SkinToneIndex = 3 },
            }));
            friend.SendPartyData(squad, PartyMessage.OpcodeSetReadyStatus, $$"""{"userID":"{{friend.Session.UserId}}","ready":true}""");
            Scenes.KeepAlive(new Node { new Cue(() => then(friend), after: .5f) });
        });
    }
}
