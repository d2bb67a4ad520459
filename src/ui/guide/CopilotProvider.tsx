import { createContext, useContext, useEffect, useMemo, useState, type ReactNode } from 'react';
import { useWindowDimensions } from 'react-native';
import { copilotHasShownAtom, store } from '@/core/state';
import { GuideOverlay } from './GuideOverlay';
import { guideControlsAtom, type GuideType, type HighlightInfo } from './guideSteps';

/**
 * Delay before a guide appears. Controls cannot be measured while the screen's opening animation
 * moves them.
 */
const START_DELAY_MS = 200;

interface Copilot {
  /**
   * Shows a guide after a short delay, unless the user has already seen that guide. Returns a
   * function that cancels the delay.
   */
  start: (type: GuideType) => () => void;
  /**
   * Hides the guide. If `type` is given, also marks that guide as seen, so that it is never shown
   * again.
   */
  close: (type?: GuideType) => void;
  /**
   * Whether a guide has been started. The guide appears as soon as its control has been measured.
   */
  visible: boolean;
  highlightInfo?: HighlightInfo;
  setHighlightInfo: (info?: HighlightInfo) => void;
}

const CopilotContext = createContext<Copilot | null>(null);

export function useCopilot(): Copilot {
  const copilot = useContext(CopilotContext);
  if (!copilot) throw new Error('useCopilot must be used within a CopilotProvider');
  return copilot;
}

/**
 * Introduces new users to a feature by highlighting its control above all screens. Each guide is
 * shown only once.
 */
export function CopilotProvider({ children }: { children: ReactNode }) {
  const [visible, setVisible] = useState(false);
  const [highlightInfo, setHighlightInfo] = useState<HighlightInfo>();

  const actions = useMemo(
    () => ({
      start(type: GuideType) {
        if (store.get(copilotHasShownAtom)[type] || !store.get(guideControlsAtom)[type]) {
          return () => undefined;
        }
        const timer = setTimeout(() => {
          store.get(guideControlsAtom)[type]?.(setHighlightInfo);
          setVisible(true);
        }, START_DELAY_MS);
        return () => clearTimeout(timer);
      },
      close(type?: GuideType) {
        setVisible(false);
        setHighlightInfo(undefined);
        if (type) store.set(copilotHasShownAtom, (shown) => ({ ...shown, [type]: true }));
      },
      setHighlightInfo,
    }),
    [],
  );
  const copilot = useMemo(
    () => ({ ...actions, visible, highlightInfo }),
    [actions, visible, highlightInfo],
  );

  const { width, height } = useWindowDimensions();
  const shownType = visible ? highlightInfo?.type : undefined;
  // When the window's size changes, the control may move, so measure the control again.
  useEffect(() => {
    if (shownType) store.get(guideControlsAtom)[shownType]?.(setHighlightInfo);
  }, [shownType, width, height]);

  return (
    <CopilotContext.Provider value={copilot}>
      {children}
      {visible && highlightInfo ? (
        <GuideOverlay
          highlightInfo={highlightInfo}
          onClose={() => actions.close(highlightInfo.type)}
        />
      ) : null}
    </CopilotContext.Provider>
  );
}
