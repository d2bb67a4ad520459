const LOADS_PER_FRAME = 2;

type Load = () => void;

let waiting: Load[] = [];
let frame: number | null = null;

function startSome(): void {
  frame = null;
  const due = waiting.slice(0, LOADS_PER_FRAME);
  waiting = waiting.slice(LOADS_PER_FRAME);
  for (const load of due) load();
  requestFrame();
}

function requestFrame(): void {
  if (frame === null && waiting.length > 0) frame = requestAnimationFrame(startSome);
}

/**
 * Delays the loading of avatars, so that a long list renders first. Two loads start per frame, in
 * the order of the calls. Returns a function that cancels the load.
 */
export function scheduleAvatarLoad(load: Load): () => void {
  // A new function for each call, so that cancelling one of two equal loads keeps the other.
  const entry = () => load();
  waiting.push(entry);
  requestFrame();
  return () => {
    waiting = waiting.filter((other) => other !== entry);
    if (waiting.length === 0 && frame !== null) {
      cancelAnimationFrame(frame);
      frame = null;
    }
  };
}
