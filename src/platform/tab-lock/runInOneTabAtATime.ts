/**
 * Runs a task while no other tab runs a task with the same name. If another tab is still busy after
 * `timeoutMs`, runs this task anyway: iPhones suspend tabs in the background, which then never
 * finish.
 */
export async function runInOneTabAtATime<Result>(
  name: string,
  timeoutMs: number,
  task: () => Promise<Result>,
): Promise<Result> {
  // Browsers do not offer locks to pages over plain HTTP.
  if (!navigator.locks) return task();
  const waiting = new AbortController();
  const timer = setTimeout(() => waiting.abort(), timeoutMs);
  let isStarted = false;
  const run = () => {
    isStarted = true;
    clearTimeout(timer);
    return task();
  };
  try {
    return await navigator.locks.request(name, { signal: waiting.signal }, run);
  } catch (error) {
    if (isStarted) throw error;
    return task();
  }
}
