import { createContext, useContext, useEffect, useMemo, useState, type ReactNode } from 'react';
import { useWindowDimensions } from 'react-native';
import { atomStore, copilotHasShownAtom } from '@/core/state';
import {
  tutorialControlMeasurersAtom,
  type HighlightInfo,
  type TutorialType,
} from './copilotControls';
import { TutorialOverlay } from './TutorialOverlay';

interface TutorialContextValue {
  /**
   * Shows a tutorial. Does nothing if the user has already seen that tutorial, or if its control is
   * not on the screen.
   */
  start: (type: TutorialType) => void;
  /**
   * Hides the tutorial. If `type` is given, also marks that tutorial as seen, so that it is never
   * shown again.
   */
  close: (type?: TutorialType) => void;
  /** Sets the control that the tutorial highlights. Does nothing if no tutorial has started. */
  setHighlightInfo: (info?: HighlightInfo) => void;
  /**
   * Whether a tutorial has started. The tutorial appears on the screen as soon as `highlightInfo`
   * is set.
   */
  visible: boolean;
  /** The control that the tutorial highlights. */
  highlightInfo?: HighlightInfo;
}

const CopilotContext = createContext<TutorialContextValue | null>(null);

/** Returns the state of the tutorials for new users, and the functions that show and hide them. */
export function useCopilot(): TutorialContextValue {
  const copilot = useContext(CopilotContext);
  if (!copilot) throw new Error('useCopilot must be used within a CopilotProvider');
  return copilot;
}

interface StartedTutorial {
  type: TutorialType;
  /** Undefined until the control has been measured. */
  highlightInfo?: HighlightInfo;
}

/**
 * Shows the tutorials ("copilots"), which introduce new users to a feature by highlighting its
 * control above all screens. `CopilotStep` marks the control, and `useCopilotStart` starts the
 * tutorials.
 */
export function CopilotProvider({ children }: { children: ReactNode }) {
  const [started, setStarted] = useState<StartedTutorial | null>(null);
  const actions = useMemo<Pick<TutorialContextValue, 'start' | 'close' | 'setHighlightInfo'>>(
    () => ({
      start(type) {
        const hasControl = atomStore.get(tutorialControlMeasurersAtom)[type] !== undefined;
        const hasShown = atomStore.get(copilotHasShownAtom)[type];
        if (hasControl && !hasShown) setStarted({ type });
      },
      close(type) {
        setStarted(null);
        if (type) atomStore.set(copilotHasShownAtom, (shown) => ({ ...shown, [type]: true }));
      },
      setHighlightInfo: (highlightInfo) =>
        setStarted((current) => current && { ...current, highlightInfo }),
    }),
    [],
  );

  const { width, height } = useWindowDimensions();
  const startedType = started?.type;
  const hasAppeared = started?.highlightInfo !== undefined;
  // Measures the control when the tutorial starts, and again when the window's size changes. The
  // overlay appears after the first measurement. The control is then measured once more, because it
  // may have moved.
  useEffect(() => {
    if (!startedType) return undefined;
    let isStale = false;
    const measureControl = atomStore.get(tutorialControlMeasurersAtom)[startedType];
    measureControl?.((control) => {
      if (!isStale) actions.setHighlightInfo(control);
    });
    return () => {
      isStale = true;
    };
  }, [actions, startedType, hasAppeared, width, height]);

  const copilot = useMemo(
    () => ({ ...actions, visible: started !== null, highlightInfo: started?.highlightInfo }),
    [actions, started],
  );

  return (
    <CopilotContext.Provider value={copilot}>
      {children}
      {started?.highlightInfo ? (
        <TutorialOverlay
          highlightInfo={started.highlightInfo}
          onClose={() => actions.close(started.type)}
        />
      ) : null}
    </CopilotContext.Provider>
  );
}
