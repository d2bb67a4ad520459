import { http } from '@/core/api/http';

/** A line on which nothing has moved for so long is dead. */
const PATIENCE = 10_000;

/**
 * Waits for work that talks to the server, for as long as something moves: an answer arrives, or
 * part of an upload leaves. Then it calls the requests off and rejects.
 */
export async function withIdleTimeout<Result>(work: () => Promise<Result>): Promise<Result> {
  const line = new AbortController();
  let timer: ReturnType<typeof setTimeout>;
  const standstill = new Promise<never>((_, reject) => {
    line.signal.addEventListener('abort', () => reject(new Error('The server does not answer')));
  });
  const move = <Passed>(passed: Passed): Passed => {
    clearTimeout(timer);
    timer = setTimeout(() => line.abort(), PATIENCE);
    return passed;
  };

  const { request, response } = http.interceptors;
  const asked = request.use((config) =>
    move(Object.assign(config, { signal: line.signal, onUploadProgress: move })),
  );
  const answered = response.use(move);
  try {
    move(undefined);
    return await Promise.race([work(), standstill]);
  } finally {
    clearTimeout(timer!);
    request.eject(asked);
    response.eject(answered);
  }
}
