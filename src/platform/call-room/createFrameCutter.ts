/** The format of the user's voice in a room: samples per second, and samples per message. */
export const SAMPLE_RATE = 16_000;
const FRAME_LENGTH = 1_600;

/**
 * Returns a function that takes a microphone's samples, from -1 to 1 and at any sample rate. It
 * converts them to the room's format and calls `onFrame` with each full frame.
 */
export function createFrameCutter(onFrame: (frame: Int16Array<ArrayBuffer>) => void) {
  let frame = new Int16Array(FRAME_LENGTH);
  let frameLength = 0;
  /** Sum and number of the input samples that the next output sample averages. */
  let sum = 0;
  let count = 0;
  /**
   * Grows by `SAMPLE_RATE` with each input sample. An output sample is due whenever it reaches the
   * input's sample rate. Integers avoid rounding errors.
   */
  let progress = 0;

  function addSample(sample: number): void {
    frame[frameLength] = Math.max(-1, Math.min(1, sample)) * 0x7fff;
    frameLength += 1;
    if (frameLength < FRAME_LENGTH) return;
    const fullFrame = frame;
    frame = new Int16Array(FRAME_LENGTH);
    frameLength = 0;
    onFrame(fullFrame);
  }

  return (samples: Float32Array, sampleRate: number): void => {
    for (const sample of samples) {
      sum += sample;
      count += 1;
      progress += SAMPLE_RATE;
      if (progress < sampleRate) continue;
      const mean = sum / count;
      sum = 0;
      count = 0;
      // Microphones with a lower sample rate need several output samples for one input sample.
      for (; progress >= sampleRate; progress -= sampleRate) addSample(mean);
    }
  };
}
