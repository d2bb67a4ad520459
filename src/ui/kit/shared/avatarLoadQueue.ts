const LOADS_PER_FRAME = 2;

type Load = () => void;

let queue: Load[] = [];
let frame: number | null = null;

function startNextLoads(): void {
  frame = null;
  const due = queue.slice(0, LOADS_PER_FRAME);
  queue = queue.slice(LOADS_PER_FRAME);
  for (const load of due) load();
  requestFrame();
}

function requestFrame(): void {
  if (frame === null && queue.length > 0) frame = requestAnimationFrame(startNextLoads);
}

/**
 * Delays the loading of avatars, so that a long list renders first. Two loads start per frame, in
 * the order of the calls. Returns a function that cancels the load.
 */
export function scheduleAvatarLoad(load: Load): () => void {
  // Wrap the function, so that each call has its own entry. Cancelling one of two calls with the
  // same function then keeps the other.
  const entry = () => load();
  queue.push(entry);
  requestFrame();
  return () => {
    queue = queue.filter((other) => other !== entry);
    if (queue.length === 0 && frame !== null) {
      cancelAnimationFrame(frame);
      frame = null;
    }
  };
}
