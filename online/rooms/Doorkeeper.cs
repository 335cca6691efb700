namespace Draskel.Online;

/// Says who may enter a room. The token is what the client brought along. The relay goes on meanwhile: the answer may take its time.
public delegate Task<bool> Doorkeeper(string userId, string token, string room);
