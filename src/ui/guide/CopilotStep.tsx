import { useFocusEffect } from 'expo-router';
import { useSetAtom } from 'jotai';
import { useCallback, useLayoutEffect, useRef, type ReactNode } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isAndroid } from '@/core/app';
import { isWeb } from '@/platform/device';
import { guideStepsAtom, type GuideType, type MeasureStep } from './steps';

interface CopilotStepProps {
  type: GuideType;
  borderRadius: number;
  children: ReactNode;
}

/** Stands around a control that a guide can light. */
export function CopilotStep({ type, borderRadius, children }: CopilotStepProps) {
  const setSteps = useSetAtom(guideStepsAtom);
  const { top } = useSafeAreaInsets();
  const view = useRef<View>(null);
  const component = useRef(children);
  useLayoutEffect(() => {
    component.current = children || component.current;
  });

  // A screen that is kept ready out of sight has the same control.
  useFocusEffect(
    useCallback(() => {
      // Phones of this kind count from below the status bar.
      const statusBar = isAndroid && !isWeb ? top : 0;
      const measure: MeasureStep = (found) => {
        if (!component.current) return;
        view.current?.measureInWindow((x, y, width, height) => {
          if (x === undefined) return;
          const place = { x, y: y + statusBar, width, height };
          found({ ...place, type, borderRadius, component: component.current });
        });
      };
      setSteps((steps) => ({ ...steps, [type]: measure }));
    }, [setSteps, type, borderRadius, top]),
  );

  return (
    <View ref={view} collapsable={false}>
      {children}
    </View>
  );
}
