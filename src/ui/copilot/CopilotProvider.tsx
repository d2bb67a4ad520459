import {
  createContext,
  useContext,
  useEffect,
  useMemo,
  useRef,
  useState,
  type ReactNode,
} from 'react';
import { useWindowDimensions } from 'react-native';
import { atomStore, copilotHasShownAtom } from '@/core/state';
import {
  tutorialControlMeasurersAtom,
  type HighlightInfo,
  type TutorialType,
} from './copilotControls';
import { TutorialOverlay } from './TutorialOverlay';

/**
 * Delay before a tutorial appears. Controls cannot be measured while the screen's opening animation
 * moves them.
 */
const START_DELAY_MS = 200;

interface TutorialContextValue {
  /**
   * Shows a tutorial after a short delay, unless the user has already seen that tutorial. Returns a
   * function that cancels the delay.
   */
  start: (type: TutorialType) => () => void;
  /**
   * Hides the tutorial, or prevents it from appearing. If `type` is given, also marks that tutorial
   * as seen, so that it is never shown again.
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
  const startTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const actions = useMemo<Pick<TutorialContextValue, 'start' | 'close' | 'setHighlightInfo'>>(
    () => ({
      start(type) {
        const hasControl = atomStore.get(tutorialControlMeasurersAtom)[type] !== undefined;
        if (atomStore.get(copilotHasShownAtom)[type] || !hasControl) return () => undefined;
        const timer = setTimeout(() => setStarted({ type }), START_DELAY_MS);
        startTimer.current = timer;
        return () => clearTimeout(timer);
      },
      close(type) {
        clearTimeout(startTimer.current);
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
    if (!startedType) return;
    const measureControl = atomStore.get(tutorialControlMeasurersAtom)[startedType];
    measureControl?.(actions.setHighlightInfo);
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
