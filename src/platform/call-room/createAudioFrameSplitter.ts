/** The sample rate at which the user's voice is sent to the server, in hertz. */
export const VOICE_SAMPLE_RATE = 16_000;
/** A tenth of a second. Each frame is sent to the server as one message. */
const SAMPLES_PER_FRAME = 1_600;

/**
 * Returns a function that converts microphone samples to the format for sending, and passes each
 * full frame to `onFrame`. The samples are numbers from -1 to 1, and can have any sample rate.
 */
export function createAudioFrameSplitter(onFrame: (frame: Int16Array<ArrayBuffer>) => void) {
  let frame = new Int16Array(SAMPLES_PER_FRAME);
  let frameLength = 0;
  /**
   * Each output sample is the mean of several input samples. These are the sum and the number of
   * the input samples for the next output sample.
   */
  let sum = 0;
  let count = 0;
  /**
   * The next output sample is due when `progress` reaches the sample rate of the input. This value
   * is an integer, because the rounding errors of a fraction would add up.
   */
  let progress = 0;

  function addSample(sample: number): void {
    frame[frameLength] = Math.max(-1, Math.min(1, sample)) * 0x7fff;
    frameLength += 1;
    if (frameLength < SAMPLES_PER_FRAME) return;
    const fullFrame = frame;
    frame = new Int16Array(SAMPLES_PER_FRAME);
    frameLength = 0;
    onFrame(fullFrame);
  }

  return (samples: Float32Array, sampleRate: number): void => {
    for (const sample of samples) {
      sum += sample;
      count += 1;
      progress += VOICE_SAMPLE_RATE;
      if (progress < sampleRate) continue;
      const mean = sum / count;
      sum = 0;
      count = 0;
      // If the microphone has a lower sample rate than the output, add the same value several
      // times.
      for (; progress >= sampleRate; progress -= sampleRate) addSample(mean);
    }
  };
}
