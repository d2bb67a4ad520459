import { createContext, useContext, useEffect, useMemo, useState, type ReactNode } from 'react';
import { useWindowDimensions } from 'react-native';
import { atomStore, copilotHasShownAtom } from '@/core/state';
import { FeatureTourOverlay } from './FeatureTourOverlay';
import {
  measureFunctionsByFeatureTourAtom,
  type FeatureTourType,
  type HighlightInfo,
} from './guideSteps';

/**
 * Delay before a guide appears. Controls cannot be measured while the screen's opening animation
 * moves them.
 */
const START_DELAY_MS = 200;

/**
 * The state and functions of the guides for new users ("copilots"). Each guide explains one
 * feature, by highlighting the control that opens the feature. `CopilotStep` marks this control.
 */
interface FeatureTourContextValue {
  /**
   * Shows a guide after a short delay, unless the user has already seen that guide. Returns a
   * function that cancels the delay.
   */
  start: (type: FeatureTourType) => () => void;
  /**
   * Hides the guide. If `type` is given, also marks that guide as seen, so that it is never shown
   * again.
   */
  close: (type?: FeatureTourType) => void;
  /**
   * Sets the area that the guide highlights. `CopilotProvider` calls this when it has measured the
   * control. Does nothing if no guide has started.
   */
  setHighlightInfo: (info?: HighlightInfo) => void;
  /**
   * Whether a guide has started. The guide appears on the screen as soon as `highlightInfo` is set.
   */
  visible: boolean;
  /** The position and size of the control that the guide explains. */
  highlightInfo?: HighlightInfo;
}

const FeatureTourContext = createContext<FeatureTourContextValue | null>(null);

/** Returns the state of the guides for new users, and the functions that show and hide them. */
export function useCopilot(): FeatureTourContextValue {
  const copilot = useContext(FeatureTourContext);
  if (!copilot) throw new Error('useCopilot must be used within a CopilotProvider');
  return copilot;
}

interface StartedFeatureTour {
  type: FeatureTourType;
  highlightInfo?: HighlightInfo;
}

/**
 * Measures the control that the guide highlights, and passes the result to `onMeasured`. Measures
 * the control again when the guide has appeared, because the control may have moved, and when the
 * window's size has changed.
 *
 * `onMeasured` must be memoized. Otherwise, each render would measure the control again.
 */
function useMeasureFeatureTourTarget(
  guide: StartedFeatureTour | null,
  onMeasured: (info: HighlightInfo) => void,
): void {
  const { width, height } = useWindowDimensions();
  const startedType = guide?.type;
  // Use this boolean in the effect below instead of `highlightInfo`. Each measurement changes
  // `highlightInfo`, so the effect would run again and again.
  const hasAppeared = guide?.highlightInfo !== undefined;
  useEffect(() => {
    if (!startedType) return;
    const measureControl = atomStore.get(measureFunctionsByFeatureTourAtom)[startedType];
    measureControl?.(onMeasured);
  }, [onMeasured, startedType, hasAppeared, width, height]);
}

/**
 * Introduces new users to a feature by highlighting its control above all screens. The highlight
 * appears after a short delay, because the control cannot be measured while an animation still
 * moves the screen.
 */
export function CopilotProvider({ children }: { children: ReactNode }) {
  const [guide, setGuide] = useState<StartedFeatureTour | null>(null);
  const actions = useMemo<Pick<FeatureTourContextValue, 'start' | 'close' | 'setHighlightInfo'>>(
    () => ({
      start(type) {
        const hasControl = atomStore.get(measureFunctionsByFeatureTourAtom)[type] !== undefined;
        if (atomStore.get(copilotHasShownAtom)[type] || !hasControl) return () => undefined;
        const timer = setTimeout(() => setGuide({ type }), START_DELAY_MS);
        return () => clearTimeout(timer);
      },
      close(type) {
        setGuide(null);
        if (type) atomStore.set(copilotHasShownAtom, (shown) => ({ ...shown, [type]: true }));
      },
      setHighlightInfo: (highlightInfo) =>
        setGuide((current) => current && { ...current, highlightInfo }),
    }),
    [],
  );
  useMeasureFeatureTourTarget(guide, actions.setHighlightInfo);

  const copilot = useMemo(
    () => ({ ...actions, visible: guide !== null, highlightInfo: guide?.highlightInfo }),
    [actions, guide],
  );

  return (
    <FeatureTourContext.Provider value={copilot}>
      {children}
      {guide?.highlightInfo ? (
        <FeatureTourOverlay
          highlightInfo={guide.highlightInfo}
          onClose={() => actions.close(guide.type)}
        />
      ) : null}
    </FeatureTourContext.Provider>
  );
}
