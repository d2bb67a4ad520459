import {
  createContext,
  useCallback,
  useContext,
  useEffect,
  useMemo,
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

interface TutorialContextValue {
  /**
   * Shows a tutorial. Does nothing if the user has already seen that tutorial, or if the control to
   * highlight is not on the screen.
   */
  start: (type: TutorialType) => void;
  /**
   * Hides the tutorial. If `type` is given, also marks that tutorial as seen, so that it is never
   * shown again.
   */
  close: (type?: TutorialType) => void;
  /** Updates the position of the highlighted control. Ignores controls of other tutorials. */
  setHighlightInfo: (control: HighlightInfo) => void;
  visible: boolean;
  /** The control that the tutorial highlights. Undefined while no tutorial is visible. */
  highlightInfo?: HighlightInfo;
}

const CopilotContext = createContext<TutorialContextValue | null>(null);

/** Returns the state of the tutorials for new users, and the functions that show and hide them. */
export function useCopilot(): TutorialContextValue {
  const copilot = useContext(CopilotContext);
  if (!copilot) throw new Error('useCopilot must be used within a CopilotProvider');
  return copilot;
}

/**
 * Shows tutorials ("copilots") for new users on top of all screens. Each tutorial highlights a
 * control, which is marked with `CopilotStep`. `useCopilotStart` starts the tutorials.
 */
export function CopilotProvider({ children }: { children: ReactNode }) {
  const [highlightInfo, setHighlighted] = useState<HighlightInfo>();

  const start = useCallback((type: TutorialType) => {
    const measureControl = atomStore.get(tutorialControlMeasurersAtom)[type];
    const hasShown = atomStore.get(copilotHasShownAtom)[type];
    if (!hasShown) measureControl?.(setHighlighted);
  }, []);

  const setHighlightInfo = useCallback((control: HighlightInfo) => {
    setHighlighted((current) => (current?.type === control.type ? control : current));
  }, []);

  const close = useCallback((type?: TutorialType) => {
    setHighlighted(undefined);
    if (type) atomStore.set(copilotHasShownAtom, (shown) => ({ ...shown, [type]: true }));
  }, []);

  // The control may have moved by the time the tutorial appears, and moves when the size of the
  // window changes. Measure the control again in both cases.
  const highlightedType = highlightInfo?.type;
  const { width, height } = useWindowDimensions();
  useEffect(() => {
    if (!highlightedType) return;
    const measureControl = atomStore.get(tutorialControlMeasurersAtom)[highlightedType];
    measureControl?.(setHighlightInfo);
  }, [highlightedType, width, height, setHighlightInfo]);

  const copilot = useMemo(
    () => ({ start, close, setHighlightInfo, visible: highlightInfo !== undefined, highlightInfo }),
    [start, close, setHighlightInfo, highlightInfo],
  );

  return (
    <CopilotContext.Provider value={copilot}>
      {children}
      {highlightInfo ? (
        <TutorialOverlay highlightInfo={highlightInfo} onClose={() => close(highlightInfo.type)} />
      ) : null}
    </CopilotContext.Provider>
  );
}
