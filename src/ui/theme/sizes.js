const plugin = require('tailwindcss/plugin');
const { spacing, borderRadius, fontSize, lineHeight } = require('tailwindcss/defaultTheme');

/*
 * In browsers, users can choose the text size, which changes the length of a `rem`. Only texts use
 * this unit. All other sizes are in pixels: if spaces grew as well, less text would fit. Texts that
 * must keep their size, such as those in icons, use `[font-size:14px]`.
 */
const toPixels = (size) => size.replace(/^([\d.]+)rem$/, (_, rems) => `${rems * 16}px`);
const toRems = (size) => size.replace(/^([\d.]+)px$/, (_, pixels) => `${pixels / 16}rem`);

const mapValues = (scale, change) =>
  Object.fromEntries(Object.entries(scale).map(([name, size]) => [name, change(size)]));

/** A preset for the Tailwind configuration. */
module.exports = {
  theme: {
    spacing: mapValues(spacing, toPixels),
    borderRadius: mapValues(borderRadius, toPixels),
  },
  // Tailwind's own plugins would set these sizes in pixels. The plugin below sets them in `rem`.
  corePlugins: { fontSize: false, lineHeight: false },
  plugins: [
    plugin(({ matchUtilities }) => {
      matchUtilities(
        {
          text(value) {
            // In the default theme, a size is an array: the size itself and an object with its line
            // height.
            const [size, defaults] = [value].flat();
            const style = { 'font-size': toRems(size) };
            if (defaults) style['line-height'] = defaults.lineHeight;
            return style;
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
