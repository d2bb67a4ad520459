const LOADS_PER_FRAME = 2;

type LoadStarter = () => void;

let queuedLoads: LoadStarter[] = [];
let animationFrameId: number | null = null;

function startNextLoads(): void {
  animationFrameId = null;
  const nextLoads = queuedLoads.slice(0, LOADS_PER_FRAME);
  queuedLoads = queuedLoads.slice(LOADS_PER_FRAME);
  for (const load of nextLoads) load();
  scheduleNextLoads();
}

function scheduleNextLoads(): void {
  if (animationFrameId === null && queuedLoads.length > 0)
    animationFrameId = requestAnimationFrame(startNextLoads);
}

/**
 * Delays the loading of avatars, so that a long list renders first. Two loads start per frame, in
 * the order of the calls. Returns a function that cancels the load.
 */
export function scheduleAvatarLoad(load: LoadStarter): () => void {
  // Wrap the function, because the same function may be queued twice. Without the wrapper,
  // cancelling one of these calls would remove both from the queue.
  const entry = () => load();
  queuedLoads.push(entry);
  scheduleNextLoads();
  return () => {
    queuedLoads = queuedLoads.filter((other) => other !== entry);
    if (queuedLoads.length === 0 && animationFrameId !== null) {
      cancelAnimationFrame(animationFrameId);
      animationFrameId = null;
    }
  };
}
