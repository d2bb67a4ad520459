/** Runs the work when all earlier work has ended. Resolves or rejects with its result. */
type Queue = <Result>(work: () => Result | Promise<Result>) => Promise<Result>;

/** Creates a queue that runs one piece of work at a time. A failure does not stop the queue. */
export function createQueue(): Queue {
  let last: Promise<unknown> = Promise.resolve();
  return (work) => {
    const result = last.then(work);
    last = result.catch(() => undefined);
    return result;
  };
}
