import { atom } from 'jotai';
import type { ReactNode } from 'react';

/** What a guide is about. */
export type GuideType = 'editContact' | 'moments';

/** A control in its place in the window, to be lit. */
export interface HighlightInfo {
  type: GuideType;
  x: number;
  y: number;
  width: number;
  height: number;
  borderRadius: number;
  /** The control once more. */
  component: ReactNode;
}

export type MeasureStep = (found: (info: HighlightInfo) => void) => void;

/** The control of each guide, on the screen that was in view last. */
export const guideStepsAtom = atom<Partial<Record<GuideType, MeasureStep>>>({});
