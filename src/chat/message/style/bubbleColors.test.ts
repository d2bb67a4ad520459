import { rgbToHex, THEME_COLORS } from '@/ui/theme';
import { resolveBubbleStyleColors } from './bubbleColors';

const light = THEME_COLORS.light.default;
const dark = THEME_COLORS.dark.default;
const lightText = rgbToHex(light.text);

test.each([
  ['#ff9cbe', '#ffffff'],
  ['#bbbbbb', '#ffffff'],
  ['#bcbcbc', lightText],
  [' #ccc', lightText],
  ['#ffffff80', lightText],
  ['#12', '#ffffff'],
  ['white', '#ffffff'],
])('text on the background "%s" is readable in both colour schemes', (background, text) => {
  const custom = { selfBackgroundColor: background, otherBackgroundColor: background };
  for (const colors of [light, dark]) {
    expect(resolveBubbleStyleColors(colors, custom)).toMatchObject({
      selfTextColor: text,
      otherTextColor: text,
    });
  }
});

test('missing and empty colours come from the theme', () => {
  expect(
    resolveBubbleStyleColors(dark, { selfBackgroundColor: '', otherTextColor: '#010203' }),
  ).toEqual({
    selfBackgroundColor: rgbToHex(dark.bubbleSelf),
    selfBorderColor: rgbToHex(dark.bubbleSelf),
    selfTextColor: '#ffffff',
    otherBackgroundColor: rgbToHex(dark.bubbleOther),
    otherBorderColor: rgbToHex(dark.border),
    otherTextColor: '#010203',
  });
});
