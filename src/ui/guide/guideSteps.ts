import { atom } from 'jotai';
import type { ReactNode } from 'react';

/** The feature that a guide explains. */
export type GuideType = 'editContact' | 'moments';

/** Position of the control to highlight, relative to the window. */
export interface HighlightInfo {
  type: GuideType;
  x: number;
  y: number;
  width: number;
  height: number;
  borderRadius: number;
  /** A copy of the control, drawn above the dimmed screen. */
  component: ReactNode;
}

/** Measures a control, and then calls `onMeasured`. Does nothing if the control is not rendered. */
export type ControlMeasurer = (onMeasured: (info: HighlightInfo) => void) => void;

/**
 * For each guide, a function that measures its control. `CopilotStep` sets the function whenever
 * its screen gets focus, and `CopilotProvider` calls it.
 */
export const guideControlsAtom = atom<Partial<Record<GuideType, ControlMeasurer>>>({});
