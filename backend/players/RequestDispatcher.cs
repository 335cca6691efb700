using System.Reflection;

namespace Draskel.Backend;

/// <summary>The <c>Run</c> methods of <c>Player</c>, which carry out requests. They are found by the type of their argument.</summary>
internal static class RequestDispatcher
{
    private static readonly Dictionary<Type, Func<Player, ClientRequest, long, Task<byte[]>>> All = typeof(Player)
        .GetMethods(BindingFlags.Instance | BindingFlags.NonPublic).Where(method => method.Name == "Run").ToDictionary(Argument, Wrap);

    /// <summary>Returns the answer as it is sent to the client.</summary>
    public static Task<byte[]> Run(Player player, ClientRequest request, long number) =>
        All.TryGetValue(request.GetType(), out var operation) ? operation(player, request, number) : throw Refused.Malformed;

    private static Type Argument(MethodInfo method) => method.GetParameters()[0].ParameterType;

    private static Func<Player, ClientRequest, long, Task<byte[]>> Wrap(MethodInfo method)
    {
        Type[] types = method.ReturnType.IsGenericType ? [Argument(method), method.ReturnType.GenericTypeArguments[0]] : [Argument(method)];
        var wrap = typeof(RequestDispatcher).GetMethods(BindingFlags.Static | BindingFlags.NonPublic)
            .Single(candidate => candidate.Name == nameof(Wrap) && candidate.GetGenericArguments().Length == types.Length)
            .MakeGenericMethod(types);
        return wrap.Invoke(null, [method]) as Func<Player, ClientRequest, long, Task<byte[]>> ?? throw new InvalidOperationException();
    }

    private static Func<Player, ClientRequest, long, Task<byte[]>> Wrap<TRequest>(MethodInfo method) where TRequest : ClientRequest
    {
        var run = method.CreateDelegate<Func<Player, TRequest, Task>>();
        return async (player, request, number) =>
        {
            await run(player, (TRequest)request);
            return BackendProtocol.Answer(number, true);
        };
    }

    private static Func<Player, ClientRequest, long, Task<byte[]>> Wrap<TRequest, TAnswer>(MethodInfo method) where TRequest : ClientRequest<TAnswer>
    {
        var run = method.CreateDelegate<Func<Player, TRequest, Task<TAnswer>>>();
        return async (player, request, number) => BackendProtocol.Answer(number, await run(player, (TRequest)request));
    }
}
