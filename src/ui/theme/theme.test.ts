import { rgbToHex, rgbToRgba } from './colorFormats';
import { resolveThemeMode } from './colorSchemePreference';
import { getColorCssVariables } from './getColorCssVariables';
import { isThemeName, THEME_COLORS } from './themes';

test('converts colours to CSS formats', () => {
  expect(rgbToHex(' 58  189 255 ')).toBe('#3abdff');
  expect(rgbToHex('8 0 16')).toBe('#080010');
  expect(rgbToRgba('255 156 190', 0.8)).toBe('rgba(255, 156, 190, 0.8)');
});

test('themes use the right colour where names are easily confused', () => {
  const { light, dark } = THEME_COLORS;
  expect(light.default).toMatchObject({ warning: '236 105 48', danger: '255 120 120' });
  expect(dark.purple).toMatchObject({ primary: '58 189 255', bubbleOther: '48 48 48' });
  expect(light.rose.bubbleOther).toBe(light.rose.surface);
});

test('the Tailwind configuration uses exactly the colours that have a CSS variable', () => {
  const { colors } = require('../../../tailwind.config.js').theme.extend;
  const used = Object.values<string>(colors).map((value) => /--[\w-]+/.exec(value)?.[0]);
  expect(Object.keys(getColorCssVariables(THEME_COLORS.light.default))).toEqual(used);
});

test.each([
  ['system', 'light', 'auto_light'],
  ['system', null, 'auto_light'],
  [undefined, 'dark', 'auto_dark'],
  ['dark', 'light', 'dark'],
])('preference %s on a %s device is reported as %s', (preference, device, mode) => {
  expect(resolveThemeMode(preference, device)).toBe(mode);
});

test.each([
  ['rose', true],
  ['toString', false],
  ['', false],
  [undefined, false],
])('whether the stored theme %s is valid: %s', (name, usable) =>
  expect(isThemeName(name)).toBe(usable),
);
