import { atom } from 'jotai';
import type { ReactNode } from 'react';

/** The feature that a guide explains. */
export type FeatureTourType = 'editContact' | 'moments';

/** Position of the UI element to highlight, relative to the window. */
export interface HighlightInfo {
  type: FeatureTourType;
  x: number;
  y: number;
  width: number;
  height: number;
  borderRadius: number;
  /** A copy of the UI element, drawn above the dimmed screen. */
  component: ReactNode;
}

/**
 * Measures a UI element, and then calls `onMeasured`. Does nothing if the element is not rendered.
 */
export type MeasureFeatureTourElement = (onMeasured: (info: HighlightInfo) => void) => void;

/**
 * For each guide, a function that measures the UI element to highlight, such as a button. Set only
 * while the screen with this element has the focus.
 */
export const measureFunctionsByFeatureTourAtom = atom<
  Partial<Record<FeatureTourType, MeasureFeatureTourElement>>
>({});
