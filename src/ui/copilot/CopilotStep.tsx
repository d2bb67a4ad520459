import { useFocusEffect } from 'expo-router';
import { useCallback, useLayoutEffect, useRef, type ReactNode } from 'react';
import { View } from 'react-native';
import { atomStore } from '@/core/state';
import { measureViewOnScreen } from '../kit/menu/measureViewOnScreen';
import { controlMeasurersAtom, type ControlMeasurer, type CopilotType } from './copilotControls';

/**
 * Registers the control that a copilot highlights. Returns a function that removes the control
 * again.
 */
function registerControl(type: CopilotType, measureControl: ControlMeasurer): () => void {
  atomStore.set(controlMeasurersAtom, (measurers) => ({ ...measurers, [type]: measureControl }));
  return () =>
    atomStore.set(controlMeasurersAtom, (measurers) =>
      // If another screen has registered its own control in the meantime, keep that control.
      measurers[type] === measureControl ? { ...measurers, [type]: undefined } : measurers,
    );
}

interface CopilotStepProps {
  type: CopilotType;
  borderRadius: number;
  /** The control. */
  children: ReactNode;
}

/** Wraps a control that a copilot, a guide for new users, can highlight. */
export function CopilotStep({ type, borderRadius, children }: CopilotStepProps) {
  const view = useRef<View>(null);
  /**
   * The last `children` that were not empty. The copilot draws a copy of them, even if the screen has
   * hidden the control in the meantime.
   */
  const latestChildren = useRef(children);
  useLayoutEffect(() => {
    latestChildren.current = children || latestChildren.current;
  });

  // Register the control only while its screen has focus. The app preloads screens in the
  // background, and the copilot must not highlight the same control there.
  useFocusEffect(
    useCallback(
      () =>
        registerControl(type, (onMeasured) => {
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
