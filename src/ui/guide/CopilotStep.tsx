import { useFocusEffect } from 'expo-router';
import { useSetAtom } from 'jotai';
import { useCallback, useLayoutEffect, useRef, type ReactNode } from 'react';
import { View } from 'react-native';
import { measureOnScreen } from '../kit/menu/measureOnScreen';
import { guideControlsAtom, type GuideType, type MeasureControl } from './guideSteps';

interface CopilotStepProps {
  type: GuideType;
  borderRadius: number;
  children: ReactNode;
}

/** Marks a control that a guide can highlight. */
export function CopilotStep({ type, borderRadius, children }: CopilotStepProps) {
  const setSteps = useSetAtom(guideControlsAtom);
  const view = useRef<View>(null);
  /** The last control that was rendered, also while there are no children. */
  const latestChildren = useRef(children);
  useLayoutEffect(() => {
    latestChildren.current = children || latestChildren.current;
  });

  // A preloaded screen contains the same control, so only the focused screen registers its own.
  useFocusEffect(
    useCallback(() => {
      const measure: MeasureControl = (onMeasured) => {
        if (!latestChildren.current || !view.current) return;
        measureOnScreen(view.current, (place) =>
          onMeasured({ ...place, type, borderRadius, component: latestChildren.current }),
        );
      };
      setSteps((steps) => ({ ...steps, [type]: measure }));
    }, [setSteps, type, borderRadius]),
  );

  return (
    <View ref={view} collapsable={false}>
      {children}
    </View>
  );
}
