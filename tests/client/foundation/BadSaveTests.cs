using System.Text.Json.Nodes;

namespace Draskel.Client.Tests;

/// <summary>Whatever is wrong in a save, the rest of it is loaded, nothing is thrown away, and the player gets at most one message.</summary>
public sealed class BadSaveTests : PlayedTest
{
    private readonly List<string> _told = [];

    public BadSaveTests() => Log.Written.Subscribe(this, line =>
    {
        if (line.Text.Contains("Showing dialog screen:Your save")) _told.Add(line.Text);
    });

    private static Stash Stash => PlayerDataManager.Instance!.Stash;

    /// <summary>How many things the player has, apart from clothes, which everybody has.</summary>
    private static int Things => Stash.Items.Count - Stash.OutfitInventory.InventoryItems.Count;
    private static GameManager Game => GameManager.Instance!;

    /// <summary>Starts with four items, the second map and some gold. <c>damage</c> changes the save, which is then loaded again.</summary>
    private void StartWith(Action<JsonObject> damage)
    {
        StartAtHome();
        Stash.Initialize();
        Stash.AddInventoryItems(new[] { "vest", "grenade", "smg", "bandage" }.Select(id => ItemConfigs.Make(GameAssets.Find<ItemConfig>(id))));
        Game.UnlockWorld("apo");
        ResourceManager.Instance!.Gold.Set(300);
        damage(Saved());
        Files.Replace("save.json", SaveManager.SaveObject.Write());
        StartAgain(save: false);
    }

    private void StartAgain(bool save = true)
    {
        InitializationManager.Instance!.ReloadGame(save);
        Frame();
        Until(() => IsAtHome, "The headquarters");
        Frame(20);
    }

    /// <summary>Saves, and waits for the other thread that writes the file.</summary>
    private static JsonObject Saved()
    {
        SaveManager.Instance!.Save();
        Assert.True(SaveManager.HasSave);
        return SaveManager.SaveObject.Save;
    }

    [Theory]
    [InlineData("x", null)]
    [InlineData("x", -1)]
    [InlineData("stackSize", "many")]
    [InlineData("id", "whip_of_a_newer_version")]
    public void One_bad_item_costs_no_other_and_stays_in_the_save(string field, object? value)
    {
        string record = "";
        StartWith(save =>
        {
            var item = save["Stash"]!["weaponInventory"]!["items"]![0]!;
            item[field] = JsonValue.Create(value);
            record = item.ToJsonString();
        });
        Assert.Equal(3, Things);
        Assert.Contains("One thing", Assert.Single(_told));

        StartAgain();
        Assert.Equal(3, Things);
        Assert.Single(_told);
        Assert.Contains(record, Saved()["Stash"]!["weaponInventory"]!["items"]!.AsArray().Select(item => item!.ToJsonString()));
    }

    [Fact]
    public void A_worn_thing_that_only_a_newer_version_knows_is_kept_and_leaves_its_slot_free()
    {
        StartWith(save => save["Loadout"]!["armor"]!["id"] = "shell");
        Assert.Contains("One thing", Assert.Single(_told));
        Assert.True(PlayerDataManager.Instance!.LoadoutInfo.Armor.IsNull());
        Assert.Equal("shell", (string?)Saved()["Loadout"]!["unread"]![0]!["id"]);
    }

    [Theory]
    [InlineData("""[]""", "apo", 0)]
    [InlineData("""[{"idWorld":"desert","indexWorld":0,"isLock":0},{"idWorld":"rome","indexWorld":2,"isLock":1}]""", "apo", 0)]
    [InlineData("""[{"idWorld":"desert","indexWorld":0,"isLock":1},{"idWorld":"apo","indexWorld":1,"isLock":0}]""", "", 0)]
    [InlineData("""[{"idWorld":"desert","indexWorld":0},{"idWorld":"apo","indexWorld":1,"isLock":0,"isNew":0}]""", "", 1)]
    public void A_bad_record_locks_no_other_map_and_never_the_first(string records, string locked, int messages)
    {
        StartWith(save => save["lockWorld"] = JsonNode.Parse(records));
        Assert.Equal((false, locked == "apo"), (Game.IsWorldLock("desert"), Game.IsWorldLock("apo")));
        Assert.Equal(messages, _told.Count);

        // The maps still open in their usual order: after "apo" comes "rome".
        Game.PlayDataInfo.SetCurrentPlayData("apo");
        Assert.True(Game.TryUnlockNextWorld());
        Assert.False(Game.IsWorldLock("rome"));
    }

    [Fact]
    public void A_part_that_cannot_be_read_stays_and_what_is_earned_since_is_kept_beside_it()
    {
        StartWith(save => save["gold"] = "much");
        Assert.Single(Faults());
        Assert.Contains("A part of your save", Assert.Single(_told));
        Assert.Equal((0, 4), (ResourceManager.Instance!.Gold.Amount, Things));

        ResourceManager.Instance.Gold.Set(70);
        StartAgain();
        Assert.Equal((70, "much"), (ResourceManager.Instance!.Gold.Amount, (string?)Saved()["gold"]));
        Assert.Single(_told);
    }

    /// <summary>The dialog about the unreadable save must still be open when the first raid has loaded, although loading closes all dialogs.</summary>
    [Fact]
    public void Whoever_has_to_begin_anew_is_told_until_he_has_read_it()
    {
        Prefs.Set("avoid_ftue", 0);
        Files.Replace("save.json", "{");
        Scenes.Load(GameScenes.Start);
        Until(() => Q.IsPlaying && Q.FP.Exists(Q.Me) && !UIManager.Instance!.LoadingScreen.Active, "The first raid");
        Frame(20);
        var dialog = UIManager.Instance!.GetScreen<DialogScreen>()!;
        Assert.True(dialog.IsOpen);

        dialog.Node.AllInChildren<Button>().Single(button => button.Caption == "OK!").Clicked.Raise();
        Frame(20);
        Assert.False(dialog.IsOpen);
    }
}
