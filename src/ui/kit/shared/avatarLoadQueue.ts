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
 * Lets a long list draw before all of its pictures load: two start in a frame, in the order in
 * which they were asked for. Answers how to take the load back.
 */
export function scheduleAvatarLoad(load: Load): () => void {
  // Its own function, so that a load asked for twice is taken back once.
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
