/** Returns the volume of 16-bit samples, from 0 to 100. Speech is above 10. */
export function measureVolume(samples: Int16Array): number {
  const power = samples.reduce((sum, sample) => sum + sample * sample, 0) / samples.length;
  return Math.min(100, Math.round(Math.sqrt(power) / 30));
}
