import { useFocusEffect } from 'expo-router';
import { useCallback, useLayoutEffect, useRef, type ReactNode } from 'react';
import { View } from 'react-native';
import { atomStore } from '@/core/state';
import { measureViewOnScreen } from '../kit/menu/measureViewOnScreen';
import {
  tutorialControlMeasurersAtom,
  type TutorialControlMeasurer,
  type TutorialType,
} from './copilotControls';

/**
 * Registers the control that a tutorial highlights. Returns a function that removes the control
 * again.
 */
function registerTutorialControl(
  type: TutorialType,
  measureControl: TutorialControlMeasurer,
): () => void {
  atomStore.set(tutorialControlMeasurersAtom, (measurers) => ({
    ...measurers,
    [type]: measureControl,
  }));
  return () =>
    atomStore.set(tutorialControlMeasurersAtom, (measurers) =>
      // If another screen has registered its own control in the meantime, keep that control.
      measurers[type] === measureControl ? { ...measurers, [type]: undefined } : measurers,
    );
}

interface CopilotStepProps {
  type: TutorialType;
  borderRadius: number;
  children: ReactNode;
}

/** Wraps a control that a tutorial for new users can highlight. */
export function CopilotStep({ type, borderRadius, children }: CopilotStepProps) {
  const view = useRef<View>(null);
  /**
   * The last `children` that were not empty. The tutorial draws a copy of them, even if the screen
   * has hidden the control in the meantime.
   */
  const latestChildren = useRef(children);
  useLayoutEffect(() => {
    latestChildren.current = children || latestChildren.current;
  });

  // Register the control only while its screen has focus. The app preloads screens in the
  // background, and the tutorial must not highlight the same control there.
  useFocusEffect(
    useCallback(
      () =>
        registerTutorialControl(type, (onMeasured) => {
          if (!latestChildren.current || !view.current) return;
          measureViewOnScreen(view.current, (position) =>
            onMeasured({ ...position, type, borderRadius, component: latestChildren.current }),
          );
        }),
      [type, borderRadius],
    ),
  );

  return (
    <View ref={view} collapsable={false}>
      {children}
    </View>
  );
}
