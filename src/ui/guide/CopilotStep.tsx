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

/** Wraps a control that a guide can highlight. */
export function CopilotStep({ type, borderRadius, children }: CopilotStepProps) {
  const setGuideControls = useSetAtom(guideControlsAtom);
  const view = useRef<View>(null);
  /**
   * The last control that was rendered. Kept while the caller renders none, so that the guide can
   * still show a copy.
   */
  const latestChildren = useRef(children);
  useLayoutEffect(() => {
    latestChildren.current = children || latestChildren.current;
  });

  // A preloaded screen contains a copy of the same control, so register a control only when its
  // screen has focus.
  useFocusEffect(
    useCallback(() => {
      const measure: MeasureControl = (onMeasured) => {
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
