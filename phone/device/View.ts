import type { Any } from './Any';

/** A view as React draws it: into the phone's own ones, not into those of a browser. */
export interface View {
  tag: number;
  name: string;
  props: Record<string, Any>;
  /** React's own record of the view, to which events go. */
  handle: object;
  children: View[];
  frame?: Frame;
  /** Its corner, as if nothing had been scrolled or moved. */
  laidOut?: Point;
}

export interface Frame {
  x: number;
  y: number;
  width: number;
  height: number;
}

export interface Point {
  x: number;
  y: number;
}

export const CORNER: Point = { x: 0, y: 0 };
export const SIZE = { width: 390, height: 844 };
/** Without bars, pictures lie exactly on those of a browser. */
const hasBars = !process.env.FLAT;
export const INSETS = { top: hasBars ? 47 : 0, right: 0, bottom: hasBars ? 34 : 0, left: 0 };

/** Views that fill the screen, above all others, wherever they stand. */
const WINDOWS = ['ModalHostView', 'RCTModalHostView', 'RNSFullWindowOverlay'];
export const isWindow = ({ name }: View): boolean => WINDOWS.includes(name);
export const isDialog = ({ name }: View): boolean => name.endsWith('ModalHostView');

const INPUTS = ['RCTSinglelineTextInputView', 'RCTMultilineTextInputView', 'AndroidTextInput'];
export const isInput = ({ name }: View): boolean => INPUTS.includes(name);

const TEXTS = ['RCTText', 'RCTSelectableText'];
export const isText = ({ name }: View): boolean => TEXTS.includes(name);

export function textOf(view: View): string {
  if (view.name === 'RCTRawText') return String(view.props.text ?? '');
  return view.children.map(textOf).join('');
}

/** All texts in and below a view, as one reads them. */
export const readAll = (view: View): string =>
  isText(view) ? textOf(view) : view.children.map(readAll).filter(Boolean).join(' | ');

export const contains = (view: View, other: View): boolean =>
  view.tag === other.tag || view.children.some((child) => contains(child, other));

export const isInside = ({ x, y, width, height }: Frame, at: Point): boolean =>
  at.x >= x && at.y >= y && at.x <= x + width && at.y <= y + height;

export const centerOf = ({ x, y, width, height }: Frame): Point => ({
  x: x + width / 2,
  y: y + height / 2,
});
