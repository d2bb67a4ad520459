const plugin = require('tailwindcss/plugin');
const { spacing, borderRadius, fontSize, lineHeight } = require('tailwindcss/defaultTheme');

/*
 * Users of a browser choose how large texts are, and that is a `rem`. Texts follow it, and nothing
 * else does: were the space around them to grow as well, less of them would fit. Words in a picture
 * or a mark keep their size with `[font-size:14px]`.
 */
const toPixels = (size) => size.replace(/^([\d.]+)rem$/, (_, rems) => `${rems * 16}px`);
const toRems = (size) => size.replace(/^([\d.]+)px$/, (_, pixels) => `${pixels / 16}rem`);

const mapValues = (scale, change) =>
  Object.fromEntries(Object.entries(scale).map(([name, size]) => [name, change(size)]));

/** A part of the styles' configuration. */
module.exports = {
  theme: {
    spacing: mapValues(spacing, toPixels),
    borderRadius: mapValues(borderRadius, toPixels),
  },
  // These would take sizes as they are written, in pixels.
  corePlugins: { fontSize: false, lineHeight: false },
  plugins: [
    plugin(({ matchUtilities }) => {
      matchUtilities(
        {
          text(value) {
            const [size, more] = [value].flat();
            return { 'font-size': toRems(size), ...(more && { 'line-height': more.lineHeight }) };
          },
        },
        { values: fontSize, type: ['length'] },
      );
      matchUtilities(
        { leading: (height) => ({ 'line-height': toRems(height) }) },
        { values: lineHeight },
      );
    }),
  ],
};
