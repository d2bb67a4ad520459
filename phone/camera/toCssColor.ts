/** Converts a native colour to CSS. Native colours are 32-bit numbers in the format 0xAARRGGBB. */
export const toCssColor = (value: unknown): string | undefined => {
  if (typeof value !== 'number') return undefined;
  const bits = value >>> 0;
  return `rgba(${(bits >> 16) & 255},${(bits >> 8) & 255},${bits & 255},${(bits >>> 24) / 255})`;
};
