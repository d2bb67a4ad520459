import { useFocusEffect } from 'expo-router';
import { useCallback, useLayoutEffect, useRef, type ReactNode } from 'react';
import { View } from 'react-native';
import { atomStore } from '@/core/state';
import { measureViewOnScreen } from '../kit/menu/measureViewOnScreen';
import {
  measureFunctionsByFeatureTourAtom,
  type FeatureTourType,
  type MeasureFeatureTourElement,
} from './guideSteps';

/**
 * Registers the control that a guide highlights. Returns a function that removes the control again.
 */
function registerElementForFeatureTour(
  type: FeatureTourType,
  measure: MeasureFeatureTourElement,
): () => void {
  atomStore.set(measureFunctionsByFeatureTourAtom, (controls) => ({
    ...controls,
    [type]: measure,
  }));
  return () =>
    atomStore.set(measureFunctionsByFeatureTourAtom, (controls) =>
      // If another screen has registered its own control in the meantime, keep that control.
      controls[type] === measure ? { ...controls, [type]: undefined } : controls,
    );
}

interface CopilotStepProps {
  type: FeatureTourType;
  borderRadius: number;
  children: ReactNode;
}

/** Wraps a control that a guide can highlight. */
export function CopilotStep({ type, borderRadius, children }: CopilotStepProps) {
  const view = useRef<View>(null);
  /**
   * The last `children` that were not empty. The guide draws a copy of them, even if the screen has
   * hidden the control in the meantime.
   */
  const latestChildren = useRef(children);
  useLayoutEffect(() => {
    latestChildren.current = children || latestChildren.current;
  });

  // Register the control only while its screen has focus. The app preloads screens in the
  // background, and the guide must not highlight the same control there.
  useFocusEffect(
    useCallback(() => {
      const measureControl: MeasureFeatureTourElement = (onMeasured) => {
        if (!latestChildren.current || !view.current) return;
        measureViewOnScreen(view.current, (position) =>
          onMeasured({ ...position, type, borderRadius, component: latestChildren.current }),
        );
      };
      return registerElementForFeatureTour(type, measureControl);
    }, [type, borderRadius]),
  );

  return (
    <View ref={view} collapsable={false}>
      {children}
    </View>
  );
}
