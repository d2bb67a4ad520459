import Module, { createRequire } from 'node:module';
import { createElement, type ComponentType, type ReactElement } from 'react';
import { picture, type Picture } from '../picture';

/**
 * Mocks for the modules that the app's icons import, so that the icons render as black SVG
 * elements. The colour does not matter, because iPhones recolour the icons of the tab bar.
 */
const ICON_MODULE_MOCKS: Record<string, object> = {
  'react-native-svg': { __esModule: true, default: 'svg', Circle: 'circle', G: 'g', Path: 'path' },
  '../iconColors': { usePrimaryColor: () => 'black', useTextColor: () => 'black' },
};

const modules = Module as unknown as { _load: (name: string, ...rest: unknown[]) => unknown };
const load = modules._load;
modules._load = (name, ...rest) => ICON_MODULE_MOCKS[name] ?? load(name, ...rest);

// Use `require`, because an `import` would run before the mocks above are in place.
const read = createRequire(__filename);
const readIcons = (name: string) =>
  read(`../../../src/ui/icons/tabs/${name}`) as Record<string, ComponentType>;

const { renderToStaticMarkup } = read('react-dom/server') as {
  renderToStaticMarkup(element: ReactElement): string;
};

const draw = (file: string, Icon: ComponentType): Picture => ({
  // Draw the icon without its own opacity, because iPhones already make the icons of inactive tabs
  // paler.
  ...picture(
    file,
    [28, 28],
    renderToStaticMarkup(createElement(Icon)).replace(/opacity="[^"]+"/, ''),
  ),
  densities: [1, 2, 3],
});

/** The icons for the native tab bar of newer iPhones. */
export const tabPictures: Picture[] = Object.entries({
  chat: 'Chat',
  role: 'Person2',
  moments: 'Find',
  me: 'Me',
}).flatMap(([file, name]) => {
  const icons = readIcons(name);
  return [
    draw(`tabs/${file}.png`, icons[name]!),
    draw(`tabs/${file}-active.png`, icons[`${name}Active`]!),
  ];
});
