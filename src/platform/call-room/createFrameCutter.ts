/** What the room hears: so many samples a second, and so many in a message. */
export const SAMPLE_RATE = 16_000;
const FRAME_LENGTH = 1_600;

/** Turns a microphone's samples, from -1 to 1 and at whatever rate it has, into the room's frames. */
export function createFrameCutter(tell: (frame: Int16Array<ArrayBuffer>) => void) {
  let frame = new Int16Array(FRAME_LENGTH);
  let filled = 0;
  let sum = 0;
  let count = 0;
  /** How much of the next sample has come, in units that need no fractions. */
  let due = 0;

  function add(sample: number): void {
    frame[filled++] = Math.max(-1, Math.min(1, sample)) * 0x7fff;
    if (filled < FRAME_LENGTH) return;
    const full = frame;
    frame = new Int16Array(FRAME_LENGTH);
    filled = 0;
    tell(full);
  }

  return (samples: Float32Array, sampleRate: number): void => {
    for (const sample of samples) {
      sum += sample;
      count++;
      due += SAMPLE_RATE;
      if (due < sampleRate) continue;
      const mean = sum / count;
      sum = count = 0;
      for (; due >= sampleRate; due -= sampleRate) add(mean);
    }
  };
}
