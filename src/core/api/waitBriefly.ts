const PATIENCE_MS = 3000;

/** Waits for an answer, but not for ever: without a network, some requests end only with it. */
export function waitBriefly<T>(work: Promise<T>, patience = PATIENCE_MS): Promise<T | undefined> {
  let timer: ReturnType<typeof setTimeout>;
  const end = new Promise<undefined>((resolve) => {
    timer = setTimeout(resolve, patience, undefined);
  });
  return Promise.race([work, end]).finally(() => clearTimeout(timer));
}
