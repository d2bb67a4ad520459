import { atom } from 'jotai';
import type { ReactNode } from 'react';

/** The feature that a tutorial ("copilot") explains to new users. */
export type TutorialType = 'editContact' | 'moments';

/** The control that a tutorial highlights. Its position is relative to the window. */
export interface HighlightInfo {
  type: TutorialType;
  x: number;
  y: number;
  width: number;
  height: number;
  borderRadius: number;
  /** A copy of the control, drawn above the dimmed screen. */
  component: ReactNode;
}

export type TutorialControlMeasurer = (onMeasured: (info: HighlightInfo) => void) => void;

/**
 * For each tutorial, a function that measures the control to highlight. Set only while the screen
 * with this control is focused.
 */
export const tutorialControlMeasurersAtom = atom<
  Partial<Record<TutorialType, TutorialControlMeasurer>>
>({});
