/*
 * Tests the colour conversions in both directions, including colours without a hue, and the
 * parsing of typed codes.
 */
import { hexToHsv, hsvToHex, normalizeHexColor } from './hsv';

/**
 * No field is 0, so a value copied from this fallback differs from a computed 0.
 */
const kept = { hue: 200, saturation: 0.5, brightness: 0.5 };

test('converting a colour to HSV and back does not change it, and greys keep the previous hue', () => {
  for (const color of [
    '#ff9cbe',
    '#357f7e',
    '#0000ff',
    '#01fe02',
    '#fbeedd',
    '#808080',
    '#000000',
  ]) {
    expect(hsvToHex(hexToHsv(color, kept))).toBe(color);
  }
  expect(hexToHsv('#808080', kept).hue).toBe(200);
  // For black, the saturation of 0.5 is kept too.
  expect(hexToHsv('#000000', kept)).toEqual({ ...kept, brightness: 0 });
});

test.each([
  ['#FF9CBE', '#ff9cbe'],
  [' ff9cbe ', '#ff9cbe'],
  ['#ff9cb', undefined],
  ['#ff9cbe80', undefined],
  ['#gg9cbe', undefined],
])('the typed code %j is read as %s', (text, color) => expect(normalizeHexColor(text)).toBe(color));
