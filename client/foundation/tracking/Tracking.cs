namespace Draskel.Client;

/// <summary>Reports what players do. Without a <c>TrackingManager</c> nothing happens.</summary>
public static class Tracking
{
    public static void TrackEvent(string eventName, Dictionary<string, object>? eventData = null) =>
        TrackingManager.Instance?.TrackEvent(eventName, eventData);

    public static void AddUserProperty(string propertyName, double value) => TrackingManager.Instance?.AddUserProperty(propertyName, value);
    public static void SetUserProperty(string propertyName, double value) => TrackingManager.Instance?.SetUserProperty(propertyName, value);
    public static void SetUserProperty(string propertyName, bool value) => TrackingManager.Instance?.SetUserProperty(propertyName, value);
    public static void SetUserProperty(string propertyName, string value) => TrackingManager.Instance?.SetUserProperty(propertyName, value);

    /// <summary>Sets the properties that follow the player's progress to the values of a new player.</summary>
    public static void SetNewPlayer()
    {
        foreach (var step in new[]
        {
            "FTUE_1_intro_complete", "FTUE_2_ready_to_play", "FTUE_3_desert1_drop", "FTUE_4_desert1_finished", "FTUE_4a_desert1_succeed",
            "FTUE_4b_desert1_failed", "FTUE_5_desert2_drop", "FTUE_6_desert2_finished", "FTUE_7_apo_drop", "FTUE_8_apo_finished",
            "FTUE_8a_apo_succeed",
        }) SetUserProperty(step, false);
        foreach (var number in new[]
        {
            "INGAME_kills_current", "MAP_desert_FTUE_nb_played", "MAP_Intro_nb_played", "MAP_1_desert_nb_played", "MAP_2_apo_nb_played",
            "MAP_3_rome_nb_played", "MAP_4_constru_nb_played", "MAP_5_resi_nb_played", "MAP_6_scifi_nb_played",
        }) SetUserProperty(number, 0);
        SetUserProperty("MAP_Selector_Last_unlocked", "");
        foreach (var number in new[] { "HQ_Gold_collected", "HQ_Gold_current", "HQ_XP_current" }) SetUserProperty(number, 0);
        SetUserProperty("HQ_XP_level", 1);
        foreach (var number in new[]
        {
            "HQ_Scraps_collected", "HQ_Scraps_current", "RAID_Started_nb", "RAID_Failed_nb", "RAID_Succed_nb", "RAID_Time_Spent_total",
        }) SetUserProperty(number, 0);
        foreach (var (slot, nothing) in new[]
        {
            ("weapon", "No_Weapon"), ("armor", "No_Armor"), ("gear1", "No_Gear_1"), ("gear2", "No_Gear_2"),
            ("action1", "No_QAI_1"), ("action2", "No_QAI_2"),
        }) SetUserProperty($"PLAY_loadout_{slot}_current", nothing);
    }
}
