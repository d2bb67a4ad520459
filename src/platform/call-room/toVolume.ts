/** How loud 16-bit samples are, from 0 to 100: above 10 somebody speaks. */
export function toVolume(samples: Int16Array): number {
  const power = samples.reduce((sum, sample) => sum + sample * sample, 0) / samples.length;
  return Math.min(100, Math.round(Math.sqrt(power) / 30));
}
