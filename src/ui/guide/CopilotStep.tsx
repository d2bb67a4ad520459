import { useFocusEffect } from 'expo-router';
import { useSetAtom } from 'jotai';
import { useCallback, useLayoutEffect, useRef, type ReactNode } from 'react';
import { View } from 'react-native';
import { measureOnScreen } from '../kit/menu/measureOnScreen';
import { guideControlsAtom, type ControlMeasurer, type GuideType } from './guideSteps';

interface CopilotStepProps {
  type: GuideType;
  borderRadius: number;
  children: ReactNode;
}

/** Wraps a control that a guide can highlight. */
export function CopilotStep({ type, borderRadius, children }: CopilotStepProps) {
  const setGuideControls = useSetAtom(guideControlsAtom);
  const view = useRef<View>(null);
  /**
   * The last control that was rendered. If the caller no longer renders the control, the guide can
   * still show a copy.
   */
  const latestChildren = useRef(children);
  useLayoutEffect(() => {
    latestChildren.current = children || latestChildren.current;
  });

  // Register the control only while its screen has focus, because a preloaded screen contains the
  // same control.
  useFocusEffect(
    useCallback(() => {
      const measure: ControlMeasurer = (onMeasured) => {
        if (!latestChildren.current || !view.current) return;
        measureOnScreen(view.current, (place) =>
          onMeasured({ ...place, type, borderRadius, component: latestChildren.current }),
        );
      };
      setGuideControls((controls) => ({ ...controls, [type]: measure }));
    }, [setGuideControls, type, borderRadius]),
  );

  return (
    <View ref={view} collapsable={false}>
      {children}
    </View>
  );
}
