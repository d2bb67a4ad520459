import { useFocusEffect } from 'expo-router';
import { useSetAtom } from 'jotai';
import { useCallback, useLayoutEffect, useRef, type ReactNode } from 'react';
import { View } from 'react-native';
import { measureOnScreen } from '../kit/menu/measureOnScreen';
import { guideStepsAtom, type GuideType, type MeasureStep } from './steps';

interface CopilotStepProps {
  type: GuideType;
  borderRadius: number;
  children: ReactNode;
}

/** Marks a control that a guide can highlight. */
export function CopilotStep({ type, borderRadius, children }: CopilotStepProps) {
  const setSteps = useSetAtom(guideStepsAtom);
  const view = useRef<View>(null);
  const component = useRef(children);
  useLayoutEffect(() => {
    component.current = children || component.current;
  });

  // A preloaded screen contains the same control, so only the focused screen registers its own.
  useFocusEffect(
    useCallback(() => {
      const measure: MeasureStep = (found) => {
        if (!component.current || !view.current) return;
        measureOnScreen(view.current, (place) =>
          found({ ...place, type, borderRadius, component: component.current }),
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
