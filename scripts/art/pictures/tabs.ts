import Module, { createRequire } from 'node:module';
import { createElement, type ComponentType, type ReactElement } from 'react';
import { picture, type Picture } from '../picture';

/** What the app's icons are made of, as a browser knows it. The system gives the colours. */
const IN_BROWSER: Record<string, object> = {
  'react-native-svg': { __esModule: true, default: 'svg', Circle: 'circle', G: 'g', Path: 'path' },
  '../iconColors': { usePrimaryColor: () => 'black', useTextColor: () => 'black' },
};

const modules = Module as unknown as { _load: (name: string, ...rest: unknown[]) => unknown };
const load = modules._load;
modules._load = (name, ...rest) => IN_BROWSER[name] ?? load(name, ...rest);

// An import would come before the lines above.
const read = createRequire(__filename);
const readIcons = (name: string) =>
  read(`../../../src/ui/icons/tabs/${name}`) as Record<string, ComponentType>;

const { renderToStaticMarkup } = read('react-dom/server') as {
  renderToStaticMarkup(element: ReactElement): string;
};

const draw = (file: string, Icon: ComponentType): Picture => ({
  // The system makes a tab paler by itself while another one is open.
  ...picture(
    file,
    [28, 28],
    renderToStaticMarkup(createElement(Icon)).replace(/opacity="[^"]+"/, ''),
  ),
  densities: [1, 2, 3],
});

/** The icons of the tab bar for the bar that newer iPhones draw themselves. */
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
