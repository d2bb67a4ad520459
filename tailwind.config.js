/**
 * The theme's colours, which are CSS variables with three channels, so that classes can add
 * opacity.
 */
const colorNames = [
  'background',
  'surface',
  'surface-muted',
  'surface-inverse',
  'text',
  'text-secondary',
  'text-muted',
  'text-inverse',
  'border',
  'tooltip-background',
  'tooltip-foreground',
  'form-optional',
  'primary',
  'success',
  'warning',
  'danger',
  'cancel',
  'info',
  'hit',
  'transfer',
  'online',
  'gold',
  'hint-warning',
  'hint-hit',
  'hint-transfer',
  'hint-confirm',
  'hint-online',
  'hint-gold',
  'hint-blue',
  'bubble-self',
  'bubble-other',
];

module.exports = {
  content: ['./src/**/*.{ts,tsx}'],
  presets: [require('nativewind/preset'), require('./src/ui/theme/sizes')],
  darkMode: 'class',
  theme: {
    extend: {
      colors: Object.fromEntries(
        colorNames.map((name) => [name, `rgb(var(--color-${name}) / <alpha-value>)`]),
      ),
    },
  },
};
