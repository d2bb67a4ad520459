const PATIENCE_MS = 3000;

/** Waits for an answer, but not for ever: without a network, some requests end only with it. */
export function waitBriefly<T>(work: Promise<T>): Promise<T | undefined> {
  let timer: ReturnType<typeof setTimeout>;
  const patience = new Promise<undefined>((resolve) => {
    timer = setTimeout(resolve, PATIENCE_MS, undefined);
  });
  return Promise.race([work, patience]).finally(() => clearTimeout(timer));
}
