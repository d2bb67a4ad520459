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
import { controlMeasurersAtom, type CopilotType, type HighlightInfo } from './copilotControls';
import { CopilotOverlay } from './CopilotOverlay';

/**
 * Delay before a copilot appears. Controls cannot be measured while the screen's opening animation
 * moves them.
 */
const START_DELAY_MS = 200;

interface CopilotContextValue {
  /**
   * Shows a copilot after a short delay, unless the user has already seen that copilot. Returns a
   * function that cancels the delay.
   */
  start: (type: CopilotType) => () => void;
  /**
   * Hides the copilot, or prevents it from appearing. If `type` is given, also marks that copilot as
   * seen, so that it is never shown again.
   */
  close: (type?: CopilotType) => void;
  /** Sets the control that the copilot highlights. Does nothing if no copilot has started. */
  setHighlightInfo: (info?: HighlightInfo) => void;
  /**
   * Whether a copilot has started. The copilot appears on the screen as soon as `highlightInfo` is
   * set.
   */
  visible: boolean;
  /** The control that the copilot highlights. */
  highlightInfo?: HighlightInfo;
}

const CopilotContext = createContext<CopilotContextValue | null>(null);

/** Returns the state of the copilots, and the functions that show and hide them. */
export function useCopilot(): CopilotContextValue {
  const copilot = useContext(CopilotContext);
  if (!copilot) throw new Error('useCopilot must be used within a CopilotProvider');
  return copilot;
}

interface StartedCopilot {
  type: CopilotType;
  /** Undefined until the control has been measured. */
  highlightInfo?: HighlightInfo;
}

/**
 * Shows the copilots, which introduce new users to a feature by highlighting its control above all
 * screens. `CopilotStep` marks the control, and `useCopilotStart` starts the copilots.
 */
export function CopilotProvider({ children }: { children: ReactNode }) {
  const [started, setStarted] = useState<StartedCopilot | null>(null);
  const startTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const actions = useMemo<Pick<CopilotContextValue, 'start' | 'close' | 'setHighlightInfo'>>(
    () => ({
      start(type) {
        const hasControl = atomStore.get(controlMeasurersAtom)[type] !== undefined;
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
  // Measures the control when the copilot has started. Measures again when the copilot has appeared,
  // because the control may have moved, and when the window's size has changed.
  useEffect(() => {
    if (!startedType) return;
    const measureControl = atomStore.get(controlMeasurersAtom)[startedType];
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
        <CopilotOverlay
          highlightInfo={started.highlightInfo}
          onClose={() => actions.close(started.type)}
        />
      ) : null}
    </CopilotContext.Provider>
  );
}
