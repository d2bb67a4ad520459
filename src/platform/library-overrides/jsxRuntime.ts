import type { ComponentType, Key } from 'react';
import { Pressable, Text, View } from 'react-native';
import * as cssInterop from 'react-native-css-interop/jsx-runtime';
import * as react from 'react/jsx-runtime';
import { toDivProps } from './toDivProps';

/*
 * The JSX runtime of the app in browsers. It replaces that of NativeWind, and renders faster:
 * - Most views and texts have only children and styles. They become `div` elements directly,
 *   without React Native's component for touches, refs and measurements.
 * - Other views, texts and pressables get their class names without NativeWind's wrapper component.
 */

type ElementProps = Record<string, unknown>;

/**
 * Whether the children are only text, without nested elements. A `div` can then replace React
 * Native's slower `Text`.
 */
const isPlainText = (children: unknown): boolean =>
  children == null ||
  typeof children === 'string' ||
  typeof children === 'number' ||
  (Array.isArray(children) && children.every(isPlainText));

const stylesByClassName = new Map<string, object>();

/** Converts class names to a style object, as `react-native-web` expects. */
function classNameToStyle(className: string): object {
  const cachedStyle = stylesByClassName.get(className);
  if (cachedStyle) return cachedStyle;
  const style = { $$css: true, [className]: className };
  stylesByClassName.set(className, style);
  return style;
}

/**
 * Creates a faster replacement for NativeWind's function `jsx` or `jsxs`. The replacement renders
 * views, texts and pressables directly with React, and uses NativeWind only for other components.
 */
const createJsxFunction = (reactJsx: typeof react.jsx, cssInteropJsx: typeof cssInterop.jsx) =>
  function jsxWithClassNames(type: unknown, props: ElementProps, key?: Key) {
    if (type === View) {
      const element = toDivProps('view', props);
      if (element) return reactJsx('div', element, key);
    } else if (type === Text && isPlainText(props.children)) {
      const element = toDivProps('text', props);
      if (element) return reactJsx('div', { dir: 'auto', ...element }, key);
    }
    const acceptsStyles = type === View || type === Text || type === Pressable;
    if (acceptsStyles && typeof props.style !== 'function') {
      const { className, ...rest } = props;
      if (className) rest.style = [classNameToStyle(className as string), props.style];
      return reactJsx(type as ComponentType, rest, key);
    }
    return cssInteropJsx(type as ComponentType, props, key);
  };

export const jsx = createJsxFunction(react.jsx, cssInterop.jsx);
export const jsxs = createJsxFunction(react.jsxs, cssInterop.jsxs);
export const { Fragment } = react;
