/** Forgets everything when it holds `maxVals` results. Objects count as the same argument by identity. */
export function memoLimit<Arg, Result>(run: (arg: Arg) => Result, maxVals = 1): (arg: Arg) => Result {
  const results = new Map<Arg, Result>();
  // Most ask for the same as whoever came before them, and thousands do so at each move of a drag.
  let last: { readonly arg: Arg; readonly result: Result } | undefined;
  return (arg) => {
    if (last && last.arg === arg) return last.result;
    if (!results.has(arg)) {
      if (results.size >= maxVals) results.clear();
      results.set(arg, run(arg));
    }
    last = { arg, result: results.get(arg) as Result };
    return last.result;
  };
}
