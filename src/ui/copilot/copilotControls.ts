import { atom } from 'jotai';
import type { ReactNode } from 'react';

/** The feature that a copilot explains. A copilot is a guide for new users. */
export type CopilotType = 'editContact' | 'moments';

/** The control that a copilot highlights. Its position is relative to the window. */
export interface HighlightInfo {
  type: CopilotType;
  x: number;
  y: number;
  width: number;
  height: number;
  borderRadius: number;
  /** A copy of the control, drawn above the dimmed screen. */
  component: ReactNode;
}

/** Measures a control, and then calls `onMeasured`. */
export type ControlMeasurer = (onMeasured: (info: HighlightInfo) => void) => void;

/**
 * For each copilot, a function that measures the control to highlight. Set only while the screen
 * with this control has the focus.
 */
export const controlMeasurersAtom = atom<Partial<Record<CopilotType, ControlMeasurer>>>({});
