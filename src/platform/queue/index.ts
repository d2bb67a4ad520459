/** Begins a piece of work when all that came before it have ended, and gives its result. */
type Queue = <Result>(work: () => Result | Promise<Result>) => Promise<Result>;

/** One piece of work after the other. One that fails tells its caller, and the next begins. */
export function createQueue(): Queue {
  let last: Promise<unknown> = Promise.resolve();
  return (work) => {
    const result = last.then(work);
    last = result.catch(() => undefined);
    return result;
  };
}
