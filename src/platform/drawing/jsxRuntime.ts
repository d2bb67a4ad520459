import type { ComponentType, Key } from 'react';
import { Pressable, Text, View } from 'react-native';
import * as withClassNames from 'react-native-css-interop/jsx-runtime';
import * as plainly from 'react/jsx-runtime';
import { toPlain } from './pageElements';

/*
 * How the app's elements come to be in a browser. Most views and texts only hold, colour and say
 * something. They become elements of the page at once, without what the platform keeps ready for
 * touches, refs and measurements; the others get their class names without a component for that.
 */

type Props = Record<string, unknown>;

/** No other text in it. */
const isSaid = (children: unknown): boolean =>
  children == null ||
  typeof children === 'string' ||
  typeof children === 'number' ||
  (Array.isArray(children) && children.every(isSaid));

const known = new Map<string, object>();

/** Class names as the platform takes them, among styles. */
function toStyle(className: string): object {
  let style = known.get(className);
  if (!style) known.set(className, (style = { $$css: true, [className]: className }));
  return style;
}

/** React checks the keys of children only where they come as a list. */
const drawWith = (make: typeof plainly.jsx, makeWithClassNames: typeof withClassNames.jsx) =>
  function draw(type: unknown, props: Props, key?: Key) {
    if (type === View) {
      const plain = toPlain('view', props);
      if (plain) return make('div', plain, key);
    } else if (type === Text && isSaid(props.children)) {
      const plain = toPlain('text', props);
      if (plain) return make('div', { dir: 'auto', ...plain }, key);
    }
    const isKnown = type === View || type === Text || type === Pressable;
    if (isKnown && typeof props.style !== 'function') {
      const { className, ...rest } = props;
      if (className) rest.style = [toStyle(className as string), props.style];
      return make(type as ComponentType, rest, key);
    }
    return makeWithClassNames(type as ComponentType, props, key);
  };

export const jsx = drawWith(plainly.jsx, withClassNames.jsx);
export const jsxs = drawWith(plainly.jsxs, withClassNames.jsxs);
export const { Fragment } = plainly;
