import type { NativeValue } from './NativeValue';

/** Represents a native view, such as a text field, on the simulated phone. */
export interface SimulatedView {
  tag: number;
  name: string;
  props: Record<string, NativeValue>;
  /** React's internal record of the view. Events are dispatched to this record. */
  handle: object;
  children: SimulatedView[];
  frame?: ViewFrame;
  /** The position in the layout, without scrolling and transforms. */
  layoutPosition?: Point;
}

export interface ViewFrame {
  x: number;
  y: number;
  width: number;
  height: number;
}

export interface Point {
  x: number;
  y: number;
}

export const ORIGIN_POINT: Point = { x: 0, y: 0 };
export const SCREEN_SIZE = { width: 390, height: 844 };
/**
 * Whether the simulated phone has system bars. Without system bars, its screenshots match those of
 * a browser exactly.
 */
const areSystemBarsSimulated = !process.env.FLAT;
export const SAFE_AREA_INSETS = {
  top: areSystemBarsSimulated ? 47 : 0,
  right: 0,
  bottom: areSystemBarsSimulated ? 34 : 0,
  left: 0,
};

/**
 * Native views that fill the screen. They are drawn above all other views, wherever they are in the
 * tree.
 */
const WINDOW_VIEW_NAMES = ['ModalHostView', 'RCTModalHostView', 'RNSFullWindowOverlay'];
export const isWindowView = ({ name }: SimulatedView): boolean => WINDOW_VIEW_NAMES.includes(name);
export const isModalView = ({ name }: SimulatedView): boolean => name.endsWith('ModalHostView');

const INPUT_VIEW_NAMES = [
  'RCTSinglelineTextInputView',
  'RCTMultilineTextInputView',
  'AndroidTextInput',
];
export const isInputView = ({ name }: SimulatedView): boolean => INPUT_VIEW_NAMES.includes(name);

const TEXT_VIEW_NAMES = ['RCTText', 'RCTSelectableText'];
export const isTextView = ({ name }: SimulatedView): boolean => TEXT_VIEW_NAMES.includes(name);

export function getText(view: SimulatedView): string {
  if (view.name === 'RCTRawText') return String(view.props.text ?? '');
  return view.children.map(getText).join('');
}

/** Joins all texts in a view with " | ", in reading order. */
export const joinTextsInView = (view: SimulatedView): string =>
  isTextView(view) ? getText(view) : view.children.map(joinTextsInView).filter(Boolean).join(' | ');

export const containsView = (view: SimulatedView, other: SimulatedView): boolean =>
  view.tag === other.tag || view.children.some((child) => containsView(child, other));

export const containsPoint = ({ x, y, width, height }: ViewFrame, at: Point): boolean =>
  at.x >= x && at.y >= y && at.x <= x + width && at.y <= y + height;

export const getCenter = ({ x, y, width, height }: ViewFrame): Point => ({
  x: x + width / 2,
  y: y + height / 2,
});
