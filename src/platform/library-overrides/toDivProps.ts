import type { CSSProperties, ReactNode } from 'react';
import { StyleSheet, type StyleProp } from 'react-native';

export interface DivProps {
  className: string;
  style?: CSSProperties;
  id?: string;
  role?: string;
  'aria-label'?: string;
  children?: ReactNode;
}

/**
 * In `react-native-web`, `StyleSheet` is also a function, which React Native's types do not
 * declare. The function splits styles into class names and inline styles.
 */
const getClassNameAndStyle = StyleSheet as unknown as (
  styles: StyleProp<unknown>,
) => [className: string, inlineStyle: CSSProperties | null];

/**
 * Converts the props of a simple view or text to those of a `div`. Returns undefined if one of the
 * props needs React Native's component, for example an event handler.
 */
export function toDivProps(
  kind: 'view' | 'text',
  props: Record<string, unknown>,
): DivProps | undefined {
  const element: DivProps = { className: kind };
  for (const name in props) {
    const value = props[name];
    if (value === undefined) continue;
    if (name === 'children') element.children = value as ReactNode;
    else if (name === 'id') element.id = value as string;
    else if (name === 'accessibilityLabel') element['aria-label'] = value as string;
    // Accept only the role "group" (an accessibility role). For most other roles, React Native
    // renders an element that is not a `div`.
    else if (name === 'role' && value === 'group') element.role = value;
    else if (name === 'className') {
      if (value) element.className += ` ${value as string}`;
    } else if (name !== 'style') return undefined;
  }
  // Convert the styles last, because this is slow. If another prop is not supported, the function
  // has already returned.
  if (props.style) {
    const [className, inlineStyle] = getClassNameAndStyle(props.style);
    if (className) element.className += ` ${className}`;
    if (inlineStyle) element.style = inlineStyle;
  }
  return element;
}
