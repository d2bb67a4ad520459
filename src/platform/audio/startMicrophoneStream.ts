import { convertDecibelsToVolumeFraction } from './convertDecibelsToVolumeFraction';

/**
 * Opens the microphone for a recording. The browser shows that the microphone is in use until
 * `close` is called.
 */
export async function startMicrophoneStream() {
  const stream = await navigator.mediaDevices.getUserMedia({
    audio: { channelCount: 1, sampleRate: 16_000 },
  });
  const context = new AudioContext();
  const analyser = context.createAnalyser();
  context.createMediaStreamSource(stream).connect(analyser);
  const samples = new Float32Array(analyser.fftSize);

  return {
    stream,
    /** Returns the current volume, from 0 to 1. */
    getLevel(): number {
      analyser.getFloatTimeDomainData(samples);
      const power = samples.reduce((sum, sample) => sum + sample * sample, 0) / samples.length;
      return convertDecibelsToVolumeFraction(10 * Math.log10(power));
    },
    close(): void {
      stream.getTracks().forEach((track) => track.stop());
      if (context.state !== 'closed') void context.close();
    },
  };
}
