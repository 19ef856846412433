/** Forgets everything when it holds `maxVals` results. Objects count as the same argument by identity. */
export function memoLimit<Arg, Result>(run: (arg: Arg) => Result, maxVals = 1): (arg: Arg) => Result {
  const results = new Map<Arg, Result>();
  return (arg) => {
    if (!results.has(arg)) {
      if (results.size >= maxVals) results.clear();
      results.set(arg, run(arg));
    }
    return results.get(arg) as Result;
  };
}
