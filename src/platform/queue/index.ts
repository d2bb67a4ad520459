/**
 * Runs a task after all earlier tasks in the queue have ended. Resolves or rejects with the result
 * of the task.
 */
type EnqueueTask = <Result>(work: () => Result | Promise<Result>) => Promise<Result>;

/** Creates a queue that runs one task at a time. A failed task does not stop the queue. */
export function createTaskQueue(): EnqueueTask {
  let last: Promise<unknown> = Promise.resolve();
  return (work) => {
    const result = last.then(work);
    last = result.catch(() => undefined);
    return result;
  };
}
