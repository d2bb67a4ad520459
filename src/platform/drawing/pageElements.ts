import type { CSSProperties, ReactNode } from 'react';
import { StyleSheet, type StyleProp } from 'react-native';

/** The attributes of an element of the page. */
export interface Plain {
  className: string;
  style?: CSSProperties;
  id?: string;
  role?: string;
  'aria-label'?: string;
  children?: ReactNode;
}

/** What the platform itself makes of styles: class names, and what has to stand in the element. */
const toPage = StyleSheet as unknown as (
  styles: StyleProp<unknown>,
) => [string, CSSProperties | null];

/**
 * What a view or a text comes down to that only holds, colours and says something. Undefined where it
 * does more, and the platform's own component has to see to it.
 */
export function toPlain(kind: 'view' | 'text', props: Record<string, unknown>): Plain | undefined {
  const plain: Plain = { className: kind };
  for (const name in props) {
    const value = props[name];
    if (value === undefined) continue;
    if (name === 'children') plain.children = value as ReactNode;
    else if (name === 'id') plain.id = value as string;
    else if (name === 'accessibilityLabel') plain['aria-label'] = value as string;
    // Most other roles are elements of their own.
    else if (name === 'role' && value === 'group') plain.role = value;
    else if (name === 'className') {
      if (value) plain.className += ` ${value as string}`;
    } else if (name !== 'style') return undefined;
  }
  // Last, since it is the most work, and many of them come to nothing.
  if (props.style) {
    const [className, style] = toPage(props.style);
    if (className) plain.className += ` ${className}`;
    if (style) plain.style = style;
  }
  return plain;
}
